using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Zorth.Practice;

/// <summary>
/// Reads what is whole in damaged JSON. It was written with a line for each value and two spaces for each level, so a broken line costs
/// itself, and at most what lies in it.
/// </summary>
internal static partial class Pieces
{
    private const int Step = 2;

    private static readonly JsonDocumentOptions s_strict = new() { AllowDuplicateProperties = false };

    public static JsonObject Read(string text) => Parse(text) as JsonObject ?? ReadMembers(text.Split('\n', StringSplitOptions.RemoveEmptyEntries), Step) as JsonObject ?? [];

    private static JsonNode? Parse(string text)
    {
        try
        {
            return JsonNode.Parse(text, null, s_strict);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    [GeneratedRegex("""^\s*"([^"\\]+)": ?""")]
    private static partial Regex Name();

    /// <summary>What lies within an object or a list whose values begin at this column; null if nothing is left.</summary>
    private static JsonNode? ReadMembers(ReadOnlySpan<string> lines, int column)
    {
        JsonObject? members = null;
        JsonArray? elements = null;
        for (var i = 0; i < lines.Length;)
        {
            var first = i++;
            if (!BeginsAt(lines[first], column))
                continue;
            while (i < lines.Length && !BeginsAt(lines[i], column))
                i++;
            var name = Name().Match(lines[first]);
            var text = string.Join('\n', lines[first..i]!)[name.Length..].TrimEnd().TrimEnd(',');
            var value = Parse(text) ?? ReadMembers(lines[(first + 1)..i], column + Step);
            if (value == null)
                continue;
            if (name.Success)
                (members ??= [])[name.Groups[1].Value] = value;
            else
                (elements ??= []).Add(value);
        }
        return (JsonNode?)members ?? elements;
    }

    private static bool BeginsAt(string line, int column) =>
        line.Length > column && line[column] is not (' ' or '}' or ']') && line.AsSpan(0, column).IndexOfAnyExcept(' ') < 0;
}
