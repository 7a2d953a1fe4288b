using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A picture for images: drawn by a recipe from content/sprites at exactly the size that is needed, or a part of a texture. With borders it is stretched only
/// between them. "icons/NAME" is the symbol with that name, in white, and "models/NAME" the picture of a model.
/// </summary>
public sealed class Sprite
{
    private const float LargestDrawn = 800;

    private readonly SpriteRecipe? m_recipe;
    private readonly Rect m_part = new(0, 0, 1, 1);
    private readonly Dictionary<long, SpritePicture> m_pictures = [];
    private int m_generation = -1;

    static Sprite() => Content.Register("sprites", SpriteFiles.Read);

    internal Sprite(string name, SpriteRecipe recipe)
    {
        (Name, m_recipe) = (name, recipe);
        (Size, Border, Margin) = (recipe.Size, recipe.Border, recipe.Margin);
    }

    private Sprite(Texture texture, Rect part, Vector2 size, Edges border) => (Texture, m_part, Size, Border, Name) = (texture, part, size, border, texture.Name);

    internal SpriteRecipe? Recipe => m_recipe;

    public string Name { get; }

    /// <summary>The natural size in canvas units.</summary>
    public Vector2 Size { get; }

    /// <summary>The distance from each edge within which it isn't stretched.</summary>
    public Edges Border { get; }

    /// <summary>How far the picture reaches beyond its rectangle, for shadows and glows.</summary>
    public Edges Margin { get; }

    /// <summary>The origin of the sprite when it is drawn in the world, as a share of its size.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    public bool IsSliced => Border != default;

    /// <summary>The name of the model that it shows, perhaps with colours: "cannon paint=#2C82BC". Null for other sprites.</summary>
    public string? Model => m_recipe?.Layers.OfType<ModelLayer>().FirstOrDefault()?.Model;

    /// <summary>Whether it is a white shape that gets its colour from the image.</summary>
    public bool IsSymbol => m_recipe?.IsSymbol == true;

    /// <summary>The texture that it is a part of; null if it is drawn into the shared atlas.</summary>
    public Texture? Texture { get; }

    /// <summary>A shared sprite by its path in content/sprites; null if there is none.</summary>
    public static Sprite? Load(string path) => Content.Load<Sprite>(path);

    /// <summary>Whether pictures of models are still being painted.</summary>
    public static bool ArePending => SlowSprites.IsBusy;

    /// <summary>The paths of all sprites that files in content/sprites describe.</summary>
    public static IEnumerable<string> AllPaths() => SpriteFiles.AllPaths();

    /// <summary>Makes a sprite from a texture, or from a part of it, given in pixels from the upper left corner.</summary>
    public static Sprite From(Texture texture, Rect? part = null, float pixelsPerUnit = 1, Edges border = default, Vector2? pivot = null)
    {
        var pixels = part ?? new Rect(0, 0, texture.Width, texture.Height);
        var whole = new Vector2(texture.Width, texture.Height);
        return new Sprite(texture, new Rect(pixels.Min / whole, pixels.Size / whole), pixels.Size / pixelsPerUnit, border) { Pivot = pivot ?? new Vector2(0.5f) };
    }

    /// <summary>Returns the texture and the part of it that contains this sprite, drawn for the given size in pixels.</summary>
    public (Texture Texture, Rect Part) PictureFor(Vector2 pixels)
    {
        if (Texture != null)
            return (Texture, m_part);
        var picture = Get((int)MathF.Round(pixels.X), (int)MathF.Round(pixels.Y));
        if (!picture.IsWhole)
            picture = FindOther()?.Picture ?? picture;
        var inner = new Rect(picture.Part.Min + new Vector2(picture.Margin.Left, picture.Margin.Top) * UiAtlas.PixelSize,
            picture.Part.Size - new Vector2(picture.Margin.Across, picture.Margin.Down) * UiAtlas.PixelSize);
        return (UiAtlas.Texture, inner);
    }

    private SpritePicture Get(int width, int height)
    {
        width = Math.Clamp(width, 1, 1400);
        height = Math.Clamp(height, 1, 1400);
        if (m_generation != UiAtlas.Generation)
        {
            m_pictures.Clear();
            m_generation = UiAtlas.Generation;
        }
        var key = (long)width << 32 | (uint)height;
        if (m_pictures.TryGetValue(key, out var known) && (known.IsWhole || known.Version == SlowSprites.Version))
        {
            SlowSprites.WasMissing |= !known.IsWhole;
            return known;
        }
        var made = m_recipe!.Draw(width, height);
        if (m_generation != UiAtlas.Generation)
        {
            m_pictures.Clear();
            m_generation = UiAtlas.Generation;
        }
        return m_pictures[key] = made;
    }

    /// <summary>Draws a sprite that has a recipe on pixels of its own, premultiplied and with the top row first. It needs no window.</summary>
    public byte[] Paint(int width, int height) => m_recipe!.Paint(width, height);

    /// <summary>Starts drawing the sprite before it is needed. An approximate size is enough: it is shown until the exact one is ready.</summary>
    public void Preload(int width, int height)
    {
        if (Texture == null)
            Get(width, height);
    }

    /// <summary>Finds the sprite at another size, to be shown while the right one is still being drawn.</summary>
    private (SpritePicture Picture, int Width)? FindOther()
    {
        (SpritePicture, int)? found = null;
        foreach (var key in m_pictures.Keys.OrderDescending().ToArray())
        {
            var (width, height) = ((int)(key >> 32), (int)key);
            if (found == null && Get(width, height) is { Part.Width: > 0 } ready)
                found = (ready, width);
        }
        SlowSprites.WasMissing = true;
        return found;
    }

    internal void Build(UiMesh mesh, Rect rect, Colour paint, bool stands = false)
    {
        if (rect.Width <= 0 || rect.Height <= 0)
            return;
        var colour = paint.Premultiplied;
        if (Texture != null)
        {
            if (IsSliced)
                Slice(mesh, rect, m_part, new Vector2(Texture.Width, Texture.Height) * m_part.Size / Size, Border, default, new Vector2(1f / Texture.Width, 1f / Texture.Height), 1, colour);
            else
                mesh.AddQuad(rect, m_part, colour);
            return;
        }
        var scale = mesh.Scale;
        // Corners are rounded to whole pixels, so that edges are sharp.
        var min = new Vector2(MathF.Round(rect.Min.X * scale), MathF.Round(rect.Min.Y * scale));
        var max = new Vector2(MathF.Round(rect.Max.X * scale), MathF.Round(rect.Max.Y * scale));
        if (IsSliced)
        {
            var natural = Size * scale;
            var picture = Get((int)MathF.Round(natural.X), (int)MathF.Round(natural.Y));
            if (picture.Part.Width > 0)
                Slice(mesh, new Rect(min, max - min), picture.Part, Vector2.One, picture.Border, picture.Margin, UiAtlas.PixelSize, scale, colour);
            return;
        }
        // Very large sprites are drawn smaller and enlarged, so that they don't fill the atlas.
        var shrunk = Math.Max(1, Math.Max(max.X - min.X, max.Y - min.Y) / LargestDrawn);
        var width = m_recipe!.IsSameAcross ? 1 : (int)((max.X - min.X) / shrunk);
        var whole = Get(width, (int)((max.Y - min.Y) / shrunk));
        if (!whole.IsWhole && FindOther() is var (other, itsWidth))
            (whole, shrunk) = (other, shrunk * width / itsWidth);
        if (whole.Part.Width <= 0)
            return;
        // Use only the middle of the column: stretched, its edges would fade.
        if (m_recipe.IsSameAcross)
            whole = whole with { Part = new Rect(whole.Part.Centre.X, whole.Part.Min.Y, 0, whole.Part.Height) };
        var margin = whole.Margin * shrunk;
        var place = new Rect(min - new Vector2(margin.Left, margin.Bottom), max - min + new Vector2(margin.Across, margin.Down));
        if (stands)
            place = new Rect(place.Min - new Vector2(0, whole.EmptyBelow * place.Height), place.Size);
        mesh.AddQuad(new Rect(place.Min / scale, place.Size / scale), whole.Part, colour);
    }

    /// <summary>Adds a sprite with borders as nine parts: the corners keep their size, edges and middle are stretched.</summary>
    private static void Slice(UiMesh mesh, Rect place, Rect part, Vector2 pixelsPerUnit, Edges border, Edges margin, Vector2 pixel, float scale, uint colour)
    {
        var across = border.Across > place.Width ? place.Width / border.Across : 1;
        var down = border.Down > place.Height ? place.Height / border.Down : 1;
        Span<float> x = [place.Min.X - margin.Left, place.Min.X + border.Left * across, place.Max.X - border.Right * across, place.Max.X + margin.Right];
        Span<float> y = [place.Max.Y + margin.Top, place.Max.Y - border.Top * down, place.Min.Y + border.Bottom * down, place.Min.Y - margin.Bottom];
        var step = pixel * pixelsPerUnit;
        Span<float> u = [part.Min.X, part.Min.X + (margin.Left + border.Left) * step.X, part.Max.X - (margin.Right + border.Right) * step.X, part.Max.X];
        Span<float> v = [part.Min.Y, part.Min.Y + (margin.Top + border.Top) * step.Y, part.Max.Y - (margin.Bottom + border.Bottom) * step.Y, part.Max.Y];
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                if (x[column + 1] - x[column] < 0.01f || y[row] - y[row + 1] < 0.01f)
                    continue;
                mesh.AddQuad(new Rect(x[column] / scale, y[row + 1] / scale, (x[column + 1] - x[column]) / scale, (y[row] - y[row + 1]) / scale),
                    new Rect(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]), colour);
            }
        }
    }

    public override string ToString() => Name;
}
