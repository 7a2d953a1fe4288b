using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>
/// The description of a sprite: layers that are drawn one over the other, in units from its upper left corner.
/// <code>
/// &lt;sprite name="panel" size="96 240" border="40" margin="24"&gt;
///   &lt;shadow down="10" soft="22" radius="24" colour="#000000/0.4"/&gt;
///   &lt;box radius="24" fill="#16405E #0B2337" rim="3 #071A29/0.8" light="3 #FFFFFF/0.2"/&gt;
/// &lt;/sprite&gt;
/// </code>
/// </summary>
internal sealed class SpriteRecipe
{
    /// <summary>The size in pixels up to which a sprite is drawn at once. Larger ones are drawn by another thread.</summary>
    private const int MostAtOnce = 250 * 250;

    private bool? m_isSlow, m_isSameAcross;

    public required Vector2 Size { get; init; }
    public Edges Border { get; init; }
    public Edges Margin { get; init; }
    public bool IsSymbol { get; init; }
    public List<SpriteLayer> Layers { get; init; } = [];

    /// <summary>Whether all columns of pixels are the same, so that one is enough.</summary>
    public bool IsSameAcross => m_isSameAcross ??= Margin == default && Layers.TrueForAll(layer => layer is BoxLayer { Radius: 0, Rim: null, Light: null, Across: false } && layer.Inset == default);

    public static SpriteRecipe Symbol(string name) =>
        new() { Size = new Vector2(100), IsSymbol = true, Layers = { new SymbolLayer { Glyph = name, Colour = Colour.White } } };

    public static SpriteRecipe Model(string name) => new() { Size = new Vector2(160), Layers = { new ModelLayer { Model = name } } };

    public static Vector2 Two(string text)
    {
        var numbers = Numbers(text);
        return numbers.Length switch
        {
            1 => new Vector2(numbers[0]),
            2 => new Vector2(numbers[0], numbers[1]),
            _ => throw new FormatException($"\"{text}\" needs one or two numbers"),
        };
    }

    public static float[] Numbers(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number)];

    public static float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"\"{text}\" is no number");

    public static SpriteRecipe Parse(XElement element)
    {
        var layers = new List<SpriteLayer>();
        foreach (var part in element.Elements())
        {
            try { layers.Add(SpriteLayer.Parse(part)); }
            catch (FormatException e) { throw new FormatException($"{e.Message} (line {((IXmlLineInfo)part).LineNumber})"); }
        }
        return new SpriteRecipe
        {
            Size = element.Attribute("size") is { } size ? Two(size.Value) : new Vector2(100),
            Border = element.Attribute("border") is { } border ? Edges.Parse(border.Value) : default,
            Margin = element.Attribute("margin") is { } margin ? Edges.Parse(margin.Value) : default,
            IsSymbol = element.Attribute("symbol")?.Value == "true",
            Layers = layers,
        };
    }

    private static Edges Whole(Edges edges) => new(MathF.Ceiling(edges.Left), MathF.Ceiling(edges.Right), MathF.Ceiling(edges.Top), MathF.Ceiling(edges.Bottom));

    /// <summary>Whether drawing it takes so long that another thread must do it.</summary>
    public bool IsSlow => m_isSlow ??= Layers.Any(layer => layer.IsSlow);

    /// <summary>Draws the sprite for a rectangle of this size in pixels and adds it to the atlas.</summary>
    public SpritePicture Draw(int width, int height)
    {
        var scale = new Vector2(width, height) / Size;
        var each = Math.Min(scale.X, scale.Y);
        var (margin, border) = (Whole(Margin * each), Whole(Border * each));
        var (across, down) = (width + (int)margin.Across, height + (int)margin.Down);
        byte[] Paint() => this.Paint(across, down, new Vector2(margin.Left, margin.Top), scale);
        var isSlow = IsSlow || across * down > MostAtOnce;
        var pixels = isSlow ? SlowSprites.GetPixels(this, width, height, Paint) : Paint();
        return new SpritePicture(pixels is { Length: > 0 } ? UiAtlas.Put(across, down, pixels) : default, border, margin, pixels != null || !Gpu.IsReady, SlowSprites.Version,
            IsSlow && pixels is { Length: > 0 } ? EmptyBelow(pixels, across, down) : 0);
    }

    /// <inheritdoc cref="Sprite.Paint"/>
    public byte[] Paint(int width, int height) => Paint(width, height, Vector2.Zero, new Vector2(width, height) / Size);

    private byte[] Paint(int width, int height, Vector2 origin, Vector2 scale)
    {
        using var paper = new PixelPaper(width, height, origin, scale, Math.Min(scale.X, scale.Y));
        foreach (var layer in Layers)
            layer.Draw(paper, Size);
        return paper.ToBytes();
    }

    private static float EmptyBelow(byte[] pixels, int width, int height)
    {
        const byte barelySeen = 40;
        for (var y = height - 1; y >= 0; y--)
        {
            for (var x = 0; x < width; x++)
            {
                if (pixels[(y * width + x) * 4 + 3] > barelySeen)
                    return (height - 1f - y) / height;
            }
        }
        return 0;
    }
}
