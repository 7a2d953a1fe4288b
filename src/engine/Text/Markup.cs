using System.Globalization;

namespace Zorth.Engine;

/// <summary>
/// Rich text: &lt;b&gt;, &lt;color=red&gt; or #RRGGBB, &lt;size=30&gt; or 80%, &lt;alpha=#80&gt;, &lt;allcaps&gt;, &lt;font=Light&gt;, &lt;link=id&gt;, &lt;icon=heart&gt;.
/// A tag that isn't closed counts up to the end, and unknown tags are shown as text. Use <see cref="Escape"/> for text from players or servers.
/// </summary>
public static class Markup
{
    private static readonly Colour s_linkColour = Colour.Parse("#7FD4FF");

    /// <summary>The style that tags give to a part of a text; null or 0 where the label's own counts.</summary>
    internal record struct Style(Colour? Colour, float Alpha, float Size, bool SizeIsShare, FontWeight? Weight, bool Capitals, string? Link)
    {
        public static readonly Style Plain = new(null, 1, 1, true, null, false, null);
    }

    /// <summary>Escapes a text so that it is shown unchanged within markup.</summary>
    public static string Escape(string? text) => text?.Replace("&", "&amp;").Replace("<", "&lt;") ?? "";

    /// <summary>The text without its tags.</summary>
    public static string Strip(string text)
    {
        var reader = new MarkupReader(text);
        var plain = new System.Text.StringBuilder();
        while (reader.Next(out var character, out _))
            plain.Append(char.ConvertFromUtf32(character));
        return plain.ToString();
    }

    /// <summary>The id of the link to which the character at an index of the text belongs; null if it belongs to none.</summary>
    public static string? LinkAt(string text, int index)
    {
        var reader = new MarkupReader(text);
        while (reader.Next(out _, out var style))
        {
            if (reader.Index == index)
                return style.Link;
        }
        return null;
    }

    /// <summary>Applies a tag, given without its brackets, to a style; returns false if it is no known tag.</summary>
    internal static bool Open(ReadOnlySpan<char> tag, ref Style style)
    {
        var equals = tag.IndexOf('=');
        var name = equals < 0 ? tag.Trim() : tag[..equals].Trim();
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim();
        // Other attributes, such as a material, are ignored.
        if (value.Length > 0 && value[0] is '"' or '\'')
        {
            var end = value[1..].IndexOf(value[0]);
            value = end < 0 ? value[1..] : value.Slice(1, end);
        }
        else if (value.IndexOf(' ') is > 0 and var space)
        {
            value = value[..space];
        }
        switch (name)
        {
            case "b":
                style.Weight = FontWeight.Bold;
                return true;
            case "i" or "u" or "s" or "nobr":
                return true;
            case "link":
                (style.Link, style.Colour) = (value.ToString(), s_linkColour);
                return true;
            case "allcaps" or "uppercase":
                style.Capitals = true;
                return true;
            case "color" or "colour":
                if (!Colour.TryParse(value.ToString(), out var colour))
                    return false;
                style.Colour = colour;
                return true;
            case "size":
                var share = value.EndsWith("%");
                if (!float.TryParse(share ? value[..^1] : value, CultureInfo.InvariantCulture, out var size) || size <= 0)
                    return false;
                (style.Size, style.SizeIsShare) = (share ? size / 100 : size, share);
                return true;
            case "alpha":
                // "#80" is the opacity; a percentage is the transparency: "100%" makes characters invisible that only take up space.
                style.Alpha = value.StartsWith("#") && int.TryParse(value[1..], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var alpha) ? alpha / 255f
                    : value.EndsWith("%") && float.TryParse(value[..^1], CultureInfo.InvariantCulture, out var taken) ? 1 - Math.Clamp(taken / 100, 0, 1) : 1;
                return true;
            case "font":
                if (Enum.TryParse<FontWeight>(value, true, out var weight))
                    style.Weight = weight;
                return true;
            default:
                return false;
        }
    }

    internal static bool IsClosing(ReadOnlySpan<char> tag, ReadOnlySpan<char> opened)
    {
        static ReadOnlySpan<char> Name(ReadOnlySpan<char> text) => text.IndexOfAny('=', ' ') is > 0 and var end ? text[..end] : text;
        return Name(tag).SequenceEqual(Name(opened));
    }
}
