/*
 * Searches templates and source code for names of sounds and fails for those that the sound book
 * can't resolve. Each file is paired with the pattern for its kind, and both patterns leave the
 * names in capture groups, so that one query can treat them alike.
 */
using System.Text.RegularExpressions;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Whatever code and templates post has something to be heard.</summary>
public sealed partial class SoundTests
{
    /// <summary>Steer the music or stop sounds; they have no sound of their own.</summary>
    private static readonly string[] s_signals =
    [
        "music/mapselected", "music/matchmaking", "music/idle", "music/battle_small_damage", "music/battle_big_damage", "music/battle_death",
        "music/result_victory", "music/result_no_victory", "music/sets", "stopSFX",
    ];

    /// <summary>
    /// The first group may hold a list, as in clickSound="ui/a;ui/b"; the second takes $sound:ui/a.
    /// The lookahead passes over attributes that are merely switched on with "true".
    /// </summary>
    [GeneratedRegex("""(?:\b\w*(?:Event|Sound|Audio|AudioLogo|Clip)|\bsound)="(?!true")([\w/;,]+)["]|\$sound:([\w/]+)""")]
    private static partial Regex InTemplates();

    /// <summary>
    /// Sees a name only where it is written as a literal first argument.
    /// </summary>
    [GeneratedRegex("""(?:PostEvent|SoundEvents\.\w+)\("([\w/]+)["]""")]
    private static partial Regex InCode();

    [Fact]
    public void EveryPostedEventIsHeard()
    {
        var book = SoundBook.Read(Path.Combine(Content.Root, "sounds"));
        var source = Path.Combine(Content.Root, "..", "src");
        var files = Templates.AllPaths().Select(path => (f: Templates.FileOf(path)!, InTemplates()))
            .Concat(Directory.EnumerateFiles(source, "*.cs", SearchOption.AllDirectories).Select(f => (f, InCode())));
        // Group 0 is the whole match and is skipped. In templates one of the two groups stays
        // empty for a match, hence the check of Success.
        var problems = from entry in files
                       let text = File.ReadAllText(entry.f)
                       from match in entry.Item2.Matches(text)
                       from name in match.Groups.Values.Skip(1).Where(g => g.Success).SelectMany(g => g.Value.Split(';', ','))
                       where name.Length > 0 && !s_signals.Contains(name) && book.Resolve(name) == null
                       select $"{Path.GetFileName(entry.f)}: nothing is heard of \"{name}\"";
        Assert.True(!problems.Any(), string.Join('\n', problems.Distinct()));
    }
}
