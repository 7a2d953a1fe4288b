/*
 * Looks up the kerning of glyph pairs in a font's "GPOS" table, reading the font's bytes in place.
 * The constructor goes from the "kern" features to their lookups and collects the positions of the
 * pair tables, whatever script or language a feature belongs to. Between asks these tables in
 * order until one has the pair, and remembers the answer. Offsets in the font are relative to the
 * structure that holds them, so each position is a sum of a base and an offset.
 */
using System.Buffers.Binary;
using System.Text;

namespace Zorth.Engine;

/// <summary>Reads how much closer certain pairs of glyphs stand: the pair tables of a font's "kern" feature.</summary>
internal sealed class FontKerning
{
    private readonly byte[] m_data;
    private readonly float m_scale;
    private readonly List<int> m_pairTables = [];
    /// <summary>
    /// Holds 0 for pairs without kerning too, so they aren't searched again.
    /// </summary>
    private readonly Dictionary<int, float> m_known = [];

    public FontKerning(byte[] data, int positions, int unitsPerEm)
    {
        m_data = data;
        m_scale = 1f / unitsPerEm;
        // Position 0 stands for a font without the table; the list stays empty and Between returns
        // 0.
        if (positions == 0)
            return;
        var features = positions + U16(positions + 6);
        var lookups = positions + U16(positions + 8);
        // Features may share lookups. The set keeps each one once, and in ascending order, which
        // is the order in which lookups apply.
        var kernLookups = new SortedSet<int>();
        for (var i = 0; i < U16(features); i++)
        {
            var entry = features + 2 + 6 * i;
            if (Encoding.ASCII.GetString(data, entry, 4) != "kern")
                continue;
            var feature = features + U16(entry + 4);
            for (var k = 0; k < U16(feature + 2); k++)
                kernLookups.Add(U16(feature + 4 + 2 * k));
        }
        foreach (var index in kernLookups)
            AddTables(lookups + U16(lookups + 2 + 2 * index));
    }

    private ushort U16(int at) => BinaryPrimitives.ReadUInt16BigEndian(m_data.AsSpan(at));

    private short I16(int at) => BinaryPrimitives.ReadInt16BigEndian(m_data.AsSpan(at));

    private void AddTables(int lookup)
    {
        var kind = U16(lookup);
        for (var i = 0; i < U16(lookup + 4); i++)
        {
            var table = lookup + U16(lookup + 6 + 2 * i);
            // Kind 9 wraps a table of another kind, named at +2, behind a 32-bit offset that
            // counts from the wrapper. Kind 2 holds pairs directly.
            if (kind == 9 && U16(table + 2) == 2)
                m_pairTables.Add(table + (int)BinaryPrimitives.ReadUInt32BigEndian(m_data.AsSpan(table + 4)));
            else if (kind == 2)
                m_pairTables.Add(table);
        }
    }

    public float Between(int left, int right)
    {
        if (m_pairTables.Count == 0)
            return 0;
        // Glyph numbers have 16 bits, so each pair has its own key: 3 and 5 give 3 * 65536 + 5 =
        // 196613.
        var key = left << 16 | right;
        if (m_known.TryGetValue(key, out var known))
            return known;
        var value = 0f;
        foreach (var table in m_pairTables)
        {
            // Only null moves on to the next table; a found 0 is an answer and ends the search.
            if (Find(table, left, right) is not { } found)
                continue;
            value = found * m_scale;
            break;
        }
        return m_known[key] = value;
    }

    /// <summary>The change of the left glyph's width; null if the table doesn't contain the pair.</summary>
    private int? Find(int table, int left, int right)
    {
        var covered = Covered(table + U16(table + 2), left);
        var (first, second) = (U16(table + 4), U16(table + 6));
        // Flag 4 says that the table changes the left glyph's width; without it there is nothing
        // to read here.
        if (covered < 0 || (first & 4) == 0)
            return null;
        // Each set bit stands for a value of two bytes. With first = 5 and second = 0 the size is
        // 4, and the width comes after one other value, so skip is 2.
        var size = 2 * (System.Numerics.BitOperations.PopCount(first) + System.Numerics.BitOperations.PopCount(second));
        // Changes of the position may come before that of the width.
        var skip = 2 * System.Numerics.BitOperations.PopCount(first & 3u);
        // Format 2 is a grid with a row for each left class and a column for each right class.
        // With 10 columns and size 2, classes 2 and 3 give cell 23, at 16 + 46 = 62. A covered
        // left glyph has a cell for any right glyph, so the result is never null here.
        if (U16(table) == 2)
        {
            var (leftClass, rightClass) = (ClassOf(table + U16(table + 8), left), ClassOf(table + U16(table + 10), right));
            return I16(table + 16 + (leftClass * U16(table + 14) + rightClass) * size + skip);
        }
        // Format 1 has a list for each covered left glyph, sorted by the right glyph, which the
        // binary search relies on.
        var set = table + U16(table + 10 + 2 * covered);
        for (int low = 0, high = U16(set) - 1; low <= high;)
        {
            var middle = (low + high) / 2;
            var pair = set + 2 + middle * (size + 2);
            var glyph = U16(pair);
            if (glyph == right)
                return I16(pair + 2 + skip);
            if (glyph < right)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return null;
    }

    /// <summary>
    /// Returns the glyph's index within the coverage, or -1. Format 1 lists single glyphs, format 2
    /// ranges with the index of their first: in a range from 40 to 50 with index 7, glyph 43 has
    /// index 10.
    /// </summary>
    private int Covered(int at, int glyph)
    {
        var ranges = U16(at) == 2;
        for (int low = 0, high = U16(at + 2) - 1; low <= high;)
        {
            var middle = (low + high) / 2;
            var entry = at + 4 + middle * (ranges ? 6 : 2);
            var (start, end) = (U16(entry), ranges ? U16(entry + 2) : U16(entry));
            if (glyph < start)
                high = middle - 1;
            else if (glyph > end)
                low = middle + 1;
            else
                return ranges ? U16(entry + 4) + glyph - start : middle;
        }
        return -1;
    }

    /// <summary>
    /// Glyphs that aren't listed belong to class 0, so there is no failure. Format 1 is an array
    /// from a first glyph on, the other form a sorted list of ranges.
    /// </summary>
    private int ClassOf(int at, int glyph)
    {
        if (U16(at) == 1)
        {
            var place = glyph - U16(at + 2);
            return place >= 0 && place < U16(at + 4) ? U16(at + 6 + 2 * place) : 0;
        }
        for (int low = 0, high = U16(at + 2) - 1; low <= high;)
        {
            var middle = (low + high) / 2;
            var entry = at + 4 + 6 * middle;
            if (glyph < U16(entry))
                high = middle - 1;
            else if (glyph > U16(entry + 2))
                low = middle + 1;
            else
                return U16(entry + 4);
        }
        return 0;
    }
}
