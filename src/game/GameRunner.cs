using System.Runtime.InteropServices;
using Zorth.Client.DevTools;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Net;

namespace Zorth.Game;

/// <summary>Starts the game and runs it to its end: what all modes share that play it.</summary>
internal sealed class GameRunner
{
    private readonly Options m_options;
    private readonly bool m_isSecond;
    private readonly Task<PracticeServer>? m_server;

    /// <summary>Begins with what takes as long as opening the window and needs none, so this comes first.</summary>
    /// <param name="isSecond">Another game runs already.</param>
    /// <param name="accountFile">Another captain than the player's own.</param>
    public GameRunner(Options options, bool isSecond, string? accountFile = null)
    {
        (m_options, m_isSecond) = (options, isSecond);
        LaunchURL.URL = options.Link;
        if (options.Environment == null)
            m_server = Task.Run(() => Game.MakeServer(options.Network, options.Battle, options.Developer, accountFile));
        Scenes.ReadAhead("Splashes");
    }

    /// <summary>Makes the game, once there is a window; null if its settings can't be read, which the terminal then says.</summary>
    public Game? Start()
    {
        try
        {
            var own = m_server?.GetAwaiter().GetResult();
            var there = m_options.Environment == null ? null : ServerSettings.Load(m_options.Environment);
            var fate = own?.Account.LoadResult ?? (Enum.TryParse<AccountLoadResult>(there?.AccountFate, out var told) ? told : AccountLoadResult.Whole);
            var notices = m_options.PlaysByItself ? [] : Notices.Find(fate, m_isSecond && own != null, there?.AccountFolder);
            var game = new Game(own, m_options.Environment, m_options.Developer, notices);
            if (m_options.Developer)
                DebugFeatures.Open();
            return game;
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            return null;
        }
    }

    /// <summary>Runs the game until the step, which comes before each frame, says no or the player leaves; then ends it and saves the settings.</summary>
    public void Run(Game game, MainWindow window, Func<bool> step)
    {
        using var sounds = m_options.Listen is { } folder ? new SoundAlbum(folder) : null;
        // A system that shuts down doesn't close the window first.
        using var shutdown = PosixSignalRegistration.Create(PosixSignal.SIGTERM, _ => Preferences.Save());
        using (game)
        {
            window.Run(step, m_options.Seconds);
            GameLoop.Quit();
            GameLoop.Step(0);
            Preferences.Save();
        }
    }
}
