using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Plays by itself from the splash through a battle and back, with a picture of each place; fails if it doesn't get there.</summary>
internal static class RoadMode
{
    public static int Run(Options options, string folder, bool isSecond)
    {
        Preferences.Open(UserFolder.Path);
        var runner = new GameRunner(options, isSecond);
        using var window = new MainWindow(options);
        return runner.Start() is { } game ? Travel(runner, game, window, folder) : 2;
    }

    /// <summary>Plays a game that has been started and takes the pictures. Returns the program's exit code.</summary>
    public static int Travel(GameRunner runner, Game game, MainWindow window, string folder)
    {
        var road = new Road(window.MakePictureSaver(folder));
        runner.Run(game, window, () =>
        {
            DemoPlayer.EnsureExists();
            road.Step();
            return !road.HasArrived;
        });
        if (road.HasArrived)
            return 0;
        Console.Error.WriteLine("The road ended on the way.");
        return 1;
    }
}
