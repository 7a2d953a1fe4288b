using System.Net;
using Zorth.Engine;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>One connected player: the wire to the client, the account, the map it is in, and an object of every feature.</summary>
public sealed class Session
{
    /// <summary>Handlers get the message and its frame.</summary>
    private readonly Dictionary<Type, Action<object, uint>> m_handlers = [];
    private readonly Dictionary<Type, Feature> m_features = [];
    private readonly Feature[] m_inOrder;
    private uint m_lastFrame;
    private bool m_hasQuit;

    /// <summary>While a battle is paid: what it brings.</summary>
    private List<PlayerAction>? m_earned;

    /// <summary>What the harbour's features have told holds for this time and level.</summary>
    private (int Day, uint? Season, uint Level) m_toldFor;

    internal Session(PracticeServer server, SessionKeys keys, IServerPort port, SocketAddress address)
    {
        Server = server;
        Id = keys.SessionId;
        Account = server.Account;
        Link = new ClientLink(keys, port, address, server.Clock, Receive);
        Random = server.NextDice();
        m_inOrder = Feature.MakeAll(this);
        foreach (var feature in m_inOrder)
            m_features[feature.GetType()] = feature;
        foreach (var feature in m_inOrder)
            feature.Start();
    }

    public PracticeServer Server { get; }

    public uint Id { get; }

    public Account Account { get; }

    public ClientLink Link { get; }

    /// <summary>Chance of this session; the same seed throws the same random for a server's first session, and the same others for its second.</summary>
    public Random Random { get; }

    /// <summary>What the player may do beyond others; bit n stands for the privilege of value n.</summary>
    public ulong Privileges => Account.Get<ModerationState>().Privileges
        | (Server.Options.ForDevelopers ? 1ul << (int)Data.Privilege.Flags.CHAT_MODERATOR | 1ul << (int)Data.Privilege.Flags.GAME_MODERATOR : 0);

    /// <summary>Where the player is, or is going while <see cref="IsInMap"/> is false.</summary>
    public MapInstance? Map { get; private set; }

    public bool IsInHarbour => Map is HubMap;

    /// <summary>The player waits for a battle: a page that opened in the harbour now would soon be swept away.</summary>
    public bool IsQueued { get; internal set; }

    /// <summary>The client has loaded the map.</summary>
    public bool IsInMap { get; private set; }

    public bool HasEnded { get; private set; }

    /// <summary>The server ended it.</summary>
    internal bool IsClosed { get; private set; }

    /// <summary>The session ended without a word of the client.</summary>
    public bool WasLost => HasEnded && !m_hasQuit;

    /// <summary>Frame of the map on the client's clock; every frame in a message is one of these.</summary>
    public uint Frame => Link.CurrentFrame;

    /// <summary>The frame in so many seconds.</summary>
    public uint FrameIn(double seconds) => (uint)Math.Max(0, Frame + seconds * Frames.PerSecond);

    /// <summary>The frame of a moment, which account state keeps as UTC; 0 if it lies before the map.</summary>
    public uint FrameAt(DateTimeOffset utc) => FrameIn((utc - Server.Clock.GetUtcNow()).TotalSeconds);

    public T Get<T>() where T : Feature => (T)m_features[typeof(T)];

    /// <summary>Hears a message of the client. Those of developers are heard by their own servers only.</summary>
    public void On<T>(Action<T> handler) where T : class => On<T>((message, _) => handler(message));

    public void On<T>(Action<T, uint> handler) where T : class
    {
        if (MessageTypes.IsForDevelopers(typeof(T)) && !Server.Options.ForDevelopers)
            return;
        var before = m_handlers.GetValueOrDefault(typeof(T));
        m_handlers[typeof(T)] = (message, frame) =>
        {
            before?.Invoke(message, frame);
            handler((T)message, frame);
        };
    }

    public void Send(object message, ChannelId channel = ChannelId.Control) => Link.Send(message, channel);

    /// <summary>Sends messages that the client must handle in one go.</summary>
    public void SendTogether(params ReadOnlySpan<object> messages) => Link.SendTogether(ChannelId.Control, messages);

    private void Receive(object message, uint frame)
    {
        if (HasEnded)
            return;
        if (m_handlers.TryGetValue(message.GetType(), out var handler))
        {
            Guard(message.GetType().Name, () => handler(message, frame));
            // At sea nothing counts before the end.
            if (Map is not BattleMap)
                Server.SaveSoon();
            return;
        }
        if (Server.Options.ForDevelopers)
            Log.Info($"Practice server: nobody hears {message.GetType().Name}");
    }

    /// <summary>A fault in one feature must not take the others' part of the session with it.</summary>
    internal static void Guard(string what, Action action)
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

    /// <summary>Sends the client to a map. What is sent from here on waits there until the map is loaded.</summary>
    public void Travel(MapInstance map)
    {
        LeaveMap();
        Map = map;
        Guard("load map", () => Send(map.MakeLoadMap(this)));
    }

    private void LeaveMap()
    {
        if (Map is { } map && IsInMap)
        {
            Guard("leave map", () => map.Leave(this));
            foreach (var feature in m_inOrder)
                Guard(feature.GetType().Name, () => feature.LeaveMap(map));
        }
        else if (Map != null)
            Server.Remove(Map);
        IsInMap = false;
        Map = null;
    }

    /// <summary>The client has loaded the map it was sent to.</summary>
    internal void ArriveInMap()
    {
        if (Map is not { } map || IsInMap)
            return;
        IsInMap = true;
        Guard("enter map", () => map.Enter(this));
        foreach (var feature in m_inOrder)
        {
            Guard(feature.GetType().Name, map is HubMap ? feature.EnterHub : feature.EnterBattle);
        }
        m_toldFor = Present;
        if (Map == map)
            Guard("show map", () => map.Show(this));
    }

    private (int, uint?, uint) Present => Server.Clock.GetUtcNow() is var now
        ? (GameDates.DayOf(now), GameDates.SeasonAt(now)?.Number, CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp)) : default;

    /// <summary>The harbour stays open while the world goes on.</summary>
    private void FollowTime(HubMap hub)
    {
        // All frames that the client was told lie where they should again, and premium ends when it does.
        if (hub.FollowClock())
        {
            Account.KeepTime(Server.Clock.GetUtcNow());
            SendSelf(Get<Presence>().MakeSelf());
        }
        if (Present is var present && present == m_toldFor)
            return;
        m_toldFor = present;
        foreach (var feature in m_inOrder)
            Guard(feature.GetType().Name, feature.Refresh);
    }

    /// <summary>Something that many features tell of has changed in the harbour: with the next frame they do so again.</summary>
    internal void RefreshSoon() => m_toldFor = default;

    /// <param name="pay">What is earned by it counts with the battle's other actions, when all know of the battle.</param>
    internal void EndBattle(Match match, Fighter me, Action? pay = null)
    {
        var earned = m_earned = [];
        try
        {
            pay?.Invoke();
        }
        finally
        {
            m_earned = null;
        }
        // With one's own rules and friends for rivals all records would fall. Who runs away has done nothing.
        if (match.Rules.match_type == Data.MatchType.Type.CUSTOM || me.HasDeserted)
            return;
        foreach (var feature in m_inOrder)
            Guard(feature.GetType().Name, () => feature.OnBattleFought(match, me));
        foreach (var action in earned.Concat(PlayerAction.Of(match, me)))
            Report(action with { IsOfBattle = true });
        Server.SaveSoon();
    }

    internal void Report(PlayerAction action)
    {
        if (action.Amount <= 0)
            return;
        if (m_earned != null)
        {
            m_earned.Add(action);
            return;
        }
        foreach (var feature in m_inOrder)
            Guard(feature.GetType().Name, () => feature.OnPlayerAction(action));
    }

    /// <summary>Tells the client who it is and re-bases both frame clocks on the map's.</summary>
    public void SendSelf(Proto.Self self)
    {
        self.clock_offset = Link.BeginInstance(Map!.Age);
        // It ends at a frame, which must be one of the new clock's.
        Get<Presence>().TellPremium(self);
        Send(self);
        Link.EnterInstance();
        m_lastFrame = Frame;
    }

    internal void Step()
    {
        // Sleeping or a slow frame may have skipped some: features count seconds, not calls.
        var frame = Frame;
        if (IsInMap && frame != m_lastFrame)
        {
            m_lastFrame = frame;
            if (Map is HubMap hub)
                FollowTime(hub);
            foreach (var feature in m_inOrder)
                Guard(feature.GetType().Name, feature.Step);
        }
        Link.Update();
    }

    /// <summary>Ends the session from the server's side; the client hears why.</summary>
    public void Close(Proto.SessionEnded.Reason reason)
    {
        Send(new Proto.SessionEnded { reason = reason });
        HasEnded = IsClosed = true;
    }

    /// <summary>The client said good-bye.</summary>
    internal void Quit() => HasEnded = m_hasQuit = true;

    internal void End()
    {
        HasEnded = true;
        LeaveMap();
        foreach (var feature in m_inOrder)
            Guard(feature.GetType().Name, feature.End);
        Account.Save();
    }
}
