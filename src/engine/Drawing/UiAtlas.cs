using System.Numerics;

namespace Zorth.Engine;

/// <summary>The one texture with all glyphs, sprites and plain colour of the user interface. What is in it is made again when it was full and had to be emptied.</summary>
public static class UiAtlas
{
    private const int FirstSize = 2048, LargestSize = 4096;

    /// <summary>For screens of which not even that holds all at once, such as a full one of 3840 x 2160.</summary>
    private const int TallestSize = 8192;

    /// <summary>So full it may not last for the next scene.</summary>
    private const float Full = 0.6f;

    /// <summary>Taller screens have letters and pictures for which the first size is too small.</summary>
    private const int TallScreen = 1300;

    private record struct Shelf(int Y, int Height, int Used);

    private static readonly List<Shelf> s_shelves = [];
    private static int s_width = FirstSize, s_height = FirstSize, s_top;
    private static bool s_isTooSmall;
    private static Texture? s_texture;

    public static Texture Texture
    {
        get
        {
            if (s_texture == null)
                Empty();
            return s_texture!;
        }
    }

    /// <summary>Goes up when everything in it was thrown away.</summary>
    internal static int Generation { get; private set; } = 1;

    /// <summary>The middle of a white patch, as shares of the texture.</summary>
    internal static Rect Plain { get; private set; } = new(2f / FirstSize, 2f / FirstSize, 0, 0);

    internal static Vector2 PixelSize => new(1f / s_width, 1f / s_height);

    internal static float Used => s_top / (float)s_height;

    /// <summary>Between two scenes it forgets what the last ones needed, if that is much: else it would grow in the middle of a battle, and never shrink.</summary>
    public static void Tidy()
    {
        var isTall = Device.ScreenHeight > TallScreen;
        if (s_texture == null || Used < Full && (isTall || s_height == FirstSize))
            return;
        if (!isTall)
            (s_width, s_height, s_isTooSmall) = (FirstSize, FirstSize, false);
        Empty();
    }

    private static void Empty()
    {
        if (s_texture != null)
            Generation++;
        s_texture?.Dispose();
        s_texture = new Texture(s_width, s_height) { Name = "user interface" };
        s_shelves.Clear();
        s_top = 0;
        Span<byte> white = stackalloc byte[4 * 4 * 4];
        white.Fill(255);
        var place = Put(4, 4, white);
        Plain = new Rect(place.Centre, default);
    }

    /// <summary>What is seen at one time didn't find room: the next time it runs full it may grow further.</summary>
    internal static void AskForMore() => s_isTooSmall = true;

    /// <summary>Adds premultiplied pixels, the top row first, and answers with their part of the texture.</summary>
    internal static Rect Put(int width, int height, ReadOnlySpan<byte> pixels)
    {
        _ = Texture;
        if (width <= 0 || height <= 0 || width + 2 > LargestSize || height + 2 > LargestSize)
            return Plain;
        while (true)
        {
            if (Find(width + 2, height + 2) is { } at)
            {
                s_texture!.Update(at.X + 1, at.Y + 1, width, height, pixels);
                return new Rect(new Vector2(at.X + 1, at.Y + 1) * PixelSize, new Vector2(width, height) * PixelSize);
            }
            if (s_height < LargestSize)
                (s_width, s_height) = (s_width * 2, s_height * 2);
            else if (s_isTooSmall)
                s_height = TallestSize;
            Empty();
        }
    }

    private static (int X, int Y)? Find(int width, int height)
    {
        var best = -1;
        for (var i = 0; i < s_shelves.Count; i++)
        {
            var shelf = s_shelves[i];
            if (shelf.Height >= height && shelf.Height <= height * 5 / 4 + 4 && shelf.Used + width <= s_width && (best < 0 || shelf.Height < s_shelves[best].Height))
                best = i;
        }
        if (best < 0)
        {
            var tall = (height + 3) / 4 * 4;
            if (s_top + tall > s_height || width > s_width)
                return null;
            s_shelves.Add(new Shelf(s_top, tall, 0));
            s_top += tall;
            best = s_shelves.Count - 1;
        }
        var found = s_shelves[best];
        s_shelves[best] = found with { Used = found.Used + width };
        return (found.Used, found.Y);
    }
}
