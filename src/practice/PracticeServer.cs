using System.Security.Cryptography;
using Zorth.Engine;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs the login service, the data files and the realtime server for one player on this machine.</summary>
public sealed class PracticeServer : IDisposable
{
    private const double SecondsBetweenSaves = 2;

    private readonly Lock m_lock = new();
    private readonly MemoryNetwork? m_memoryNetwork;
    private readonly LoginHttpServer? m_httpServer;
    private readonly Thread? m_thread;
    private readonly HashSet<MapInstance> m_maps = [];
    private long m_savedAt;
    private World? m_world;
    private int m_sessionCount;
    private bool m_isSaveDue, m_hadLogin;
    private volatile bool m_isClosing;

    public PracticeServer(PracticeOptions options)
    {
        Options = options;
        Clock = options.Clock;
        m_savedAt = Clock.GetTimestamp();
        Account = new Account(options.AccountFile);
        Files = new DataFiles(options.ContentFolder);
        // The tables are shared within the process: a client that runs in it may have loaded them already.
        if (StaticData.Maps.Count == 0)
            StaticData.Load(Files.GetText);
        IServerPort port = options.InMemory ? m_memoryNetwork = new MemoryNetwork() : new UdpServerPort(options.Port);
        Realtime = new RealtimeServer(this, options.Network.IsPerfect ? port : new UnreliablePort(port, options.Network, Clock));
        var clientKey = RandomNumberGenerator.GetBytes(LoginCipher.KeyBytes);
        var serverKey = RandomNumberGenerator.GetBytes(LoginCipher.KeyBytes);
        Login = new LoginService(this, clientKey, serverKey);
        if (options is { InMemory: false, AcceptsOtherProcesses: true })
            m_httpServer = new LoginHttpServer(this, options.Port);
        Address = m_httpServer?.Address ?? "http://localhost";
        Settings = new ServerSettings
        {
            Name = "practice",
            Address = Address,
            LoginClientKey = Convert.ToHexStringLower(clientKey),
            LoginServerKey = Convert.ToHexStringLower(serverKey),
        };
        if (options.InMemory)
            return;
        Trace.Listener = new Trace.Silence();
        m_thread = new Thread(Run) { Name = "Practice server", IsBackground = true };
        m_thread.Start();
    }

    public PracticeOptions Options { get; }

    public TimeProvider Clock { get; }

    public Account Account { get; }

    /// <summary>The simulated captains, guilds and events around the player; replaced when a new game begins.</summary>
    public World World => m_world != null && m_world.Seed == Account.Get<WorldState>().Seed ? m_world : m_world = new World(Account, Options.Seed, Clock, Files.GetText);

    public DataFiles Files { get; }

    public LoginService Login { get; }

    public RealtimeServer Realtime { get; }

    /// <summary>Battles that continue although the player has left them.</summary>
    internal List<BattleMap> UnwatchedBattles { get; } = [];

    /// <summary>The tag of the replay whose link started the game; null if there was none, or the player has been shown it.</summary>
    public string? RequestedReplay { get; set; }

    /// <summary>Whether only the client in this process can log in, since there is no HTTP port.</summary>
    public bool IsLoginInProcess => m_httpServer == null;

    /// <summary>Base address of the login service.</summary>
    public string Address { get; }

    /// <summary>The address and keys that a client needs to connect.</summary>
    public ServerSettings Settings { get; }

    /// <summary>The network through which clients reach a server without sockets.</summary>
    public MemoryNetwork MemoryNetwork => m_memoryNetwork ?? throw new InvalidOperationException("This server listens on sockets");

    /// <summary>Raised at the first login, before anything is saved.</summary>
    public event Action? FirstLogin;

    /// <summary>Raised when the server has stopped.</summary>
    public event Action? Closed;

    /// <summary>Answers one HTTP request with status and body.</summary>
    public (int Status, byte[] Body) Answer(string method, string path, byte[] body)
    {
        lock (m_lock)
        {
            return method switch
            {
                "GET" when path.StartsWith(DataFiles.Folder, StringComparison.Ordinal) => Files.Answer(path),
                "POST" => Login.Answer(path, body),
                _ => (404, []),
            };
        }
    }

    /// <summary>Starts a new game with an empty account, and drops the old one's running battles.</summary>
    internal void StartNewGame()
    {
        UnwatchedBattles.ForEach(Remove);
        UnwatchedBattles.Clear();
        Account.StartNewGame();
    }

    /// <summary>Creates a session's random generator. Each session gets a seed of its own: with the same one, the first chest of every session would hold the same.</summary>
    internal Random CreateSessionRandom() => m_sessionCount++ is > 0 and var number ? SeededRandom.Create(Options.Seed, "session", number) : new Random(Options.Seed);

    /// <summary>Steps a map from now on, until it is removed.</summary>
    public void Add(MapInstance map) => m_maps.Add(map);

    /// <summary>Stops stepping a map.</summary>
    public void Remove(MapInstance map) => m_maps.Remove(map);

    /// <summary>Has the account saved in this step instead of within two seconds, so that a crash doesn't take back what the player was told.</summary>
    internal void SaveSoon() => m_isSaveDue = true;

    /// <summary>
    /// Starts saving the account and raises <see cref="FirstLogin"/>; does nothing at later logins. Before the first one no file is written, since a
    /// player who is told of a damaged one may want to rescue it.
    /// </summary>
    internal void HandleFirstLogin()
    {
        if (m_hadLogin)
            return;
        m_hadLogin = true;
        FirstLogin?.Invoke();
    }

    /// <summary>Handles messages, advances the maps and saves the account when that is due. A server with sockets calls it on its own thread.</summary>
    public void Step()
    {
        lock (m_lock)
        {
            Realtime.Step();
            foreach (var map in m_maps.ToArray())
                Session.RunSafely(map.GetType().Name, map.Step);
            if (!m_hadLogin || !m_isSaveDue && Clock.GetElapsedTime(m_savedAt).TotalSeconds < SecondsBetweenSaves)
                return;
            m_isSaveDue = false;
            m_savedAt = Clock.GetTimestamp();
            Account.AdjustToClock(Clock.GetUtcNow());
            Account.Save();
        }
    }

    /// <summary>Gets the text of a table or text file by its name without extension, or null if there is none.</summary>
    public string? GetTableText(string name) => Files.GetText(name);

    /// <summary>Runs an action while the server's thread waits, so that it can safely change the account and the world.</summary>
    public void RunLocked(Action action)
    {
        lock (m_lock)
            action();
    }

    private void Run()
    {
        while (!m_isClosing)
        {
            Session.RunSafely("step", Step);
            Realtime.Wait(5000);
        }
    }

    public void Dispose()
    {
        m_isClosing = true;
        var hasStopped = m_thread?.Join(Options.ClosePatience) ?? true;
        m_httpServer?.Dispose();
        if (hasStopped)
            SaveAndClose();
        else
            Log.Error("The practice server closes in the middle of a step that doesn't end");
        Closed?.Invoke();
    }

    private void SaveAndClose()
    {
        lock (m_lock)
        {
            Realtime.Dispose();
            // These battles can't go on: whoever is ahead now wins.
            foreach (var battle in UnwatchedBattles.ToArray())
                Session.RunSafely("last battles", battle.EndAndPay);
            if (m_hadLogin)
                Account.Save();
        }
    }
}
