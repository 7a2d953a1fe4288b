using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>A whole game without a window: client and practice server in one process and in made-up time.</summary>
public sealed class Journey : IDisposable
{
    private readonly bool m_wasThreaded = RealtimeConnection.IsMultiThreaded;
    private readonly List<string> m_errors = [];
    private PracticeOptions m_options;
    private readonly List<Action> m_listeners = [];
    private readonly Observer[] m_observers;
    private bool m_isLost;
    private byte[]? m_kept;

    /// <param name="frameSeconds">Long journeys may take longer steps.</param>
    /// <param name="isTaught">Begins in the battle that teaches newcomers, not in the harbour.</param>
    public Journey(string? accountFile = null, NetworkConditions? network = null, float frameSeconds = 1 / 60f, bool isTaught = false)
    {
        Loop = new HeadlessLoop(frameSeconds: frameSeconds);
        Preferences.Open(null);
        Log.Written += Hear;
        RealtimeConnection.IsMultiThreaded = false;
        m_options = new PracticeOptions { AccountFile = accountFile, Clock = Loop.Time, InMemory = true, Seed = 1, Network = network ?? new NetworkConditions(), StartsWithTutorial = isTaught };
        // The last journey may have ended in the middle of its tables: the server reads them anew.
        StaticData.Maps = new DataTable<MapRow>(null);
        StartServer();
        m_observers = [new Lookout(this), new Bookkeeper(this)];
        Loop.BeforeFrame += () =>
        {
            if (m_isLost)
                return;
            foreach (var observer in m_observers)
                observer.BeforeServer();
            Server.Step();
            foreach (var observer in m_observers)
                observer.AfterServer();
        };
        Loop.AfterFrame += () =>
        {
            foreach (var observer in m_observers)
                observer.Step();
        };
        Scenes.Load("Entry");
    }

    public HeadlessLoop Loop { get; }

    public PracticeServer Server { get; private set; } = null!;

    /// <summary>What one end says reaches the other.</summary>
    public bool IsLineOpen => !m_isLost && Server.MemoryNetwork.Filter == null;

    /// <summary>The test tells the client what isn't so, to see it put right: nobody compares the ends.</summary>
    public bool IsClientDeceived { get; set; }

    /// <summary>Nothing answers for a while, but both ends live.</summary>
    public void CutLine(double seconds)
    {
        var answer = WebRequest.InProcess;
        WebRequest.InProcess = _ => (0, []);
        Server.MemoryNetwork.Filter = (_, _) => false;
        Loop.Run(seconds);
        Server.MemoryNetwork.Filter = null;
        WebRequest.InProcess = answer;
    }

    /// <summary>The server is killed: it says no word to anybody, and doesn't look at its files again.</summary>
    public void LoseServer()
    {
        m_isLost = true;
        m_kept = File.Exists(m_options.AccountFile) ? File.ReadAllBytes(m_options.AccountFile) : null;
        WebRequest.InProcess = _ => (0, []);
    }

    /// <summary>A server that knows nothing of the last one's sessions takes its place.</summary>
    public void StartServer(Func<PracticeOptions, PracticeOptions>? change = null)
    {
        // Clients are told who is there only now: an old server's end would take the way to the new one with it.
        Server?.Dispose();
        if (m_isLost && m_kept != null)
            File.WriteAllBytes(m_options.AccountFile!, m_kept);
        m_options = change?.Invoke(m_options) ?? m_options;
        Server = new PracticeServer(m_options);
        Server.UseHere();
        RealtimeConnection.OpenPort = server => Server.MemoryNetwork.Open(server);
        m_isLost = false;
    }

    public void ReachHarbour(double seconds = 60) =>
        Until(() => Bootstrap.Instance is { Status: Bootstrap.State.DONE } && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour", seconds);

    /// <summary>Closes all dialogs one after the other, as players do: of those that close all at once, only the top one counts as seen, and the others' news come again.</summary>
    public static void CloseDialogs()
    {
        while (DialogManager.Instance!.IsShowingDialog())
            DialogManager.Instance.PopDialog();
    }

    /// <summary>From the harbour straight into a battle, until the own ship is there, always at the same end of the map.</summary>
    public void GoToBattle()
    {
        var session = Server.Realtime.Sessions.Single();
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == Data.MapType.Type.ARENA), BattleRules.Deathmatch, null, new MatchParticipants.Sides(1, []));
        session.MoveToMap(battle);
        Server.Add(battle);
        Until(() => ArenaController.Instance != null && InstanceController.Instance?.CurrentPlayerBoat != null, "The battle", 90);
    }

    /// <summary>What was logged as an error since the start.</summary>
    public IReadOnlyList<string> Errors => m_errors;

    private void Hear(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            m_errors.Add(text);
    }

    /// <summary>Runs until the test holds. The frames wait for other threads' work, so that a busy machine needs no more of them.</summary>
    public void Until(Func<bool> test, string what, double seconds = 30)
    {
        if (!Loop.RunUntil(test, seconds))
            Assert.Fail($"{what} did not come within {seconds} s. Scene {Scenes.ActiveName}, start-up {Bootstrap.Instance?.Status}; errors:\n{string.Join("\n", m_errors.Take(12))}");
    }

    /// <summary>Listens to an event until the journey ends: a listener that stays would hold its whole session in memory, and hear the next ones.</summary>
    public void Listen<T>(ZorthEvent<T> told, Action<T> handler)
    {
        told.AddListener(handler);
        m_listeners.Add(() => told.RemoveListener(handler));
    }

    public void Dispose()
    {
        Log.Written -= Hear;
        m_listeners.ForEach(remove => remove());
        foreach (var observer in m_observers)
            observer.Dispose();
        Server.Dispose();
        Loop.Dispose();
        RealtimeConnection.IsMultiThreaded = m_wasThreaded;
        // A journey leaves hundreds of megabytes of large arrays, which the runtime would keep for the next ones.
        GC.Collect(2, GCCollectionMode.Aggressive, true, true);
    }
}
