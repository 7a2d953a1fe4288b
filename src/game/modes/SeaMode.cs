using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Shows ten ships at sea, without a game or a server.</summary>
internal static class SeaMode
{
    public static int Run(Options options)
    {
        Preferences.Open(UserFolder.Path);
        using var window = new MainWindow(options);
        Show(window, options.Seconds);
        return 0;
    }

    /// <summary>Shows the ships until the program has run for so many seconds or the window is closed.</summary>
    public static void Show(MainWindow window, float? seconds)
    {
        SeaShow.Create();
        window.Run(() => true, seconds);
    }
}
