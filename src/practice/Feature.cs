using System.Reflection;
using Zorth.Data;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>
/// What the server does for one feature of the game; one object per session. A new class is found by itself:
/// it hears messages in <see cref="Start"/> and sends its state in <see cref="EnterHub"/>.
/// </summary>
public abstract class Feature
{
    private static readonly Type[] s_all = [.. typeof(Feature).Assembly.GetTypes()
        .Where(t => t.IsSubclassOf(typeof(Feature)) && !t.IsAbstract)
        .OrderBy(t => t.GetCustomAttribute<HubOrderAttribute>()?.Step ?? HubStep.Rest)
        .ThenBy(t => t.Name, StringComparer.Ordinal)];

    public Session Session { get; private set; } = null!;

    protected Account Account => Session.Account;

    protected PracticeServer Server => Session.Server;

    protected World World => Server.World;

    protected DateTimeOffset UtcNow => Server.Clock.GetUtcNow();

    internal static Feature[] MakeAll(Session session) => [.. s_all.Select(type =>
    {
        var feature = (Feature)Activator.CreateInstance(type)!;
        feature.Session = session;
        return feature;
    })];

    /// <summary>The session begins: hear messages here. Nothing can be sent yet that needs a map.</summary>
    protected internal virtual void Start() { }

    /// <summary>The player has come to the harbour, where the client knows nothing yet: send the whole state. Order: <see cref="HubOrderAttribute"/>.</summary>
    protected internal virtual void EnterHub() { }

    /// <summary>The player has come to a battle, whose frames are its own.</summary>
    protected internal virtual void EnterBattle() { }

    /// <summary>The player leaves a map, the harbour included.</summary>
    protected internal virtual void LeaveMap(MapInstance map) { }

    /// <summary>
    /// A new day has begun, with it maybe a week, an event or a season, or the captain has reached another level, while the player stays in the
    /// harbour: tell what follows from it. Whoever arrives hears it in <see cref="EnterHub"/>.
    /// </summary>
    protected internal virtual void Refresh() { }

    /// <summary>Called up to 30 times a second while the player is in a map.</summary>
    protected internal virtual void Step() { }

    /// <summary>The player has fought a battle; its pay is in the account already.</summary>
    protected internal virtual void OnBattleFought(Match match, Fighter me) { }

    /// <summary>The player did something that may count.</summary>
    protected internal virtual void OnPlayerAction(PlayerAction action) { }

    protected internal virtual void End() { }

    protected void On<T>(Action<T> handler) where T : class => Session.On(handler);

    protected void On<T>(Action<T, uint> handler) where T : class => Session.On(handler);

    protected void Send(object message, ChannelId channel = ChannelId.Control) => Session.Send(message, channel);

    /// <summary>Tells all features what the player did.</summary>
    protected void Report(QuestTrigger.Trigger trigger, int amount, params IReadOnlyCollection<string> names) => Session.Report(new PlayerAction(trigger, amount, names));

    protected T Get<T>() where T : Feature => Session.Get<T>();
}
