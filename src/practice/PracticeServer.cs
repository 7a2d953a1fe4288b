using System.Security.Cryptography;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Login service, data files and realtime server for one player on this machine.</summary>
public sealed class PracticeServer : IDisposable
{
    private const double SecondsBetweenSaves = 2;

    private readonly Lock m_lock = new();
    private readonly MemoryNetwork? m_memory;
    private readonly LoginHost? m_host;
    private readonly Thread? m_thread;
    private readonly HashSet<MapInstance> m_maps = [];
    private long m_savedAt;
    private World? m_world;
    private int m_sessions;
    private bool m_isSaveDue, m_isPlayed;
    private volatile bool m_closing;

    public PracticeServer(PracticeOptions options)
    {
        Options = options;
        Clock = options.Clock;
        m_savedAt = Clock.GetTimestamp();
        Account = new Account(options.AccountFile);
        Files = new DataFiles(options.ContentFolder);
        // In the game's own process the client loads the same tables again.
        if (StaticData.Maps.Count == 0)
            StaticData.Load(Files.GetText);
        IServerPort port = options.InMemory ? m_memory = new MemoryNetwork() : new UdpServerPort(options.Port);
        Realtime = new RealtimeServer(this, options.Network.IsPerfect ? port : new UnreliablePort(port, options.Network, Clock));
        var clientKey = RandomNumberGenerator.GetBytes(LoginCipher.KeyBytes);
        var serverKey = RandomNumberGenerator.GetBytes(LoginCipher.KeyBytes);
        Login = new LoginService(this, clientKey, serverKey);
        if (options is { InMemory: false, ServesOthers: true })
            m_host = new LoginHost(this, options.Port);
        Address = m_host?.Address ?? "http://localhost";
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

    /// <summary>The other captains and all that follows from seed and time; another one when a new game begins.</summary>
    public World World => m_world != null && m_world.Seed == Account.Get<WorldState>().Seed ? m_world : m_world = new World(Account, Options.Seed, Clock, Files.GetText);

    public DataFiles Files { get; }

    public LoginService Login { get; }

    public RealtimeServer Realtime { get; }

    /// <summary>Battles that go on though the player has left them.</summary>
    internal List<BattleMap> Unwatched { get; } = [];

    /// <summary>The tag of a battle with whose link the game was started; until the player is shown it.</summary>
    public string? AskedReplay { get; set; }

    /// <summary>The login is answered within this process alone.</summary>
    public bool IsLoginWithin => m_host == null;

    /// <summary>Base address of the login service.</summary>
    public string Address { get; }

    /// <summary>What a client must know to play here.</summary>
    public ServerSettings Settings { get; }

    /// <summary>The way to a server that stays within the process.</summary>
    public MemoryNetwork Memory => m_memory ?? throw new InvalidOperationException("This server listens on sockets");

    /// <summary>The first player has come.</summary>
    public event Action? Begun;

    /// <summary>Nobody is served any more.</summary>
    public event Action? Closed;

    /// <summary>Answers one http request: status and body.</summary>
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

    /// <summary>Begins a new game, to which nothing of the old one comes any more.</summary>
    internal void StartAnew()
    {
        Unwatched.ForEach(Remove);
        Unwatched.Clear();
        Account.StartAnew();
    }

    /// <summary>Each visit has its own chance: else the same chest would always hold the same.</summary>
    internal Random NextDice() => m_sessions++ is > 0 and var before ? SeededRandom.Create(Options.Seed, "session", before) : new Random(Options.Seed);

    /// <summary>Runs a map for as long as anybody needs it.</summary>
    public void Add(MapInstance map) => m_maps.Add(map);

    public void Remove(MapInstance map) => m_maps.Remove(map);

    /// <summary>The player has been told of something won, bought or done: it is written in this very step, so that no sudden end takes it back.</summary>
    internal void SaveSoon() => m_isSaveDue = true;

    /// <summary>Somebody comes to play. Until then no file is touched: who hears first that theirs are damaged may want to look after them.</summary>
    internal void StartSaving()
    {
        if (m_isPlayed)
            return;
        m_isPlayed = true;
        Begun?.Invoke();
    }

    /// <summary>Does all that is due. A server with sockets does it by itself.</summary>
    public void Step()
    {
        lock (m_lock)
        {
            Realtime.Step();
            foreach (var map in m_maps.ToArray())
                Session.Guard(map.GetType().Name, map.Step);
            if (!m_isPlayed || !m_isSaveDue && Clock.GetElapsedTime(m_savedAt).TotalSeconds < SecondsBetweenSaves)
                return;
            m_isSaveDue = false;
            m_savedAt = Clock.GetTimestamp();
            Account.KeepTime(Clock.GetUtcNow());
            Account.Save();
        }
    }

    /// <summary>Does something to captains and world while the server waits.</summary>
    public void Do(Action action)
    {
        lock (m_lock)
            action();
    }

    private void Run()
    {
        while (!m_closing)
        {
            Session.Guard("step", Step);
            Realtime.Wait(5000);
        }
    }

    public void Dispose()
    {
        m_closing = true;
        m_thread?.Join();
        m_host?.Dispose();
        lock (m_lock)
        {
            Realtime.Dispose();
            // No time is left to fight: whoever is ahead has won.
            foreach (var battle in Unwatched.ToArray())
                Session.Guard("last battles", battle.Conclude);
            if (m_isPlayed)
                Account.Save();
        }
        Closed?.Invoke();
    }
}
