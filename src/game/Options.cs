/*
 * Turns the command line into one immutable record that the rest of the program reads. Parse
 * starts from the defaults and replaces the record with a changed copy for each argument, so a
 * repeated option takes its last value. Options that need a value fetch it through the local
 * function Next, which also moves the loop past it. Bad input ends in a FormatException, whose
 * message Program prints before it exits with code 2.
 */
using System.Globalization;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>The options of the command line, named and explained as in <see cref="Help"/>.</summary>
public sealed record Options
{
    /// <summary>
    /// This also follows the message about an unknown option or a missing value, so an option added
    /// to Parse needs its line here.
    /// </summary>
    public const string Help = """
        gullwake                        plays on a server of its own
        gullwake --environment FILE     plays on the server that the file describes
        gullwake --serve FILE           runs the practice server alone and writes its settings to FILE
        gullwake --network CONDITIONS   makes the practice server's network bad: loss=0.2,delay=0.1,reordering=0.04,doubling=0.04,seed=7
        gullwake --sea                  shows ten ships at sea, without any rules
        gullwake --demo                 shows the sea, then plays a battle by itself, all in some 80 seconds
        gullwake --road FOLDER          goes by itself from the splash through a battle and back, with a picture of each place; fails if it doesn't get there
        gullwake --tour FOLDER          opens every screen that the harbour leads to, as a captain who has played for long, with a picture of each; fails if one
                                        doesn't open, logs an error or can't be left. Your own captain stays as they are
        gullwake --battle N             ends the practice server's battles after N seconds
        gullwake --pictures FOLDER      leaves a picture every few seconds
        gullwake --listen FOLDER        keeps what is heard as sound.wav, with a list of what was posted when
        gullwake --seconds N            ends after N seconds
        gullwake --size WxH             opens the window in just this size; without this, it suits the screen
        gullwake --developer            has a console with switches for developers, behind the key left of the 1
        gullwake --help                 prints this
        """;

    /// <summary>
    /// If this is null, GameRunner starts a practice server in this process; otherwise it loads the
    /// settings of a server from this file.
    /// </summary>
    public string? Environment { get; private init; }
    public string? Serve { get; private init; }
    public NetworkConditions Network { get; private init; } = new();
    /// <summary>
    /// The demo sets this too, so it takes both Sea and Demo to tell whether only the sea is shown.
    /// </summary>
    public bool Sea { get; private init; }
    public bool Demo { get; private init; }
    public string? Road { get; private init; }
    public string? Tour { get; private init; }
    public float? Battle { get; private init; }
    public string? Pictures { get; private init; }
    public string? Listen { get; private init; }
    /// <summary>
    /// A time limit alone makes PlaysByItself true, so a run with one shows neither the notices at
    /// the start nor the window after a crash.
    /// </summary>
    public float? Seconds { get; private init; }
    public string? Link { get; private init; }
    public bool Developer { get; private init; }
    public bool AsksForHelp { get; private init; }
    public (int Width, int Height)? Size { get; private init; }

    /// <summary>Whether the game runs without a player who could answer questions.</summary>
    public bool PlaysByItself => Demo || Road != null || Tour != null || Pictures != null || Seconds != null;

    /// <summary>Reads the command line. A <see cref="FormatException"/> says in its message what is wrong, for the player to read.</summary>
    public static Options Parse(string[] arguments)
    {
        var options = new Options();
        for (var i = 0; i < arguments.Length; i++)
        {
            // The index moves only if a value is there, so the message for a missing one still
            // names the option itself.
            string Next() => i + 1 < arguments.Length ? arguments[++i] : throw new FormatException($"{arguments[i]} needs a value\n\n{Help}");
            // Next has already moved the index to the value, so the option's name for the message
            // is one place back. The invariant culture reads 2.5 alike in every language of the
            // system. Zero, negative numbers and NaN fail the comparison and are refused.
            float ParseSeconds() =>
                float.TryParse(Next(), CultureInfo.InvariantCulture, out var seconds) && seconds > 0 ? seconds : throw new FormatException($"{arguments[i - 1]} needs a number of seconds");
            // The argument is read once, before an arm calls Next, so moving the index doesn't
            // disturb the match. Demo, road and tour set a time limit only where none is set yet:
            // 20 seconds win over the demo's 80 whether they are given before or after it. Links
            // and unknown arguments come last, since their patterns would also catch what the arms
            // above name.
            options = arguments[i] switch
            {
                "--environment" => options with { Environment = Next() },
                "--serve" => options with { Serve = Next() },
                "--network" => options with { Network = NetworkConditions.Parse(Next()) },
                "--sea" => options with { Sea = true },
                "--demo" => options with { Sea = true, Demo = true, Seconds = options.Seconds ?? 80 },
                "--road" => options with { Road = Next(), Seconds = options.Seconds ?? 480 },
                "--tour" => options with { Tour = Next(), Seconds = options.Seconds ?? 480 },
                "--battle" => options with { Battle = ParseSeconds() },
                "--pictures" => options with { Pictures = Next() },
                "--listen" => options with { Listen = Next() },
                "--seconds" => options with { Seconds = ParseSeconds() },
                "--size" => options with { Size = ParseSize(Next()) },
                "--developer" => options with { Developer = true },
                "--help" or "-h" or "-?" or "/?" => options with { AsksForHelp = true },
                var link when link.Contains("://") => options with { Link = link },
                var other => throw new FormatException($"{other} is not known\n\n{Help}"),
            };
        }
        return options;
    }

    /// <summary>
    /// Takes exactly two whole numbers around a small x, at least 320 by 240: 320x240 passes, while
    /// 319x240 and 1600x900x2 are refused.
    /// </summary>
    private static (int, int) ParseSize(string text) =>
        text.Split('x') is [var w, var h] && int.TryParse(w, out var width) && int.TryParse(h, out var height) && width >= 320 && height >= 240
            ? (width, height)
            : throw new FormatException("--size looks like 1600x900");
}
