using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;

namespace Zorth.Practice;

/// <summary>
/// Reads all intact values of a damaged JSON file. It relies on how the file was written: one value a line, indented by two spaces a level. Where
/// a bracket is damaged, the indentation tells which values belong together; a damaged indentation is guessed from the lines around it. If the
/// first line of an object or list is damaged, the values in it are still read.
/// </summary>
internal static partial class JsonSalvage
{
    private const int Indentation = 2;

    private static readonly JsonDocumentOptions s_documentOptions = new() { AllowDuplicateProperties = false };

    /// <summary>A line without its indentation, and its depth in levels.</summary>
    private readonly record struct Line(int Depth, string Text)
    {
        public bool IsEnd => Text[0] is '}' or ']';
    }

    /// <summary>All classes that may be a part of an account, by their present and former names.</summary>
    private static readonly Lazy<Dictionary<string, Type>> s_parts = new(() => typeof(JsonSalvage).Assembly.GetTypes()
        .Where(type => type is { IsClass: true, IsAbstract: false, IsNested: false, IsGenericType: false } && type.GetConstructor(Type.EmptyTypes) != null)
        .SelectMany(type => (type.GetCustomAttribute<FormerlyAttribute>()?.Names ?? []).Prepend(type.Name).Select(name => (Name: name, Type: type)))
        .DistinctBy(part => part.Name).ToDictionary(part => part.Name, part => part.Type));

    /// <summary>Reads all intact values of a stored account, by the names of its parts.</summary>
    public static JsonObject Read(string text)
    {
        var account = Parse(text) as JsonObject ?? ReadMembers([.. ReadLines(text)], 1) as JsonObject ?? [];
        RepairNames(account, s_parts.Value);
        return account;
    }

    private static JsonNode? Parse(string text)
    {
        try
        {
            return JsonNode.Parse(text, null, s_documentOptions);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Matches an undamaged line: a closing bracket, or a value that may have a name and may open an object or a list.</summary>
    [GeneratedRegex("""^(?:[}\]]|(?:"(?:[^"\\]|\\.)*": )?(?:"(?:[^"\\]|\\.)*"|[-+.\w]+|\{}|\[]|[{[])),?$""")]
    private static partial Regex WholeLine();

    private static IEnumerable<Line> ReadLines(string text)
    {
        var depth = 0;
        foreach (var line in text.Split('\n'))
        {
            var start = line.AsSpan().IndexOfAnyExcept(' ');
            if (start < 0)
                continue;
            // Where a line break is damaged, two lines are joined, with the second one's indentation between them.
            var next = line.IndexOf("  ", start, StringComparison.Ordinal);
            var nextStart = next < 0 ? -1 : next + line.AsSpan(next).IndexOfAnyExcept(' ');
            if (next > start + 1 && nextStart > next && WholeLine().IsMatch(line[start..(next - 1)]) && WholeLine().IsMatch(line[nextStart..]))
            {
                yield return new Line(start / Indentation, line[start..(next - 1)]);
                yield return new Line(depth = (nextStart - next) / Indentation, line[nextStart..]);
                continue;
            }
            var read = ReadLine(line, start);
            // A damaged line may look less indented than it was, which would end the object that it is in.
            if (read.Depth < depth && !WholeLine().IsMatch(read.Text))
                read = read with { Depth = depth };
            depth = read.Depth;
            yield return read;
        }
    }

    private static Line ReadLine(string line, int start)
    {
        var depth = start / Indentation;
        var text = line[(depth * Indentation)..];
        if (!WholeLine().IsMatch(text))
        {
            // A damaged character within the indentation looks like the start of the line.
            var contentStart = start + 1 + line.AsSpan(start + 1).IndexOfAnyExcept(' ');
            if (contentStart > start && contentStart % Indentation == 0 && WholeLine().IsMatch(line[contentStart..]))
                return new Line(contentStart / Indentation, line[contentStart..]);
        }
        return new Line(depth, text);
    }

    [GeneratedRegex("""^"([^"\\]+)": ?""")]
    private static partial Regex Name();

    /// <summary>Reads an object or list from the lines of its members; null if none can be read.</summary>
    /// <param name="depth">The depth of the members, in levels.</param>
    private static JsonNode? ReadMembers(ReadOnlySpan<Line> lines, int depth)
    {
        var (members, elements) = (new JsonObject(), new JsonArray());
        for (var i = 0; i < lines.Length;)
        {
            var first = i++;
            if (lines[first].Depth < depth || lines[first].IsEnd)
                continue;
            while (i < lines.Length && lines[i].Depth > depth)
                i++;
            var within = lines[(first + 1)..i];
            if (i < lines.Length && lines[i].IsEnd && lines[i].Depth == depth)
                i++;
            var (text, name) = (lines[first].Text, "");
            if (Name().Match(text) is { Success: true } match)
                (text, name) = (text[match.Length..], match.Groups[1].Value);
            // The first line of an object or list ends with four characters after the name, as in "name": {, of which one may be damaged.
            else if (within.Length > 0 && text.Length > 5)
                (text, name) = (text[^1..], text[1..^4]);
            var value = Parse(string.Join('\n', [text, .. lines[(first + 1)..i].ToArray().Select(line => line.Text)]).TrimEnd(',')) ?? ReadMembers(within, depth + 1);
            if (value == null)
                continue;
            if (name == "")
                elements.Add(value);
            else
                members.TryAdd(name, value);
        }
        return members.Count + elements.Count == 0 ? null : members.Count >= elements.Count ? members : elements;
    }

    /// <summary>Repairs member names of which one letter is damaged, since their values would be lost otherwise.</summary>
    /// <param name="known">The names that this object's members may have, each with the type of its value.</param>
    private static void RepairNames(JsonObject owner, Dictionary<string, Type> known)
    {
        foreach (var (damaged, value) in owner.ToArray())
        {
            var name = damaged;
            if (!known.ContainsKey(name) && known.Keys.Where(other => !owner.ContainsKey(other) && DiffersByOneLetter(other, damaged)).Take(2).ToArray() is [var only])
            {
                name = only;
                owner.Remove(damaged);
                owner[name] = value;
            }
            if (known.TryGetValue(name, out var type))
                RepairNamesWithin(value, AccountPartReader.JsonOptions.GetTypeInfo(type));
        }
    }

    private static void RepairNamesWithin(JsonNode? node, JsonTypeInfo info)
    {
        if (node is JsonObject owner && info.Kind == JsonTypeInfoKind.Object)
        {
            RepairNames(owner, info.Properties.Where(member => !member.IsExtensionData).ToDictionary(member => member.Name, member => member.PropertyType));
        }
        else if (info.ElementType is { } type)
        {
            foreach (var element in node is JsonObject entries ? entries.Select(entry => entry.Value) : node as JsonArray ?? [])
                RepairNamesWithin(element, AccountPartReader.JsonOptions.GetTypeInfo(type));
        }
    }

    /// <summary>Whether exactly one letter of the names differs.</summary>
    private static bool DiffersByOneLetter(string name, string damaged) => name.Length == damaged.Length && name.Zip(damaged).Count(letters => letters.First != letters.Second) == 1;
}
