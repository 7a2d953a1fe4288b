/*
 * Converts the text cells of one table column into typed field values. The table sets Row, then
 * the row type's Read passes the cell, and for most types the field's present value, to the method
 * for that type. What comes back is the parsed value or, on failure, the present one, so a bad
 * cell costs a log entry and not the load. Empty cells differ by type: plain numbers log them,
 * optional types keep the present value, and lists and vectors become empty or zero.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Rules.Tables;

/// <summary>
/// One column while its table is read: turns cells into values. A cell that can't be read is logged, and the field
/// keeps what it had.
/// </summary>
public sealed class Column(int index, string name, Type rowType, Type? enumType = null)
{
    private static readonly char[] s_textSeparators = [';', '\n'];

    /// <summary>
    /// Only enumeration columns have this; Enum, OptionalEnum and Enums must not be called on a
    /// column made without an enumType.
    /// </summary>
    private readonly EnumNames? m_names = enumType == null ? null : new EnumNames(enumType);
    private object? m_emptyList;

    /// <summary>The place of the field among its type's columns.</summary>
    public int Index { get; } = index;

    /// <summary>
    /// Set by the table before each read and used only in error messages. The header is row 0, so
    /// the first data row is 1; as empty rows are dropped and quoted cells may span lines, it can
    /// differ from the line number in the text.
    /// </summary>
    public int Row { get; set; }

    internal static string FormatError(Type rowType, string column, int row, string? value, string type) =>
        $"Parsing {rowType.Name} column \"{column}\" failed on row {row} because \"{value}\" can not be parsed as \"{type}\"";

    private void Fail(string? cell, string type, string suffix = "") => Log.Error(FormatError(rowType, name, Row, cell, type) + suffix);

    private T Number<T>(string? cell, T old, NumberStyles style, string type) where T : struct, INumber<T>
    {
        // TryParse returns false for null and "" too, so an empty cell is logged here. The
        // invariant culture keeps results the same on machines with other decimal signs.
        if (T.TryParse(cell, style, CultureInfo.InvariantCulture, out var value))
            return value;
        Fail(cell, type);
        return old;
    }

    private T? OptionalNumber<T>(string? cell, T? old, NumberStyles style) where T : struct, INumber<T>
    {
        // Empty means "not given" for an optional column, so it is accepted without a log entry.
        if (string.IsNullOrEmpty(cell))
            return old;
        if (T.TryParse(cell, style, CultureInfo.InvariantCulture, out var value))
            return value;
        Fail(cell, "Nullable`1");
        return old;
    }

    public int Int32(string? cell, int old) => Number(cell, old, NumberStyles.Integer, "Int32");
    public uint UInt32(string? cell, uint old) => Number(cell, old, NumberStyles.Integer, "UInt32");
    public long Int64(string? cell, long old) => Number(cell, old, NumberStyles.Integer, "Int64");
    public ulong UInt64(string? cell, ulong old) => Number(cell, old, NumberStyles.Integer, "UInt64");
    /// <summary>
    /// NumberStyles.Any also accepts exponents and group commas: "1e3" gives 1000 and "1,500" gives
    /// 1500. The integer styles above take neither.
    /// </summary>
    public float Single(string? cell, float old) => Number(cell, old, NumberStyles.Any, "Single");
    public double Double(string? cell, double old) => Number(cell, old, NumberStyles.Any, "Double");

    public int? OptionalInt32(string? cell, int? old) => OptionalNumber(cell, old, NumberStyles.Integer);
    public uint? OptionalUInt32(string? cell, uint? old) => OptionalNumber(cell, old, NumberStyles.Integer);
    public long? OptionalInt64(string? cell, long? old) => OptionalNumber(cell, old, NumberStyles.Integer);
    public ulong? OptionalUInt64(string? cell, ulong? old) => OptionalNumber(cell, old, NumberStyles.Integer);
    public float? OptionalSingle(string? cell, float? old) => OptionalNumber(cell, old, NumberStyles.Any);
    public double? OptionalDouble(string? cell, double? old) => OptionalNumber(cell, old, NumberStyles.Any);

    /// <summary>
    /// An empty cell never overwrites the field's default, so a field that starts as "" can't
    /// become null.
    /// </summary>
    [return: NotNullIfNotNull(nameof(old))]
    public string? Text(string? cell, string? old) => string.IsNullOrEmpty(cell) ? old : cell;

    public bool Boolean(string? cell, bool old) => Boolean(cell, "Boolean") ?? old;

    public bool? OptionalBoolean(string? cell, bool? old) => string.IsNullOrEmpty(cell) ? old : Boolean(cell, "Nullable`1") ?? old;

    private bool? Boolean(string? cell, string type)
    {
        // The match is exact and case-sensitive: "1" and "true" are logged as errors, as is an
        // empty cell from a column that isn't optional.
        switch (cell)
        {
            case "-1" or "TRUE":
                return true;
            case "0" or "FALSE":
                return false;
            default:
                Fail(cell, type);
                return null;
        }
    }

    public char Char(string? cell, char old) => Char(cell, "Char") ?? old;

    public char? OptionalChar(string? cell, char? old) => string.IsNullOrEmpty(cell) ? old : Char(cell, "Nullable`1") ?? old;

    private char? Char(string? cell, string type)
    {
        // CSV cuts trailing space, so a cell holding a single space arrives empty and fails here.
        if (cell?.Length == 1)
            return cell[0];
        Fail(cell, type);
        return null;
    }

    public Colour Colour(string? cell, Colour old) => Colour(cell, "Color") ?? old;

    public Colour? OptionalColour(string? cell, Colour? old) => string.IsNullOrEmpty(cell) ? old : Colour(cell, "Nullable`1") ?? old;

    /// <summary>Hexadecimal digits RRGGBB; what stands above them is ignored.</summary>
    private Colour? Colour(string? cell, string type)
    {
        // The casts keep the low byte of each shift: "FF8040" gives 255, 128, 64, and "80FF8040"
        // gives the same. A leading "#" or "0x" fails.
        if (uint.TryParse(cell, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return Engine.Colour.FromBytes((byte)(value >> 16), (byte)(value >> 8), (byte)value);
        Fail(cell, type);
        return null;
    }

    /// <summary>"x;y"; a missing part is 0.</summary>
    public Vector2 Vector2(string? cell, Vector2 old)
    {
        // Unlike a failed parse, an empty cell sets the vector to zero and drops the field's
        // default.
        if (string.IsNullOrEmpty(cell))
            return System.Numerics.Vector2.Zero;
        var parts = cell.Split(';');
        var vector = System.Numerics.Vector2.Zero;
        // "3" gives (3, 0) and "1;2;3" gives (1, 2). In "1;" the second part is present but empty,
        // so it fails and the whole old vector stays.
        for (var i = 0; i < Math.Min(parts.Length, 2); i++)
        {
            if (!float.TryParse(parts[i], NumberStyles.Any, CultureInfo.InvariantCulture, out var value))
            {
                Fail(parts[i], "float");
                return old;
            }
            vector[i] = value;
        }
        return vector;
    }

    /// <summary>
    /// Works on int so that one method serves every enumeration type. An empty cell means
    /// UNSPECIFIED, while an unknown name takes the fallback member without a log entry; only where
    /// that member is missing is the cell logged and old returned.
    /// </summary>
    public int Enum(string? cell, int old)
    {
        var names = m_names!;
        if (string.IsNullOrEmpty(cell))
        {
            if (names.Unspecified is { } unspecified)
                return unspecified;
            Fail(cell, names.Name, " and UNSPECIFIED was not defined");
            return old;
        }
        if (names.TryGet(cell, out var value))
            return value;
        if (names.Fallback is { } fallback)
            return fallback;
        Fail(cell, names.Name, " and Fallback was not defined");
        return old;
    }

    /// <summary>
    /// Neither UNSPECIFIED nor the fallback applies here: empty and unknown names both keep the
    /// present value, and nothing is logged.
    /// </summary>
    public int? OptionalEnum(string? cell, int? old) => !string.IsNullOrEmpty(cell) && m_names!.TryGet(cell, out var value) ? value : old;

    /// <summary>The list that all empty cells of this column share; never change it.</summary>
    private List<T> EmptyList<T>() => (List<T>)(m_emptyList ??= new List<T>());

    /// <summary>
    /// Parts are neither trimmed nor dropped when empty: "a;;b" gives three texts. Splitting can't
    /// fail, so no old value is needed.
    /// </summary>
    public List<string> Texts(string? cell) => string.IsNullOrEmpty(cell) ? EmptyList<string>() : [.. cell.Split(s_textSeparators)];

    public List<int> Ints(string? cell, List<int> old) => Numbers(cell, old, NumberStyles.Integer, "int");

    public List<float> Floats(string? cell, List<float> old) => Numbers(cell, old, NumberStyles.Any, "float");

    /// <summary>
    /// All or nothing: one bad part, such as the empty one at the end of "1;2;", is logged and the
    /// whole old list stays.
    /// </summary>
    private List<T> Numbers<T>(string? cell, List<T> old, NumberStyles style, string type) where T : struct, INumber<T>
    {
        if (string.IsNullOrEmpty(cell))
            return EmptyList<T>();
        var parts = cell.Split(';');
        var list = new List<T>(parts.Length);
        foreach (var part in parts)
        {
            if (!T.TryParse(part, style, CultureInfo.InvariantCulture, out var value))
            {
                Fail(part, type);
                return old;
            }
            list.Add(value);
        }
        return list;
    }

    public List<T> Enums<T>(string? cell, List<T> old) where T : struct, Enum
    {
        if (string.IsNullOrEmpty(cell))
            return EmptyList<T>();
        var parts = cell.Split(';');
        var list = new List<T>(parts.Length);
        foreach (var part in parts)
        {
            // int.MinValue marks failure, so no member of a listed enumeration may have that
            // value. Enum has already logged the part, so returning old is enough.
            var value = Enum(part, int.MinValue);
            if (value == int.MinValue)
                return old;
            // ToObject converts the int to T whatever the underlying type of the enumeration is.
            list.Add((T)System.Enum.ToObject(typeof(T), value));
        }
        return list;
    }
}
