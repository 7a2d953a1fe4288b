using Zorth.Client.DevTools;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Net;

namespace Zorth.Game;

/// <summary>Starts the game and runs it to its end, for all modes of the program that play it.</summary>
internal sealed class GameRunner
{
    private readonly Options m_options;
    private readonly bool m_isSecond;
    private readonly Task<PracticeServer>? m_server;

    /// <summary>Starts the practice server and reads the first scene on other threads. Both take as long as opening the window, so construct this before the window.</summary>
    /// <param name="isSecond">Another game runs already.</param>
    /// <param name="accountFile">The file of another captain than the player's own.</param>
    public GameRunner(Options options, bool isSecond, string? accountFile = null)
    {
        (m_options, m_isSecond) = (options, isSecond);
        LaunchURL.URL = options.Link;
        if (options.Environment == null)
            m_server = Task.Run(() => Game.MakeServer(options.Network, options.Battle, options.Developer, accountFile));
        Scenes.ReadAhead("Splashes");
    }

    /// <summary>Makes the game; call it when there is a window. If the settings of its server can't be read, it writes the reason to the terminal and returns null.</summary>
    public Game? Start()
    {
        try
        {
            var server = m_server?.GetAwaiter().GetResult();
            var settings = m_options.Environment == null ? null : ServerSettings.Load(m_options.Environment);
            var notices = m_options.PlaysByItself ? [] : Notices.Find(server?.Account.LoadResult, settings, m_isSecond);
            var game = new Game(server, m_options.Environment, m_options.Developer, notices);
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

    /// <summary>
    /// Runs the game until the player leaves or <paramref name="step"/>, which is called before each frame, returns false; then saves the settings, closes the window
    /// and ends the game. In this order, since the game's own server may take seconds to end, and the window would stand there frozen.
    /// </summary>
    public void Run(Game game, MainWindow window, Func<bool> step)
    {
        using (game)
        {
            GameWindow.ScreenLost = () =>
            {
                GameLoop.Quit();
                Preferences.Save();
                game.Dispose();
            };
            try
            {
                using (m_options.Listen is { } folder ? new SoundAlbum(folder) : null)
                {
                    window.Run(step, m_options.Seconds);
                    GameLoop.Quit();
                    GameLoop.Step(0);
                }
                Preferences.Save();
                window.Close();
            }
            finally { GameWindow.ScreenLost = null; }
        }
    }
}
