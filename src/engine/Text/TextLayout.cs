using System.Numerics;
using System.Text;

namespace Zorth.Engine;

/// <summary>Arranges the glyphs of a text in lines. Units are those of the caller, with y down from the top of the first line. The results stay valid until the next call.</summary>
public sealed class TextLayout
{
    internal struct PlacedGlyph
    {
        public FontFile Font;
        public int Glyph;
        public float X, Width, Size;
        public Colour? Colour;
        public float Alpha;
        public int Index;
        public char Kind;
    }

    public readonly record struct Line(int First, int End, int From, int To, float Width, float Top, float Height, float Base);

    private const char Visible = 'v', Space = ' ', Break = '\n', Between = '|';

    private readonly List<PlacedGlyph> m_glyphs = [];
    private readonly List<Line> m_lines = [];
    private bool m_tornWord;

    public string Text { get; set; } = "";
    public float Size { get; set; } = 34;
    public FontWeight Weight { get; set; } = FontWeight.Medium;
    public bool Rich { get; set; }

    /// <summary>A symbol before the text, by its name in the icon font.</summary>
    public string? Icon { get; set; }
    public bool Capitals { get; set; }
    public float LetterSpacing { get; set; }

    /// <summary>The distance between lines, as a factor of the font's own.</summary>
    public float LineSpacing { get; set; } = 1;

    internal List<PlacedGlyph> Glyphs => m_glyphs;

    public IReadOnlyList<Line> Lines => m_lines;

    public float Width { get; private set; }

    public float Height { get; private set; }

    /// <summary>The factor by which the text was shrunk to fit; 1 if it wasn't.</summary>
    public float ShrinkFactor { get; private set; } = 1;

    /// <summary>Whether the text was cut at its end because it didn't fit.</summary>
    internal bool IsCut { get; private set; }

    private float Factor => Size * ShrinkFactor;

    private void Read()
    {
        m_glyphs.Clear();
        if (Icon is { Length: > 0 })
            AddIcon(Icon);
        var reader = new MarkupReader(Text, Rich);
        var (lastFont, lastGlyph) = ((FontFile?)null, 0);
        while (reader.Next(out var character, out var style))
        {
            if (character is '\r' or 0xFE0F or 0x200D)
                continue;
            if ((style.Capitals || Capitals) && character > 0 && Rune.IsValid(character))
                character = Rune.ToUpperInvariant(new Rune(character)).Value;
            var size = style.SizeIsShare ? style.Size : style.Size / Math.Max(0.01f, Size);
            var weight = style.Weight ?? Weight;
            var (font, glyph) = character < 0 ? (Fonts.Get(FontWeight.Icons), -character) : Fonts.Find(character, weight);
            var kind = character switch
            {
                '\n' => Break,
                ' ' or '\t' or 0x200B or 0x3000 => Space,
                '-' or '/' or >= 0x2E80 and < 0xA000 or >= 0xAC00 and < 0xD7A4 or >= 0xFF00 and < 0xFFEF => Between,
                _ => Visible,
            };
            var width = character switch
            {
                '\n' or 0x200B => 0,
                '\t' => font.Advance(font.Glyph(' ')) * 4,
                _ => font.Advance(glyph) + (character < 0 ? 0.1f : 0),
            };
            // Symbols are drawn a little smaller than letters, since they are taller.
            if (character < 0)
                size *= 0.92f;
            if (lastFont == font && kind != Break && m_glyphs.Count > 0 && m_glyphs[^1].Size == size)
            {
                var last = m_glyphs[^1];
                last.Width += font.Kerning(lastGlyph, glyph) * last.Size;
                m_glyphs[^1] = last;
            }
            (lastFont, lastGlyph) = kind == Break ? (null, 0) : (font, glyph);
            m_glyphs.Add(new PlacedGlyph
            {
                Font = font,
                Glyph = kind is Break || character is '\t' or 0x200B ? 0 : glyph,
                Width = width * size + (kind == Break ? 0 : LetterSpacing / Math.Max(1, Size)),
                Size = size,
                Colour = style.Colour,
                Alpha = style.Alpha,
                Index = reader.Index,
                Kind = kind,
            });
        }
    }

    private void AddIcon(string name)
    {
        var font = Fonts.Get(FontWeight.Icons);
        var glyph = font.FindByName(name);
        if (glyph != 0)
            m_glyphs.Add(new PlacedGlyph { Font = font, Glyph = glyph, Size = 1, Width = font.Advance(glyph) + (Text.Length > 0 ? 0.36f : 0), Alpha = 1, Kind = Visible });
    }

    /// <summary>The width of the text without wrapping.</summary>
    public float MeasureWidth()
    {
        ShrinkFactor = 1;
        Read();
        var (widest, width) = (0f, 0f);
        foreach (var glyph in m_glyphs)
        {
            width = glyph.Kind == Break ? 0 : width + glyph.Width;
            widest = Math.Max(widest, width);
        }
        return widest * Size;
    }

    /// <summary>The height of the text when it is wrapped at a width.</summary>
    public float MeasureHeight(float width, bool wraps)
    {
        ShrinkFactor = 1;
        Read();
        Wrap(width, wraps);
        return Height;
    }

    /// <summary>Arranges the text within a width and height; 0 or less is no limit.</summary>
    public void Place(Vector2 room, bool wraps, TextOverflow overflow, float leastSize)
    {
        (ShrinkFactor, IsCut) = (1, false);
        Read();
        if (room.X <= 0)
            wraps = false;
        Wrap(room.X, wraps);
        if (overflow == TextOverflow.Show || room.X <= 0 || Fits(room))
            return;
        if (overflow == TextOverflow.Shrink && leastSize < Size)
        {
            var (small, large) = (leastSize / Size, 1f);
            ShrinkFactor = small;
            Wrap(room.X, wraps);
            if (Fits(room))
            {
                for (var i = 0; i < 6; i++)
                {
                    ShrinkFactor = (small + large) / 2;
                    Wrap(room.X, wraps);
                    if (Fits(room))
                        small = ShrinkFactor;
                    else
                        large = ShrinkFactor;
                }
                ShrinkFactor = small;
                Wrap(room.X, wraps);
                return;
            }
        }
        Cut(room);
    }

    /// <summary>Whether a word was too long for a line and was split.</summary>
    public bool HasSplitWord => m_tornWord;

    private bool Fits(Vector2 room) => !m_tornWord && Width <= room.X + 0.5f && (room.Y <= 0 || m_lines.Count <= 1 || Height <= room.Y + Factor * 0.25f);

    private void Wrap(float room, bool wraps)
    {
        m_lines.Clear();
        (Width, Height, m_tornWord) = (0, 0, false);
        var factor = Factor;
        var glyphs = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_glyphs);
        var first = 0;
        while (first < glyphs.Length || m_lines.Count == 0)
        {
            var (x, seen, end, lastBreak, widthAtBreak) = (0f, 0f, first, -1, 0f);
            for (; end < glyphs.Length; end++)
            {
                ref var glyph = ref glyphs[end];
                if (glyph.Kind == Break)
                    break;
                var next = x + glyph.Width * factor;
                if (wraps && glyph.Kind != Space && next > room + 0.5f && end > first)
                {
                    if (lastBreak > first)
                        (end, seen) = (lastBreak, widthAtBreak);
                    else
                        m_tornWord = true;
                    break;
                }
                glyph.X = x;
                x = next;
                if (glyph.Kind != Space)
                    seen = x;
                if (glyph.Kind is Space or Between)
                    (lastBreak, widthAtBreak) = (end + 1, seen);
            }
            AddLine(glyphs, first, end, seen, factor);
            if (end < glyphs.Length && glyphs[end].Kind == Break)
            {
                end++;
                if (end == glyphs.Length)
                    AddLine(glyphs, end, end, 0, factor);
            }
            first = end;
        }
    }

    private void AddLine(Span<PlacedGlyph> glyphs, int first, int end, float width, float factor)
    {
        var font = Fonts.Get(Weight == FontWeight.Icons ? FontWeight.Medium : Weight);
        var largest = end > first ? 0f : 1f;
        for (var i = first; i < end; i++)
            largest = Math.Max(largest, glyphs[i].Size);
        var (ascent, height) = (font.Ascent * largest * factor, (font.Ascent + font.Descent) * largest * factor);
        var top = m_lines.Count == 0 ? 0 : m_lines[^1].Top + m_lines[^1].Height * LineSpacing;
        var from = first < glyphs.Length ? glyphs[first].Index : Text.Length;
        var to = end < glyphs.Length ? glyphs[end].Index : Text.Length;
        m_lines.Add(new Line(first, end, from, to, width, top, height, top + ascent));
        Width = Math.Max(Width, width);
        Height = top + height;
    }

    /// <summary>Removes the lines that don't fit and puts an ellipsis at the end.</summary>
    private void Cut(Vector2 room)
    {
        var lines = m_lines.Count;
        if (room.Y > 0)
        {
            while (lines > 1 && m_lines[lines - 1].Top + m_lines[lines - 1].Height > room.Y + Factor * 0.25f)
                lines--;
        }
        var missing = lines < m_lines.Count;
        m_lines.RemoveRange(lines, m_lines.Count - lines);
        if (missing)
            m_lines[^1] = TakeRest(m_lines[^1]);
        Width = 0;
        for (var i = 0; i < m_lines.Count; i++)
        {
            if (m_lines[i].Width > room.X + 0.5f || missing && i == m_lines.Count - 1)
            {
                m_lines[i] = Shorten(m_lines[i], room.X);
                IsCut = true;
            }
            Width = Math.Max(Width, m_lines[i].Width);
        }
        Height = m_lines[^1].Top + m_lines[^1].Height;
    }

    /// <summary>Fills the last visible line with as much text as fits, beyond the point where it was wrapped.</summary>
    private Line TakeRest(Line line)
    {
        var glyphs = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_glyphs);
        var (end, x) = (line.First, 0f);
        for (; end < glyphs.Length && glyphs[end].Kind != Break; end++)
        {
            glyphs[end].X = x;
            x += glyphs[end].Width * Factor;
        }
        return line with { End = end, Width = x };
    }

    private Line Shorten(Line line, float room)
    {
        var (font, dots) = Fonts.Find('…', Weight == FontWeight.Icons ? FontWeight.Medium : Weight);
        var width = font.Advance(dots);
        var end = line.End;
        float After(int i) => i > line.First ? m_glyphs[i - 1].X + m_glyphs[i - 1].Width * Factor : 0;
        while (end > line.First && (m_glyphs[end - 1].Kind == Space || After(end) + width * Factor * m_glyphs[end - 1].Size > room + 0.5f))
            end--;
        var like = m_glyphs[Math.Max(0, Math.Min(end, m_glyphs.Count - 1))];
        var at = After(end);
        // The ellipsis is added after all other glyphs, so the line's glyphs are copied there too.
        var first = m_glyphs.Count;
        for (var i = line.First; i < end; i++)
            m_glyphs.Add(m_glyphs[i]);
        m_glyphs.Add(like with { Font = font, Glyph = dots, Width = width * like.Size, X = at, Kind = Visible });
        return line with { First = first, End = m_glyphs.Count, Width = at + width * Factor * like.Size };
    }

    /// <summary>The position of the caret before a character: its line, and the distance from the line's left end.</summary>
    public (int Line, float X) CaretAt(int index)
    {
        for (var i = 0; i < m_lines.Count; i++)
        {
            var line = m_lines[i];
            if (index > line.To && i < m_lines.Count - 1 || index == line.To && i < m_lines.Count - 1 && line.End < m_glyphs.Count && m_glyphs[line.End].Kind != Break)
                continue;
            for (var k = line.First; k < line.End; k++)
            {
                if (m_glyphs[k].Index >= index)
                    return (i, m_glyphs[k].X);
            }
            return (i, line.End > line.First ? m_glyphs[line.End - 1].X + m_glyphs[line.End - 1].Width * Factor : 0);
        }
        return (0, 0);
    }

    /// <summary>The index of the character before which the caret stands when a position is clicked.</summary>
    public int IndexAt(int lineIndex, float x)
    {
        if (m_lines.Count == 0)
            return 0;
        var line = m_lines[Math.Clamp(lineIndex, 0, m_lines.Count - 1)];
        for (var k = line.First; k < line.End; k++)
        {
            if (x < m_glyphs[k].X + m_glyphs[k].Width * Factor / 2)
                return m_glyphs[k].Index;
        }
        // After the space at the end of a wrapped line the caret would be in the next line, so it stays before that space.
        return lineIndex < m_lines.Count - 1 && line.End > line.First && line.End < m_glyphs.Count && m_glyphs[line.End].Kind != Break ? m_glyphs[line.End - 1].Index : line.To;
    }

    /// <summary>The index of the character at a position; null beside the line.</summary>
    public int? CharacterAt(int lineIndex, float x)
    {
        var line = m_lines[lineIndex];
        for (var k = line.First; k < line.End; k++)
        {
            if (x >= m_glyphs[k].X && x < m_glyphs[k].X + m_glyphs[k].Width * Factor)
                return m_glyphs[k].Index;
        }
        return null;
    }
}
