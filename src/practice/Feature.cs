using System.Reflection;
using Zorth.Data;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>
/// Base class for the server side of one feature; each session has its own object of every subclass, found by reflection. A feature
/// registers its message handlers in <see cref="Start"/> and sends its state in <see cref="EnterHub"/>.
/// </summary>
public abstract class Feature
{
    private static readonly Type[] s_all = [.. typeof(Feature).Assembly.GetTypes()
        .Where(t => t.IsSubclassOf(typeof(Feature)) && !t.IsAbstract)
        .OrderBy(t => t.GetCustomAttribute<HubOrderAttribute>()?.Step is { } step ? (int)step : int.MaxValue)
        .ThenBy(t => t.Name, StringComparer.Ordinal)];

    public Session Session { get; private set; } = null!;

    protected Account Account => Session.Account;

    protected PracticeServer Server => Session.Server;

    protected World World => Server.World;

    protected DateTimeOffset UtcNow => Server.Clock.GetUtcNow();

    /// <summary>Creates an object of every feature, in the order in which they send their state to the harbour.</summary>
    internal static Feature[] CreateAll(Session session) => [.. s_all.Select(type =>
    {
        var feature = (Feature)Activator.CreateInstance(type)!;
        feature.Session = session;
        return feature;
    })];

    /// <summary>Called when the session begins: register message handlers here. Messages that need a map can't be sent yet.</summary>
    protected internal virtual void Start() { }

    /// <summary>Called when the client has loaded the harbour: send the whole state here, since the client forgets it with each map. Order: <see cref="HubOrderAttribute"/>.</summary>
    protected internal virtual void EnterHub() { }

    /// <summary>Called when the client has loaded a battle or a replay. Frame numbers start anew there.</summary>
    protected internal virtual void EnterBattle() { }

    /// <summary>Called when the player leaves a map, the harbour included.</summary>
    protected internal virtual void LeaveMap(MapInstance map) { }

    /// <summary>
    /// Called in the harbour when a new day or season begins, when the captain reaches another level, and after <see cref="Session.RefreshSoon"/>:
    /// send what has changed with it. A player who arrives later gets it in <see cref="EnterHub"/>.
    /// </summary>
    protected internal virtual void Refresh() { }

    /// <summary>Called up to 30 times a second while the player is in a map.</summary>
    protected internal virtual void Step() { }

    /// <summary>Called when a battle has ended, after its rewards were added to the account. Custom battles and ones that the player deserted are left out.</summary>
    protected internal virtual void OnBattleFought(Match match, Fighter me) { }

    /// <summary>Called for each action that quests or achievements may count.</summary>
    protected internal virtual void OnPlayerAction(PlayerAction action) { }

    /// <summary>Called when the session ends.</summary>
    protected internal virtual void End() { }

    /// <summary>Registers a handler for a message of the client.</summary>
    protected void On<T>(Action<T> handler) where T : class => Session.On(handler);

    /// <summary>Registers a handler that also gets the message's frame.</summary>
    protected void On<T>(Action<T, uint> handler) where T : class => Session.On(handler);

    protected void Send(object message, ChannelId channel = ChannelId.Control) => Session.Send(message, channel);

    /// <summary>Reports an action of the player to all features, so that quests and achievements count it.</summary>
    protected void Report(QuestTrigger.Trigger trigger, int amount, params IReadOnlyCollection<string> names) => Session.Report(new PlayerAction(trigger, amount, names));

    /// <summary>
    /// Whether a moment has come. One that lies farther ahead than it can means that the system's clock was put back since: then it has come, too, or the
    /// feature would wait until the clock is there again.
    /// </summary>
    /// <param name="longest">How far ahead the moment lay at most when it was set.</param>
    protected bool HasCome(DateTimeOffset moment, TimeSpan longest)
    {
        var now = UtcNow;
        return moment <= now || moment > now + longest;
    }

    /// <summary>Whether something that a feature does at intervals is due; if so, sets when it is next.</summary>
    protected bool IsDue(ref DateTimeOffset nextAt, TimeSpan interval)
    {
        if (!HasCome(nextAt, interval))
            return false;
        nextAt = UtcNow + interval;
        return true;
    }

    /// <summary>The session's object of another feature.</summary>
    protected T Get<T>() where T : Feature => Session.Get<T>();
}
