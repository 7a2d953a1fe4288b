/*
 * Holds a colour as four floats and converts it from text and bytes and back to packed bytes or
 * hex. Text goes through TryParse, which handles an opacity suffix by calling itself for the part
 * before the slash, then looks up a name or reads hex digits. Parts aren't limited to 0 to 1 until
 * they are turned into bytes.
 */
using System.Globalization;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A colour with parts from 0 to 1, not premultiplied.</summary>
public readonly record struct Colour(float R, float G, float B, float A = 1)
{
    /// <summary>
    /// These fields must stay above Named: static fields are initialized in the order of the text,
    /// and Named would otherwise copy colours with all parts 0.
    /// </summary>
    public static readonly Colour White = new(1, 1, 1);
    public static readonly Colour Black = new(0, 0, 0);
    public static readonly Colour Clear = new(0, 0, 0, 0);

    /// <summary>The colours that templates and markup can use by name.</summary>
    public static readonly Dictionary<string, Colour> Named = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = White,
        ["black"] = Black,
        ["clear"] = Clear,
        ["red"] = Parse("#FF0000"),
        ["green"] = Parse("#00FF00"),
        ["yellow"] = Parse("#FFEB04"),
        ["orange"] = Parse("#FFA500"),
        ["grey"] = Parse("#808080"),
        ["gray"] = Parse("#808080"),
        ["navy"] = Parse("#0E2B42EB"),
        ["blue"] = Parse("#1C6CA0"),
        ["sun"] = Parse("#FFBA30"),
        ["sunText"] = Parse("#542E00"),
        ["teal"] = Parse("#26A69A"),
        ["ownSide"] = Parse("#5CE6D6"),
        ["coral"] = Parse("#EE5C42"),
        ["otherSide"] = Parse("#FF8166"),
        ["cream"] = Parse("#FAF6E8"),
        ["soft"] = Parse("#BED6E4"),
        ["ink"] = Parse("#071A29"),
        ["gain"] = Parse("#7BE495"),
        ["loss"] = Parse("#FF9C86"),
        ["off"] = Parse("#41586A"),
        ["rarity1"] = Parse("#B8C4CC"),
        ["rarity2"] = Parse("#5CBF6A"),
        ["rarity3"] = Parse("#3E9BE9"),
        ["rarity4"] = Parse("#A566E8"),
        ["rarity5"] = Parse("#FFBA30"),
        ["attack"] = Parse("#8A3F3A"),
        ["defence"] = Parse("#2C6796"),
        ["support"] = Parse("#3B7A57"),
    };

    /// <summary>"#RGB", "#RRGGBB", "#RRGGBBAA" or a name, with an optional opacity behind a slash: "ink/0.55".</summary>
    public static bool TryParse(string text, out Colour colour)
    {
        colour = default;
        text = text.Trim();
        // For "ink/0.55" the slash is at 3, "ink" is parsed alone and its alpha is replaced by
        // 0.55, not multiplied. If either part is invalid, the whole text falls through to the
        // checks below and fails there.
        var slash = text.IndexOf('/');
        if (slash > 0 && float.TryParse(text[(slash + 1)..], CultureInfo.InvariantCulture, out var alpha) && TryParse(text[..slash], out colour))
        {
            colour = colour with { A = alpha };
            return true;
        }
        // Named is still null while its own initializer calls Parse, so entries there must be
        // written as hex; a name would fail and stop the type from initializing.
        if (!text.StartsWith('#'))
            return Named != null && Named.TryGetValue(text, out colour);
        // Shorter forms are widened to eight digits: "F80" becomes "FF8800", then "FF8800FF",
        // which is opaque.
        var hex = text[1..];
        if (hex.Length == 3)
            hex = string.Concat(hex.Select(c => $"{c}{c}"));
        if (hex.Length == 6)
            hex += "FF";
        if (hex.Length != 8 || !uint.TryParse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return false;
        colour = FromBytes((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }

    public static Colour Parse(string text) => TryParse(text, out var colour) ? colour : throw new FormatException($"\"{text}\" is no colour");

    public static Colour FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    public Colour WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>
    /// Nothing limits t, so values outside 0 to 1 go beyond the two colours.
    /// </summary>
    public static Colour Mix(Colour a, Colour b, float t) =>
        new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);

    public static Colour operator *(Colour a, Colour b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public Vector4 ToVector() => new(R, G, B, A);

    /// <summary>
    /// Adding 0.5 before the cut rounds to the nearest byte: 0.5 gives 128, not 127.
    /// </summary>
    private static byte Byte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    /// <summary>The colour as four bytes, premultiplied, with red in the lowest one, then green, blue and alpha.</summary>
    public uint Premultiplied => (uint)(Byte(R * A) | Byte(G * A) << 8 | Byte(B * A) << 16 | Byte(A) << 24);

    /// <summary>
    /// The parts aren't premultiplied here, so TryParse can read the text back, to the precision of
    /// a byte.
    /// </summary>
    public string ToHex() => $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";
}
