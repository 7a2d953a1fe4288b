/*
 * Works on a copy of the account in a scratch folder, because the tour raises the captain's level
 * and money and adds items, and calls Tour.Step in every frame until the walk has ended.
 */
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Opens every screen that the harbour leads to, with a copy of the player's captain; fails if one is broken.</summary>
internal static class TourMode
{
    public static int Run(Options options, string folder, bool isSecond)
    {
        // Declared first so that it is disposed of last: the account copy must outlive the tour
        // and the window.
        using var scratch = new Scratch();
        var copy = Path.Combine(scratch.Folder, "practice.json");
        if (File.Exists(Game.AccountFile))
            File.Copy(Game.AccountFile, copy);
        Preferences.Open(null);
        var runner = new GameRunner(options, isSecond, copy);
        using var window = new MainWindow(options);
        if (runner.Start() is not { } game)
            return 2;
        using var tour = new Tour(game.Server!, window.MakePictureSaver(folder));
        runner.Run(game, window, () =>
        {
            tour.Step();
            return !tour.HasEnded;
        });
        foreach (var fault in tour.Faults)
            Console.Error.WriteLine("A door is broken: " + fault);
        if (!tour.HasEnded)
            Console.Error.WriteLine("The tour ended on the way.");
        // Faults come first: one fault gives 3 even if the tour was also cut short, and 1 means
        // cut short without any.
        return tour.Faults.Count > 0 ? 3 : tour.HasEnded ? 0 : 1;
    }
}
