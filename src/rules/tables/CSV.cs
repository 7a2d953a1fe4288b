using Zorth.Engine;

namespace Zorth.Rules.Tables;

/// <summary>
/// The comma-separated texts of the tables. The column count is that of the first line; quoted cells may hold commas,
/// line breaks and doubled quotes; trailing space is cut, leading space stays; empty rows don't count.
/// </summary>
public static class CSV
{
    /// <summary>The rows with the header first. A cell that its line did not supply is null.</summary>
    /// <param name="lines">Takes, for each row, the number of the line it begins on, counted from 1.</param>
    public static List<string?[]> Parse(string text, List<int>? lines = null)
    {
        if (text.Length == 0)
            throw new ArgumentException("The text is empty", nameof(text));
        var columns = CountColumns(text);
        var rows = new List<string?[]>(64);
        var row = new string?[columns];
        var column = 0;
        var rowEmpty = true;
        var quoted = false;
        var doubled = false;
        var start = 0;
        var line = 1;
        var rowLine = 1;

        void EndCell(int end)
        {
            if (end > start && text[end - 1] == '"')
                end--;
            while (end > start && text[end - 1] is ' ' or '\r' or '\n' or '\u00a0')
                end--;
            if (end > start)
                rowEmpty = false;
            if (column < columns)
            {
                var cell = end > start ? text.Substring(start, end - start) : "";
                row[column] = doubled ? cell.Replace("\"\"", "\"") : cell;
            }
            else
            {
                Log.Error($"Line {rowLine} has more entries than columns");
            }
            column++;
            doubled = false;
        }

        for (var i = 0; i < text.Length; i++)
        {
            var c = text[i];
            if (c == '"')
            {
                if (!quoted)
                {
                    quoted = true;
                    start = i + 1;
                }
                else if (i + 1 < text.Length && text[i + 1] == '"')
                {
                    doubled = true;
                    i++;
                }
                else
                {
                    quoted = false;
                }
                continue;
            }
            if (quoted)
            {
                if (c == '\n')
                    line++;
                continue;
            }
            if (c == ',')
            {
                EndCell(i);
                start = i + 1;
            }
            else if (c is '\r' or '\n')
            {
                EndCell(i);
                if (!rowEmpty)
                {
                    rows.Add(row);
                    lines?.Add(rowLine);
                    row = new string?[columns];
                }
                else
                {
                    Array.Clear(row);
                }
                // A carriage return is always read together with the character after it.
                if (c == '\r')
                    i++;
                start = i + 1;
                column = 0;
                rowEmpty = true;
                rowLine = ++line;
            }
        }

        start = Math.Min(start, text.Length);
        EndCell(text.Length);
        if (!rowEmpty)
        {
            rows.Add(row);
            lines?.Add(rowLine);
        }
        return rows;
    }

    private static int CountColumns(string text)
    {
        var first = text.AsSpan();
        var end = first.IndexOfAny('\r', '\n');
        return (end < 0 ? first : first[..end]).Count(',') + 1;
    }
}
