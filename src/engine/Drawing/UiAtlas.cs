using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The texture that holds all glyphs and sprites of the user interface, so that they can be drawn in one call. When it is full, it is emptied, and
/// what is needed is drawn into it again.
/// </summary>
public static class UiAtlas
{
    private const int FirstSize = 2048, LargestSize = 4096;

    /// <summary>The height if even the largest usual size can't hold all of one screen, as at 3840 x 2160.</summary>
    private const int TallestSize = 8192;

    /// <summary>The used share from which it is emptied before the next scene.</summary>
    private const float TidyThreshold = 0.6f;

    /// <summary>The screen height from which the first size is too small, since letters and sprites are larger there.</summary>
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

    /// <summary>Increases whenever the atlas is emptied: places from before are no longer valid.</summary>
    internal static int Generation { get; private set; } = 1;

    /// <summary>The texture coordinates of a white spot, for shapes in plain colour.</summary>
    internal static Rect Plain { get; private set; } = new(2f / FirstSize, 2f / FirstSize, 0, 0);

    internal static Vector2 PixelSize => new(1f / s_width, 1f / s_height);

    internal static float Used => s_top / (float)s_height;

    /// <summary>Empties the atlas between two scenes if it is rather full. Otherwise it would have to grow in the middle of a battle, and would never shrink.</summary>
    public static void Tidy()
    {
        var isTall = Device.ScreenHeight > TallScreen;
        if (s_texture == null || Used < TidyThreshold && (isTall || s_height == FirstSize))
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

    /// <summary>Lets the atlas grow beyond its usual largest size the next time it is full, because it couldn't hold all of one frame.</summary>
    internal static void AllowGrowth() => s_isTooSmall = true;

    /// <summary>Adds premultiplied pixels, the top row first, and returns their rectangle in texture coordinates.</summary>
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
