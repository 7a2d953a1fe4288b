/*
 * Parses indented text into a tree of lines and gives typed access to their values and options.
 * Read builds the whole tree; the Parse methods and Option then convert text on demand, reporting
 * failures with the file and number of the line. Each request for an option is remembered in
 * m_read, so CheckUnreadOptions must come after the code that interprets the line has asked for
 * everything it knows.
 */
using System.Globalization;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A line of a model or map file: its first word, the values after it, its options (name=value), and the indented lines below it.
/// Comments begin with "//".
/// </summary>
internal sealed class RecipeLine
{
    public required string File { get; init; }
    public required int Number { get; init; }
    public required string Word { get; init; }
    public required string[] Values { get; init; }
    public required Dictionary<string, string> Options { get; init; }
    public List<RecipeLine> Lines { get; } = [];

    /// <summary>
    /// The names asked for so far, whether or not the line has them. Use it under its own lock.
    /// </summary>
    private readonly HashSet<string> m_read = [];

    public static List<RecipeLine> Read(string file, string text)
    {
        var roots = new List<RecipeLine>();
        var above = new List<(int Depth, RecipeLine Line)>();
        var number = 0;
        foreach (var raw in text.Split('\n'))
        {
            number++;
            var remark = raw.IndexOf("//", StringComparison.Ordinal);
            var body = (remark < 0 ? raw : raw[..remark]).TrimEnd();
            // The depth is the number of leading blanks. It equals the length just when nothing is
            // left after removing the comment, so blank lines and pure comments are skipped
            // without affecting the nesting.
            var depth = body.Length - body.TrimStart().Length;
            if (depth == body.Length)
                continue;
            if (body.Contains('\t'))
                throw new RecipeException(file, number, "a tab; lines are set in with spaces");
            var words = body.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            var options = new Dictionary<string, string>();
            var values = new List<string>();
            foreach (var word in words.AsSpan(1))
            {
                // The first equals sign divides the word, so "a=b=c" is option "a" with the text
                // "b=c".
                var equals = word.IndexOf('=');
                if (equals < 0)
                    values.Add(word);
                else if (equals == 0 || equals == word.Length - 1)
                    throw new RecipeException(file, number, $"\"{word}\" is half an option");
                else if (!options.TryAdd(word[..equals], word[(equals + 1)..]))
                    throw new RecipeException(file, number, $"\"{word[..equals]}\" stands there twice");
            }
            var line = new RecipeLine { File = file, Number = number, Word = words[0], Values = [.. values], Options = options };
            // Drops lines that are set in as far or farther, so that the last one left is the
            // parent. With depths 0, 2, 4, 2 the fourth line removes the third and second and goes
            // below the first.
            while (above.Count > 0 && above[^1].Depth >= depth)
                above.RemoveAt(above.Count - 1);
            (above.Count > 0 ? above[^1].Line.Lines : roots).Add(line);
            above.Add((depth, line));
        }
        return roots;
    }

    public RecipeException MakeError(string problem) => new(File, Number, problem);

    /// <summary>
    /// Looks at the first character alone, to tell numbers from words. "-x" passes here and fails
    /// later in ParseNumber.
    /// </summary>
    public static bool IsNumber(string text) => text.Length > 0 && (char.IsDigit(text[0]) || text[0] is '-' or '.');

    /// <summary>
    /// Uses the invariant culture, so a point is the decimal sign on every system. Infinity and NaN
    /// are refused.
    /// </summary>
    public float ParseNumber(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number)
            ? number
            : throw MakeError($"\"{text}\" is no number");

    public float[] ParseNumbers(string text, int min = 1, int max = int.MaxValue)
    {
        var parts = text.Split(',');
        if (parts.Length < min || parts.Length > max)
            throw MakeError($"\"{text}\" has {parts.Length} numbers, not {(min == max ? $"{min}" : $"{min} to {max}")}");
        return Array.ConvertAll(parts, ParseNumber);
    }

    public Vector2 ParsePair(string text)
    {
        var n = ParseNumbers(text, 2, 2);
        return new(n[0], n[1]);
    }

    public Vector3 ParseTriple(string text)
    {
        var n = ParseNumbers(text, 3, 3);
        return new(n[0], n[1], n[2]);
    }

    /// <summary>The text of an option; null if it isn't given. Options that are never read are errors, see <see cref="CheckUnreadOptions"/>.</summary>
    public string? Option(string name)
    {
        // Several threads may read the same recipe.
        lock (m_read)
            m_read.Add(name);
        // The name was recorded even if the option is missing, which does no harm: the check goes
        // through the options that are present.
        return Options.GetValueOrDefault(name);
    }

    public float Option(string name, float otherwise) => Option(name) is { } text ? ParseNumber(text) : otherwise;

    public int IntOption(string name, int otherwise, int min = 0, int max = 1000)
    {
        // The default goes through the same test as a given number, so it must be whole and within
        // the limits too.
        var number = Option(name, otherwise);
        return number == MathF.Floor(number) && number >= min && number <= max ? (int)number : throw MakeError($"{name}={number} must be whole, {min} to {max}");
    }

    /// <summary>
    /// Covers the options of this line, not those of the lines below it.
    /// </summary>
    public void CheckUnreadOptions()
    {
        lock (m_read)
        {
            foreach (var name in Options.Keys)
            {
                if (!m_read.Contains(name))
                    throw MakeError($"\"{Word}\" knows no option \"{name}\"");
            }
        }
    }

    public void CheckNoLinesBelow()
    {
        // The error carries the number of the first line below, where the mistake stands, but
        // names this line's word.
        if (Lines.Count > 0)
            throw Lines[0].MakeError($"a line below \"{Word}\", which holds none");
    }
}
