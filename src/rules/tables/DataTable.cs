/*
 * Builds typed rows from comma-separated text. CSV splits the text, the header row is matched once
 * to the row type's columns, and each further row is filled cell by cell through T.Read.
 * PostProcess runs last, when all rows are present.
 */
using System.Collections;

namespace Zorth.Rules.Tables;

/// <summary>The rows of one table, read from a text whose first row names the columns.</summary>
public sealed class DataTable<T> : IEnumerable<T> where T : BaseRow, IRow<T>, new()
{
    private readonly List<T> m_data;

    /// <summary>No text gives an empty table and leaves the row type's look-ups as they were.</summary>
    public DataTable(string? text)
    {
        if (text == null)
        {
            m_data = [];
            return;
        }
        // Unlike null, an empty text throws here.
        var cells = CSV.Parse(text);
        if (cells.Count == 0)
            throw new FormatException($"{typeof(T).Name}: the table has no header row");
        m_data = new List<T>(cells.Count);
        // Headers without a matching field become null and their cells are skipped. A name itself
        // can be null, since a comma inside a quoted header raises the column count above the
        // number of header cells.
        var columns = Array.ConvertAll(cells[0], name => name == null ? null : T.FindColumn(name));
        for (var number = 1; number < cells.Count; number++)
        {
            var row = new T();
            var line = cells[number];
            for (var i = 0; i < columns.Length; i++)
            {
                if (columns[i] is not { } column)
                    continue;
                column.Row = number;
                T.Read(row, column, line[i]);
            }
            m_data.Add(row);
        }
        T.PostProcess(this);
    }

    /// <summary>
    /// The live list, not a copy: changes to it change the table.
    /// </summary>
    public List<T> Data => m_data;

    public int Count => m_data.Count;

    public T this[int index]
    {
        get => m_data[index];
        set => m_data[index] = value;
    }

    public List<T>.Enumerator GetEnumerator() => m_data.GetEnumerator();

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => m_data.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => m_data.GetEnumerator();

    public static string FormatError(string column, int row, string? value, string type) => Column.FormatError(typeof(T), column, row, value, type);
}
