using System.Net;
using Zorth.Engine;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>One connected player: holds the link to the client, the account, the current map and an object of every feature.</summary>
public sealed class Session
{
    /// <summary>Message handlers by message type; they get the message and its frame.</summary>
    private readonly Dictionary<Type, Action<object, uint>> m_handlers = [];
    private readonly Dictionary<Type, Feature> m_featuresByType = [];
    private readonly Feature[] m_orderedFeatures;
    private uint m_lastFrame;
    private bool m_hasQuit;

    /// <summary>Collects the actions reported while a battle's rewards are paid; null at other times.</summary>
    private List<PlayerAction>? m_deferredActions;

    /// <summary>The day, season and level for which the features last sent their state.</summary>
    private (int Day, uint? Season, uint Level) m_refreshedFor;

    internal Session(PracticeServer server, SessionKeys keys, IServerPort port, SocketAddress address)
    {
        Server = server;
        Id = keys.SessionId;
        Account = server.Account;
        Link = new ClientLink(keys, port, address, server.Clock, Receive);
        Random = server.CreateSessionRandom();
        m_orderedFeatures = Feature.CreateAll(this);
        foreach (var feature in m_orderedFeatures)
            m_featuresByType[feature.GetType()] = feature;
        foreach (var feature in m_orderedFeatures)
            feature.Start();
    }

    public PracticeServer Server { get; }

    public uint Id { get; }

    public Account Account { get; }

    public ClientLink Link { get; }

    /// <summary>Random numbers of this session. With the same server seed, the first session always gets the same ones, and so does each later one.</summary>
    public Random Random { get; }

    /// <summary>The player's privileges, such as moderating; bit n stands for the privilege of value n.</summary>
    public ulong Privileges => Account.Get<ModerationState>().Privileges
        | (Server.Options.ForDevelopers ? 1ul << (int)Data.Privilege.Flags.CHAT_MODERATOR | 1ul << (int)Data.Privilege.Flags.GAME_MODERATOR : 0);

    /// <summary>Where the player is, or is going while <see cref="IsInMap"/> is false.</summary>
    public MapInstance? Map { get; private set; }

    public bool IsInHarbour => Map is HubMap;

    /// <summary>Whether the player waits for a battle. Features open no page then, since the battle would close it.</summary>
    public bool IsQueued { get; internal set; }

    /// <summary>Whether the client has loaded the map.</summary>
    public bool IsInMap { get; private set; }

    /// <summary>Whether the session is over, for whatever reason.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Whether the server ended the session.</summary>
    internal bool IsClosedByServer { get; private set; }

    /// <summary>Whether the session ended without the client logging out.</summary>
    public bool WasConnectionLost => HasEnded && !m_hasQuit;

    /// <summary>The current frame of the map, by the clock that the client has too; frames in messages count by it.</summary>
    public uint Frame => Link.CurrentFrame;

    /// <summary>The frame that will be current after this many seconds.</summary>
    public uint FrameIn(double seconds) => (uint)Math.Max(0, Frame + seconds * Frames.PerSecond);

    /// <summary>Converts a UTC time, as the account stores it, to a frame for messages; 0 if it is before the map's start.</summary>
    public uint FrameAt(DateTimeOffset utc) => FrameIn((utc - Server.Clock.GetUtcNow()).TotalSeconds);

    /// <summary>The session's object of a feature.</summary>
    public T Get<T>() where T : Feature => (T)m_featuresByType[typeof(T)];

    /// <summary>Registers a handler for a message of the client. Debug messages are ignored unless the server was started for developers.</summary>
    public void On<T>(Action<T> handler) where T : class => On<T>((message, _) => handler(message));

    /// <summary>Registers a handler that also gets the message's frame. A message may have several handlers; they are called in the order of registration.</summary>
    public void On<T>(Action<T, uint> handler) where T : class
    {
        if (MessageTypes.IsForDevelopers(typeof(T)) && !Server.Options.ForDevelopers)
            return;
        var earlier = m_handlers.GetValueOrDefault(typeof(T));
        m_handlers[typeof(T)] = (message, frame) =>
        {
            earlier?.Invoke(message, frame);
            handler((T)message, frame);
        };
    }

    /// <summary>Sends the client a message. Does nothing when the session has ended: a battle that is paid later still counts for quests and achievements, which report it.</summary>
    public void Send(object message, ChannelId channel = ChannelId.Control)
    {
        if (!HasEnded)
            Link.Send(message, channel);
    }

    /// <summary>Sends several messages as one, so that the client handles them in the same frame. Does nothing when the session has ended.</summary>
    public void SendTogether(params ReadOnlySpan<object> messages)
    {
        if (!HasEnded)
            Link.SendTogether(ChannelId.Control, messages);
    }

    private void Receive(object message, uint frame)
    {
        if (HasEnded)
            return;
        if (m_handlers.TryGetValue(message.GetType(), out var handler))
        {
            RunSafely(message.GetType().Name, () => handler(message, frame));
            // A battle changes the account only when it ends.
            if (Map is not BattleMap)
                Server.SaveSoon();
            return;
        }
        if (Server.Options.ForDevelopers)
            Log.Info($"Practice server: nobody hears {message.GetType().Name}");
    }

    /// <summary>Runs an action and logs its exception, so that a fault in one feature doesn't stop the others.</summary>
    /// <param name="what">Names the action in the log.</param>
    internal static void RunSafely(string what, Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Practice server, {what}");
        }
    }

    /// <summary>Leaves the current map and has the client load another. The client holds later messages back until it has loaded it.</summary>
    public void MoveToMap(MapInstance map)
    {
        LeaveMap();
        Map = map;
        RunSafely("load map", () => Send(map.MakeLoadMap(this)));
    }

    private void LeaveMap()
    {
        if (Map is { } map && IsInMap)
        {
            RunSafely("leave map", () => map.Leave(this));
            foreach (var feature in m_orderedFeatures)
                RunSafely(feature.GetType().Name, () => feature.LeaveMap(map));
        }
        // The client never loaded the map, so nobody has entered it.
        else if (Map != null)
            Server.Remove(Map);
        IsInMap = false;
        Map = null;
    }

    /// <summary>Has the map and all features send their state, when the client has loaded the map.</summary>
    internal void OnMapLoaded()
    {
        if (Map is not { } map || IsInMap)
            return;
        IsInMap = true;
        RunSafely("enter map", () => map.Enter(this));
        foreach (var feature in m_orderedFeatures)
        {
            RunSafely(feature.GetType().Name, map is HubMap ? feature.EnterHub : feature.EnterBattle);
        }
        m_refreshedFor = RefreshKey;
        if (Map == map)
            RunSafely("show map", () => map.Show(this));
    }

    private (int, uint?, uint) RefreshKey => Server.Clock.GetUtcNow() is var now
        ? (GameDates.DayOf(now), GameDates.SeasonAt(now)?.Number, CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp)) : default;

    /// <summary>Keeps an open harbour up to date: adjusts the frame clock after the machine slept, and refreshes the features on a new day, season or level.</summary>
    private void UpdateHarbour(HubMap hub)
    {
        // With the new frame clock, the frames that the client was told stand for the same times of day as before. The end of premium is sent again.
        if (hub.AdjustToClock())
        {
            Account.AdjustToClock(Server.Clock.GetUtcNow());
            SendSelf(Get<Presence>().MakeSelf());
        }
        if (RefreshKey is var present && present == m_refreshedFor)
            return;
        m_refreshedFor = present;
        foreach (var feature in m_orderedFeatures)
            RunSafely(feature.GetType().Name, feature.Refresh);
    }

    /// <summary>Has all features refresh their state with the next frame, after a change that several of them show.</summary>
    internal void RefreshSoon() => m_refreshedFor = default;

    /// <summary>Pays a battle's rewards, then tells all features of the battle and of what the player did in it.</summary>
    /// <param name="pay">Pays the rewards. Actions that it reports are counted after the features know of the battle.</param>
    internal void EndBattle(Match match, Fighter me, Action? pay = null)
    {
        var rewardActions = m_deferredActions = [];
        try
        {
            pay?.Invoke();
        }
        finally
        {
            m_deferredActions = null;
        }
        // Custom battles don't count, since the player chooses their rules and opponents. Nor does a battle that the player has deserted.
        if (match.Rules.match_type == Data.MatchType.Type.CUSTOM || me.HasDeserted)
            return;
        foreach (var feature in m_orderedFeatures)
            RunSafely(feature.GetType().Name, () => feature.OnBattleFought(match, me));
        foreach (var action in rewardActions.Concat(PlayerAction.FromBattle(match, me)))
            Report(action with { BattleStartedAt = match.StartedAt ?? Server.Clock.GetUtcNow() });
        Server.SaveSoon();
    }

    /// <summary>Tells all features what the player did; while rewards are paid, it waits until the features know of the battle.</summary>
    internal void Report(PlayerAction action)
    {
        if (action.Amount <= 0)
            return;
        if (m_deferredActions != null)
        {
            m_deferredActions.Add(action);
            return;
        }
        foreach (var feature in m_orderedFeatures)
            RunSafely(feature.GetType().Name, () => feature.OnPlayerAction(action));
    }

    /// <summary>Sends the client its own player data and sets both ends' frame clocks to the map's.</summary>
    public void SendSelf(Proto.Self self)
    {
        self.clock_offset = Link.BeginInstance(Map!.AgeMicroseconds);
        // The end of premium is sent as a frame, which must count by the new clock.
        Get<Presence>().SetPremium(self);
        Send(self);
        Link.EnterInstance();
        m_lastFrame = Frame;
    }

    internal void Step()
    {
        // Frames may have been skipped since the last call, so features must measure time by the clock and not by their calls.
        var frame = Frame;
        // After the end nothing is sent any more, so a feature would count as told what the client never hears.
        if (IsInMap && !HasEnded && frame != m_lastFrame)
        {
            m_lastFrame = frame;
            if (Map is HubMap hub)
                UpdateHarbour(hub);
            foreach (var feature in m_orderedFeatures)
                RunSafely(feature.GetType().Name, feature.Step);
        }
        Link.Update();
    }

    /// <summary>Ends the session and tells the client why.</summary>
    public void Close(Proto.SessionEnded.Reason reason)
    {
        Send(new Proto.SessionEnded { reason = reason });
        HasEnded = IsClosedByServer = true;
    }

    /// <summary>Ends the session because the client logged out.</summary>
    internal void OnClientQuit() => HasEnded = m_hasQuit = true;

    /// <summary>Leaves the map, ends all features and saves the account.</summary>
    internal void End()
    {
        HasEnded = true;
        LeaveMap();
        foreach (var feature in m_orderedFeatures)
            RunSafely(feature.GetType().Name, feature.End);
        Account.Save();
    }
}
