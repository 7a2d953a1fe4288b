using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Shows the sea, then plays a battle by itself, as a newcomer: the player's own captain and settings stay as they are.</summary>
internal static class DemoMode
{
    public static int Run(Options options, bool isSecond)
    {
        using var scratch = new Scratch();
        Preferences.Open(scratch.Folder);
        var runner = new GameRunner(options, isSecond);
        using var window = new MainWindow(options);
        SeaMode.Show(window, options.Seconds / 8);
        if (GameLoop.QuitAsked)
            return 0;
        if (runner.Start() is not { } game)
            return 2;
        if (options.Road is { } folder)
            return RoadMode.Travel(runner, game, window, folder);
        runner.Run(game, window, () =>
        {
            DemoPlayer.EnsureExists();
            return true;
        });
        return 0;
    }
}
