/*
 * Reads a TrueType font in place: one byte array holds the whole font, and the code keeps
 * positions in it and a few measures instead of objects for the tables. The constructor walks the
 * table directory, throws a FormatException if a table it needs is absent, and picks a character
 * map. Glyph turns a character into a glyph number, which the methods for widths, kerning, bounds
 * and drawing take. Measures in font units are divided by the units per em, so results are at size
 * 1. Drawing looks up the outline, then sends lines and curves to a PathRaster, calling itself for
 * glyphs composed of others.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Zorth.Engine;

/// <summary>A TrueType font: finds the glyphs of characters, their widths and their outlines.</summary>
public sealed class FontFile
{
    private static readonly Dictionary<int, string> s_standardNames = new() { [8] = "percent", [13] = "asterisk", [14] = "plus", [34] = "question", [35] = "at" };

    private readonly byte[] m_data;
    /// <summary>
    /// Positions count from the start of the data, even for a font within a collection, so they
    /// index m_data directly.
    /// </summary>
    private readonly Dictionary<string, (int At, int Length)> m_tables = [];
    /// <summary>
    /// m_widths is the number of glyphs with a width of their own in "hmtx"; later glyphs share the
    /// last of these.
    /// </summary>
    private readonly int m_glyphs, m_widths, m_unitsPerEm;
    private readonly bool m_longOffsets;
    /// <summary>
    /// Position and format (4 or 12) of the chosen character map. Both stay 0 if none is usable,
    /// and Glyph then returns 0 for each character.
    /// </summary>
    private readonly int m_characters, m_charactersKind;
    private readonly FontKerning m_kerning;
    private Dictionary<string, int>? m_names;

    public FontFile(byte[] data, string name)
    {
        m_data = data;
        Name = name;
        // A font collection contains several fonts; the first one is used.
        var start = data.Length > 16 && Encoding.ASCII.GetString(data, 0, 4) == "ttcf" ? (int)U32(12) : 0;
        var count = U16(start + 4);
        for (var i = 0; i < count; i++)
        {
            // The directory follows a header of 12 bytes; each entry has 16: tag, checksum,
            // position and length.
            var entry = start + 12 + 16 * i;
            m_tables[Encoding.ASCII.GetString(data, entry, 4)] = ((int)U32(entry + 8), (int)U32(entry + 12));
        }
        var head = Table("head");
        m_unitsPerEm = U16(head + 18);
        m_longOffsets = I16(head + 50) != 0;
        m_glyphs = U16(Table("maxp") + 4);
        var hhea = Table("hhea");
        Ascent = I16(hhea + 4) / (float)m_unitsPerEm;
        // The file stores the depth as a negative number, hence the sign: -500 at 2000 units per
        // em gives 0.25.
        Descent = -I16(hhea + 6) / (float)m_unitsPerEm;
        LineGap = I16(hhea + 8) / (float)m_unitsPerEm;
        m_widths = U16(hhea + 34);
        // The results of these three calls are dropped. They make a font without outlines or
        // widths fail here, not when its first glyph is used.
        Table("glyf");
        Table("loca");
        Table("hmtx");
        (m_characters, m_charactersKind) = FindCharacters();
        // Without a "GPOS" table the default position is 0, which FontKerning takes to mean no
        // kerning. m_unitsPerEm must be set before this.
        m_kerning = new FontKerning(data, m_tables.GetValueOrDefault("GPOS").At, m_unitsPerEm);
    }

    public string Name { get; }

    internal byte[] Data => m_data;

    /// <summary>The height of a line above the base line, at size 1.</summary>
    public float Ascent { get; }

    /// <summary>The depth of a line below the base line, at size 1; positive.</summary>
    public float Descent { get; }

    public float LineGap { get; }

    private int Table(string name) => m_tables.TryGetValue(name, out var table) ? table.At : throw new FormatException($"{Name}: the font has no {name}");

    /// <summary>
    /// Numbers in the font are big-endian on all platforms. Reading beyond the end of the data
    /// throws an ArgumentOutOfRangeException.
    /// </summary>
    private ushort U16(int at) => BinaryPrimitives.ReadUInt16BigEndian(m_data.AsSpan(at));
    private short I16(int at) => BinaryPrimitives.ReadInt16BigEndian(m_data.AsSpan(at));
    private uint U32(int at) => BinaryPrimitives.ReadUInt32BigEndian(m_data.AsSpan(at));

    private (int At, int Kind) FindCharacters()
    {
        var cmap = Table("cmap");
        var best = (At: 0, Kind: 0);
        for (var i = 0; i < U16(cmap + 2); i++)
        {
            var entry = cmap + 4 + 8 * i;
            var (platform, encoding) = (U16(entry), U16(entry + 2));
            var at = cmap + (int)U32(entry + 4);
            var kind = U16(at);
            // Only Unicode maps count. As the kind must be greater than the best so far, format
            // 12, which reaches beyond 0xFFFF, beats format 4 in either order, and the first of
            // two equal kinds stays.
            if ((platform == 0 || platform == 3 && encoding is 1 or 10) && kind is 4 or 12 && kind > best.Kind)
                best = (at, kind);
        }
        return best;
    }

    /// <summary>The glyph of a character; 0 if the font lacks it.</summary>
    public int Glyph(int character)
    {
        var at = m_characters;
        if (m_charactersKind == 12)
        {
            // Format 12 has sorted groups of 12 bytes: first character, last character, glyph of
            // the first. With a group from 65 to 90 that starts at glyph 36, character 67 gives 36
            // + 67 - 65 = 38.
            int low = 0, high = (int)U32(at + 12) - 1;
            while (low <= high)
            {
                var middle = (low + high) / 2;
                var group = at + 16 + 12 * middle;
                if (character < U32(group))
                    high = middle - 1;
                else if (character > U32(group + 4))
                    low = middle + 1;
                else
                    return (int)(U32(group + 8) + character - U32(group));
            }
            return 0;
        }
        // Format 4 stores characters in 16 bits, so higher ones can't be in it.
        if (m_charactersKind != 4 || character > 0xFFFF)
            return 0;
        // Twice the number of segments, which is the size in bytes of each of the four parallel
        // arrays: ends, starts, changes and offsets. Two unused bytes after the ends make the
        // later arrays begin at 16 instead of 14.
        var twice = U16(at + 6);
        for (int first = 0, last = twice / 2 - 1; first <= last;)
        {
            var middle = (first + last) / 2;
            var end = U16(at + 14 + 2 * middle);
            if (character > end)
            {
                first = middle + 1;
                continue;
            }
            var start = U16(at + 16 + twice + 2 * middle);
            if (character < start)
            {
                last = middle - 1;
                continue;
            }
            // The change is added modulo 65536, so large values act as negative ones: character 65
            // with change 65500 gives 65565 & 0xFFFF = 29.
            var change = U16(at + 16 + 2 * twice + 2 * middle);
            var place = at + 16 + 3 * twice + 2 * middle;
            var offset = U16(place);
            if (offset == 0)
                return character + change & 0xFFFF;
            // The offset counts from the place where it is stored, not from the start of the
            // table. A 0 found here means a missing glyph and must stay 0, so the change isn't
            // added to it.
            var glyph = U16(place + offset + 2 * (character - start));
            return glyph == 0 ? 0 : glyph + change & 0xFFFF;
        }
        return 0;
    }

    /// <summary>The width of a glyph up to the next one, at size 1.</summary>
    public float Advance(int glyph) => U16(Table("hmtx") + 4 * Math.Min(glyph, m_widths - 1)) / (float)m_unitsPerEm;

    /// <summary>The change of the distance between two glyphs, at size 1; negative is closer.</summary>
    public float Kerning(int left, int right) => m_kerning.Between(left, right);

    /// <summary>The glyph with a name, as in symbol fonts; 0 if there is none.</summary>
    public int FindByName(string name) => (m_names ??= ReadNames()).GetValueOrDefault(name);

    public IEnumerable<string> Names => (m_names ??= ReadNames()).Keys;

    /// <summary>
    /// Only version 2 of the "post" table is read; otherwise the result is empty and FindByName
    /// returns 0. If several glyphs share a name, TryAdd keeps the first.
    /// </summary>
    private Dictionary<string, int> ReadNames()
    {
        var names = new Dictionary<string, int>(StringComparer.Ordinal);
        if (!m_tables.TryGetValue("post", out var post) || U32(post.At) != 0x20000)
            return names;
        var count = U16(post.At + 32);
        var texts = new List<string>();
        // The texts follow the indices, each as a length byte and that many characters, so the
        // next one is found only by stepping over the one before.
        for (var at = post.At + 34 + 2 * count; at < post.At + post.Length; at += m_data[at] + 1)
            texts.Add(Encoding.ASCII.GetString(m_data, at + 1, m_data[at]));
        for (var glyph = 0; glyph < count; glyph++)
        {
            // Indices below 258 are names of a standard set, of which symbol fonts use only a few.
            var name = U16(post.At + 34 + 2 * glyph);
            // Index 258 stands for the first text of the font's own list, so 260 is texts[2].
            if (name >= 258 && name - 258 < texts.Count)
                names.TryAdd(texts[name - 258], glyph);
            else if (s_standardNames.TryGetValue(name, out var standard))
                names.TryAdd(standard, glyph);
        }
        return names;
    }

    /// <summary>
    /// The length is the distance to the start of the next glyph's outline. It is 0 for glyphs
    /// without an outline, such as a space, and for numbers out of range; callers then draw
    /// nothing.
    /// </summary>
    private (int At, int Length) Outline(int glyph)
    {
        var (loca, glyf) = (Table("loca"), Table("glyf"));
        if (glyph < 0 || glyph >= m_glyphs)
            return default;
        // Short offsets are stored halved: 100 means byte 200. "loca" has one entry more than
        // there are glyphs, so the last glyph has an end too.
        var from = m_longOffsets ? (int)U32(loca + 4 * glyph) : 2 * U16(loca + 2 * glyph);
        var to = m_longOffsets ? (int)U32(loca + 4 * glyph + 4) : 2 * U16(loca + 2 * glyph + 2);
        return (glyf + from, to - from);
    }

    /// <summary>The box around a glyph at size 1, y up.</summary>
    public Rect Bounds(int glyph)
    {
        var (at, length) = Outline(glyph);
        if (length <= 0)
            return default;
        // The box is stored behind the contour count as least x, least y, greatest x and greatest
        // y, in font units.
        var scale = 1f / m_unitsPerEm;
        return Rect.Between(new Vector2(I16(at + 2), I16(at + 4)) * scale, new Vector2(I16(at + 6), I16(at + 8)) * scale);
    }

    /// <summary>Draws the outline of a glyph, of size 1 and with y up before the matrix is applied.</summary>
    internal void Draw(int glyph, PathRaster raster, Matrix3x2 place) => Draw(glyph, raster, Matrix3x2.CreateScale(1f / m_unitsPerEm) * place, 0);

    /// <summary>
    /// The depth grows by one for each nesting of composed glyphs. The limit ends the recursion in
    /// a font where a glyph contains itself.
    /// </summary>
    private void Draw(int glyph, PathRaster raster, Matrix3x2 place, int depth)
    {
        var (at, length) = Outline(glyph);
        if (length <= 0 || depth > 6)
            return;
        // A negative count marks a glyph composed of others. Both forms begin after the 10 bytes
        // of count and box.
        var contours = I16(at);
        if (contours < 0)
            DrawParts(at + 10, raster, place, depth);
        else
            DrawContours(at + 10, contours, raster, place);
    }

    /// <summary>
    /// Each part is a record whose size depends on its flags, so the position must move past each
    /// field present, even an unused one, to reach the next record. Flag 0x20 says that another
    /// follows.
    /// </summary>
    private void DrawParts(int at, PathRaster raster, Matrix3x2 place, int depth)
    {
        int flags;
        do
        {
            flags = U16(at);
            var part = U16(at + 2);
            at += 4;
            var offset = (flags & 1) != 0 ? new Vector2(I16(at), I16(at + 2)) : new Vector2((sbyte)m_data[at], (sbyte)m_data[at + 1]);
            at += (flags & 1) != 0 ? 4 : 2;
            // Offsets by matching points aren't supported: no font in use has them.
            if ((flags & 2) == 0)
                offset = Vector2.Zero;
            var own = Matrix3x2.Identity;
            // Fixed-point numbers with 14 fractional bits: 16384 is 1 and 8192 is 0.5.
            float Share(int where) => I16(where) / 16384f;
            if ((flags & 8) != 0)
            {
                own = Matrix3x2.CreateScale(Share(at));
                at += 2;
            }
            else if ((flags & 0x40) != 0)
            {
                own = Matrix3x2.CreateScale(Share(at), Share(at + 2));
                at += 4;
            }
            else if ((flags & 0x80) != 0)
            {
                own = new Matrix3x2(Share(at), Share(at + 2), Share(at + 4), Share(at + 6), 0, 0);
                at += 8;
            }
            // Set after the scale, so the part's own scale doesn't change its offset; "own *
            // place" then applies the part's matrix first and the whole glyph's second.
            own.Translation = offset;
            Draw(part, raster, own * place, depth + 1);
        }
        while ((flags & 0x20) != 0);
    }

    private void DrawContours(int at, int contours, PathRaster raster, Matrix3x2 place)
    {
        var ends = at;
        // Ends are indices of last points, so the last end plus one is the number of points.
        var count = contours == 0 ? 0 : U16(at + 2 * contours - 2) + 1;
        at += 2 * contours;
        // Skips the hinting instructions, which begin with their length.
        at += 2 + U16(at);
        var flags = new byte[count];
        for (var i = 0; i < count;)
        {
            var flag = m_data[at++];
            flags[i++] = flag;
            if ((flag & 8) == 0)
                continue;
            // Flag 8 means that a byte with the number of further copies follows: 3 fills four
            // entries in all. The check against count keeps an overlong run within the array.
            for (var repeats = m_data[at++]; repeats > 0 && i < count; repeats--)
                flags[i++] = flag;
        }
        var points = new Vector2[count];
        var x = 0;
        for (var i = 0; i < count; i++)
        {
            // Coordinates are differences from the point before. Flag 2 means one byte, with flag
            // 16 as its sign: 30 adds 30 with it and subtracts 30 without. Lacking flag 2, flag 16
            // means an unchanged x with no bytes stored, otherwise two signed bytes follow.
            if ((flags[i] & 2) != 0)
                x += (flags[i] & 16) != 0 ? m_data[at++] : -m_data[at++];
            else if ((flags[i] & 16) == 0)
                (x, at) = (x + I16(at), at + 2);
            points[i].X = x;
        }
        // All y values come after all x values, so this loop needs the position where the first
        // ended and can't be merged with it.
        var y = 0;
        for (var i = 0; i < count; i++)
        {
            if ((flags[i] & 4) != 0)
                y += (flags[i] & 32) != 0 ? m_data[at++] : -m_data[at++];
            else if ((flags[i] & 32) == 0)
                (y, at) = (y + I16(at), at + 2);
            points[i].Y = y;
        }
        for (int i = 0, first = 0; i < contours; i++)
        {
            var end = U16(ends + 2 * i) + 1;
            DrawContour(points.AsSpan(first, end - first), flags.AsSpan(first, end - first), raster, place);
            first = end;
        }
    }

    /// <summary>Draws one closed contour. Points off the curve are control points; between two of them an implied point lies on the curve.</summary>
    private static void DrawContour(Span<Vector2> points, Span<byte> flags, PathRaster raster, Matrix3x2 place)
    {
        // Fewer than two points enclose nothing, and the code below needs at least one.
        if (points.Length < 2)
            return;
        for (var i = 0; i < points.Length; i++)
            points[i] = Vector2.Transform(points[i], place);
        // A contour may begin with a control point. It then starts at the last point if that is on
        // the curve, otherwise midway between the two.
        var start = (flags[0] & 1) != 0 ? points[0] : (flags[^1] & 1) != 0 ? points[^1] : (points[0] + points[^1]) / 2;
        var from = start;
        Vector2? bend = null;
        for (var i = 0; i < points.Length; i++)
        {
            if ((flags[i] & 1) != 0)
            {
                if (bend is { } b)
                    raster.AddCurve(from, b, points[i]);
                else
                    raster.AddLine(from, points[i]);
                (from, bend) = (points[i], null);
                continue;
            }
            if (bend is { } before)
            {
                // Control points (0, 10) and (10, 10) in a row give the implied point (5, 10),
                // which ends one curve and begins the next.
                var between = (before + points[i]) / 2;
                raster.AddCurve(from, before, between);
                from = between;
            }
            bend = points[i];
        }
        // Closes the contour; a control point still waiting bends this last piece.
        if (bend is { } last)
            raster.AddCurve(from, last, start);
        else
            raster.AddLine(from, start);
    }
}
