using System.Diagnostics;
using System.Text.RegularExpressions;
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>How long the game takes from its start to a map that can be played: from an empty folder, then as a captain who comes back. Needs a screen, if only a virtual one.</summary>
internal static partial class StartReport
{
    private const int Starts = 5, Seconds = 14;

    [GeneratedRegex(@"(\S+) took (\S+) s and can be played (\S+) s")]
    private static partial Regex Playable { get; }

    /// <param name="program">As ./play leaves it: src/game/bin/play/gullwake.dll.</param>
    public static void Run(string program)
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-start").FullName;
        var log = Path.Combine(folder, "gullwake.log");
        for (var i = 0; i < Starts; i++)
        {
#pragma warning disable RS0030 // It starts the game itself, with no word from outside.
            using var game = Process.Start(new ProcessStartInfo("dotnet", [program, "--seconds", $"{Seconds}"]) { Environment = { [UserFolder.Variable] = folder } })!;
#pragma warning restore RS0030
            // It ends by itself: a first battle that is left twice isn't asked for again.
            game.WaitForExit();
            using var text = new StreamReader(log);
            var found = Playable.Match(text.ReadToEnd());
            Console.WriteLine(found.Success
                ? $"{(i == 0 ? "first start" : "later start"),-12} {found.Groups[3]} s to {found.Groups[1]}, of which its loading took {found.Groups[2]} s"
                : $"It wasn't there after {Seconds} s.");
            File.Delete(log);
        }
        Directory.Delete(folder, true);
    }
}
