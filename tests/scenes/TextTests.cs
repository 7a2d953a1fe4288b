/*
 * Checks the built-in text table in two ways: the ids that templates name must stand in its first
 * column, and its texts must not use words for touching a screen.
 */
using System.Text.RegularExpressions;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>What templates call by an id is written, in every language.</summary>
public sealed partial class TextTests
{
    /// <summary>
    /// Takes OK from id="OK" or TextID="OK". A value that is empty or has a $ in it doesn't match
    /// and so isn't checked.
    /// </summary>
    [GeneratedRegex("""\b(?:id|TextID)="([^"$]+)""" + "\"")]
    private static partial Regex Ids();

    [Fact]
    public void Every_text_of_a_template_exists()
    {
        var texts = new HashSet<string?>(CSV.Parse(System.Text.Encoding.UTF8.GetString(Assets.ReadBuiltIn("localization")!)).Select(row => row[0]));
        var problems = new List<string>();
        foreach (var path in Templates.AllPaths())
        {
            var lines = File.ReadAllLines(Templates.FileOf(path)!);
            for (var i = 0; i < lines.Length; i++)
            {
                foreach (Match match in Ids().Matches(lines[i]))
                {
                    if (!texts.Contains(match.Groups[1].Value))
                        problems.Add($"content/templates/{path}.xml:{i + 1}: there is no text \"{match.Groups[1].Value}\"");
                }
            }
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }

    /// <summary>
    /// The word boundaries let "tape" pass while "Tap" is found.
    /// </summary>
    [GeneratedRegex(@"\b(?:tap|taps|tapping|swipe|tippe|tippen|wische)\b", RegexOptions.IgnoreCase)]
    private static partial Regex WordsOfPhones();

    /// <summary>Players have a mouse and keys.</summary>
    [Fact]
    public void No_text_speaks_of_fingers_on_a_screen()
    {
        var table = System.Text.Encoding.UTF8.GetString(Assets.ReadBuiltIn("localization")!);
        // The first cell is the id and is left out of the search; a failure lists the ids of the
        // offending rows.
        Assert.Empty(CSV.Parse(table).Where(row => row.Skip(1).Any(text => WordsOfPhones().IsMatch(text ?? ""))).Select(row => row[0]));
    }
}
