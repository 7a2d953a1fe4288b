/*
 * Parses the built-in localization table and fails with the keys of those rows whose texts contain
 * a word for touching a screen.
 */
using System.Text.RegularExpressions;
using Zorth.Client.Platform;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Words that players would wonder at.</summary>
public sealed partial class TextTests
{
    /// <summary>
    /// The word boundaries let longer words such as "tape" pass.
    /// </summary>
    [GeneratedRegex(@"\b(?:tap|taps|tapping|swipe|tippe|tippen|wische)\b", RegexOptions.IgnoreCase)]
    private static partial Regex WordsOfPhones();

    /// <summary>Players have a mouse and keys.</summary>
    [Fact]
    public void NoTextSpeaksOfFingersOnAScreen()
    {
        var table = System.Text.Encoding.UTF8.GetString(Assets.ReadBuiltIn("localization")!);
        // The first column is the key: it isn't searched, but names the row in the failure.
        Assert.Empty(CSV.Parse(table).Where(row => row.Skip(1).Any(text => WordsOfPhones().IsMatch(text ?? ""))).Select(row => row[0]));
    }
}
