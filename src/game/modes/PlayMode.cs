using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Lets the player play, with their own captain and settings.</summary>
internal static class PlayMode
{
    public static int Run(Options options, bool isSecond)
    {
        Preferences.Open(UserFolder.Path);
        var runner = new GameRunner(options, isSecond);
        using var window = new MainWindow(options);
        if (runner.Start() is not { } game)
            return 2;
        runner.Run(game, window, () => true);
        return 0;
    }
}
