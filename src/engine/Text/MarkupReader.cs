/*
 * Turns markup into single characters with the style that applies to each. Next tries a tag, then
 * an entity, then a plain character, and whatever ReadTag and ReadEntity refuse is shown as it
 * stands. An opened tag stores the style before it, which its closing tag restores. The reader is
 * a struct that changes as it reads, so pass it by reference: a copy keeps its own position.
 */
namespace Zorth.Engine;

/// <summary>Reads a text with markup character by character, each with its style.</summary>
internal ref struct MarkupReader(ReadOnlySpan<char> text, bool rich = true)
{
    private readonly ReadOnlySpan<char> m_text = text;
    /// <summary>
    /// From and To enclose the tag's text without its brackets; Before is the style to return to.
    /// </summary>
    private List<(int From, int To, Markup.Style Before)>? m_open;
    private Markup.Style m_style = Markup.Style.Plain;

    /// <summary>The index in the text of the last character read.</summary>
    public int Index { get; private set; }

    /// <summary>
    /// The index at which the next read begins.
    /// </summary>
    public int Position { get; private set; }

    /// <summary>
    /// Gives a code point, or a negative glyph number for an icon. At the end it returns false with
    /// character 0.
    /// </summary>
    public bool Next(out int character, out Markup.Style style)
    {
        while (Position < m_text.Length)
        {
            Index = Position;
            var c = m_text[Position];
            if (rich && c == '<' && ReadTag(out var icon))
            {
                // The tag only changed the style, so reading goes on behind it.
                if (icon == 0)
                    continue;
                (character, style) = (icon, m_style with { Weight = FontWeight.Icons });
                return true;
            }
            if (rich && c == '&' && ReadEntity(out character))
            {
                style = m_style;
                return true;
            }
            if (char.IsHighSurrogate(c) && Position + 1 < m_text.Length && char.IsLowSurrogate(m_text[Position + 1]))
            {
                character = char.ConvertToUtf32(c, m_text[Position + 1]);
                Position += 2;
            }
            else
            {
                // Half of a surrogate pair is no character; the replacement character stands in,
                // as char.ConvertFromUtf32 throws on surrogates.
                character = char.IsSurrogate(c) ? 0xFFFD : c;
                Position++;
            }
            style = m_style;
            return true;
        }
        (character, style) = (0, m_style);
        return false;
    }

    /// <summary>
    /// Without a match the length is 0, so Position stays and Next shows the "&amp;" itself.
    /// </summary>
    private bool ReadEntity(out int character)
    {
        var rest = m_text[Position..];
        var found = rest.StartsWith("&lt;") ? ('<', 4) : rest.StartsWith("&amp;") ? ('&', 5) : ('\0', 0);
        character = found.Item1;
        Position += found.Item2;
        return found.Item2 > 0;
    }

    /// <summary>
    /// Moves Position behind the tag only if it returns true.
    /// </summary>
    private bool ReadTag(out int icon)
    {
        icon = 0;
        var length = m_text[(Position + 1)..].IndexOf('>');
        // Refuses "<>", a "<" that is never closed and overlong tags.
        if (length <= 0 || length > 200)
            return false;
        var tag = m_text.Slice(Position + 1, length);
        if (tag[0] == '/')
        {
            // Searches from the innermost tag outwards and also drops those opened inside: in
            // "<b><size=30></b>" the size ends with the "b".
            for (var i = (m_open?.Count ?? 0) - 1; i >= 0; i--)
            {
                var (from, to, before) = m_open![i];
                if (!Markup.IsClosing(tag[1..], m_text[from..to]))
                    continue;
                m_style = before;
                m_open.RemoveRange(i, m_open.Count - i);
                Position += length + 2;
                return true;
            }
            // A closing tag without an opening one is left out, if it is a known tag.
            var none = Markup.Style.Plain;
            // Open refuses these three without a value, so they are named here.
            if (!Markup.Open(tag[1..], ref none) && tag[1..] is not ("color" or "colour" or "size"))
                return false;
            Position += length + 2;
            return true;
        }
        if (tag.StartsWith("icon="))
        {
            var glyph = Fonts.Get(FontWeight.Icons).FindByName(tag[5..].Trim("\"'").ToString());
            if (glyph == 0)
                return false;
            // Negative, to differ from code points.
            icon = -glyph;
            Position += length + 2;
            return true;
        }
        if (tag is "br")
        {
            icon = '\n';
            Position += length + 2;
            return true;
        }
        var style = m_style;
        if (!Markup.Open(tag, ref style))
            return false;
        (m_open ??= []).Add((Position + 1, Position + 1 + length, m_style));
        // Must come after the old style was stored for the closing tag.
        m_style = style;
        Position += length + 2;
        return true;
    }
}
