/*
 * Searches the source text and the templates with regular expressions and compares names used in
 * one place with names declared in another. Read loads the files, Named gathers the declared
 * names, and Find reports each use that has no counterpart. As text is compared, not types, a new
 * way of writing a call or a listener needs its pattern changed here.
 */
using System.Text.RegularExpressions;
using Zorth.Engine;

namespace Zorth.Client.Tests;

/// <summary>A message that nobody hears is lost without a word, and so is one whose controller no template makes. A button to a door that isn't there hides.</summary>
public sealed class HearingTests
{
    /// <summary>
    /// The sources are read from the folder above the content, so the test needs the whole source
    /// tree.
    /// </summary>
    private static readonly string s_root = Path.GetFullPath(Path.Combine(Content.Root, ".."));

    private static List<(string Path, string Text)> Read(string folder, string kind) =>
        [.. Directory.EnumerateFiles(Path.Combine(s_root, folder), kind, SearchOption.AllDirectories).Where(path => !path.Contains("/obj/")).Select(path => (path, File.ReadAllText(path)))];

    /// <summary>
    /// Takes group 1 of each match, so every pattern has to put the name into its first group.
    /// </summary>
    private static HashSet<string> Named(List<(string Path, string Text)> files, string pattern) =>
        [.. files.SelectMany(file => Regex.Matches(file.Text, pattern)).Select(match => match.Groups[1].Value)];

    [Fact]
    public void WhoeverIsCalledIsThere()
    {
        var (client, server, problems) = (Read("src/client", "*.cs"), Read("src/practice/features", "*.cs"), new List<string>());
        void Find(List<(string Path, string Text)> files, string pattern, HashSet<string> known, string fault)
        {
            foreach (var (path, text) in files)
            {
                foreach (var match in Regex.Matches(text, pattern).Where(match => !known.Contains(match.Groups[1].Value)))
                    problems.Add($"{Path.GetRelativePath(s_root, path)}:{text.AsSpan(0, match.Index).Count('\n') + 1}: {match.Groups[1].Value} {fault}");
            }
        }

        // The optional "Proto." stays outside the group, so a message matches whether it is
        // written with the prefix or without.
        Find(client, @"RealtimeConnection\.Send\(new (?:Proto\.)?(\w+)", Named(server, @"\bOn\w*<(?:Proto\.)?(\w+)>"), "is heard by no feature of src/practice: On<…> is missing");
        Find(server, @"\bSend\(new (?:Proto\.)?(\w+)", Named(client, @"\b(?:Add)?Listen(?:er)?<(?:Proto\.)?(\w+)>"), "is heard by nobody in src/client: Listen<…> is missing");
        var templates = Read("content/templates", "*.xml");
        Find(client, @"sealed class (\w+) : SingletonBehaviour<", Named(templates, @"<(\w+)"), "stands in no template, so it never lives");
        Find(client, @"\bDoors\.\w+\(""([^""]+)""", [.. Doors.Names], "is no [Door]");
        // A target with a "$" in it doesn't match the pattern and so isn't looked up.
        Find(templates, @"<Door To=""([^""$]+)""", [.. Doors.Names], "is no [Door]");
        // Faults are gathered first, so that one run lists them all.
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }
}
