using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>
/// The player's account in the current session, as the server last sent it. The next login starts with an empty one. Features keep their own data
/// about the player here too (<see cref="Get{T}"/>), so that none of it outlives the session.
/// </summary>
public sealed class Account
{
    private readonly Dictionary<System.Type, object> m_states = [];

    public static Account Current { get; private set; } = new();

    /// <summary>Raised after every change of premium, also when it ends.</summary>
    public ZorthEvent OnPremiumChanged { get; } = new();

    /// <summary>The server frame at which premium ends; 0 for no premium.</summary>
    public uint PremiumExpiresAt { get; set; }

    public bool PremiumIsAutoRenew { get; set; }

    public uint PremiumLevel { get; set; }

    /// <summary>A bit for each of <see cref="Privilege.Flags"/>.</summary>
    public ulong Privileges { get; set; }

    // By game mode, the number of matches today and the unix seconds of the last one; -1 until the server has sent them.
    public int CasualMatchesCount { get; set; } = -1;
    public int RankedMatchesCount { get; set; } = -1;
    public int FFAMatchesCount { get; set; } = -1;
    public long CasualLastPlayedTimeSec { get; set; } = -1;
    public long RankedLastPlayedTimeSec { get; set; } = -1;
    public long FFALastPlayedTimeSec { get; set; } = -1;

    /// <summary>The server's time in unix seconds, since this computer's clock may be wrong. Until the server has sent its time, it is this computer's.</summary>
    public long ServerTime
    {
        get => GameTime.UtcNow.ToUnixTimeSeconds() + field;
        set => field = value - GameTime.UtcNow.ToUnixTimeSeconds();
    }

    /// <summary><see cref="ServerTime"/> as a date and time, to compare with dates that the server sends.</summary>
    public DateTimeOffset ServerNow => DateTimeOffset.FromUnixTimeSeconds(ServerTime);

    /// <summary>Raised when the server sends the calendar of the day: on arrival in the harbour, and at midnight.</summary>
    public ZorthEvent OnNewDay { get; } = new();

    /// <summary>Whether notifications and badges are held back. During a raffle's draw they would give the prize away.</summary>
    public bool BlockNotifications { get; set; }

    /// <summary>Whether the result of a battle is shown, which needs the top of the screen.</summary>
    public bool IsReadingResults { get; set; }

    /// <summary>Whether a tutorial is running. Then no dialog opens by itself, and badges are hidden.</summary>
    public bool IsInTutorial { get; set; }

    /// <summary>Whether the player is in the queue for a battle.</summary>
    public bool IsQueueing { get; set; }

    public bool IsInGuild { get; set; }

    /// <summary>Raised by screens when the player opens them, for tutorials: <c>Account.Current.OnEntered.Invoke(TutorialRow.Trigger.ENTER_SHOP)</c>.</summary>
    public ZorthEvent<TutorialRow.Trigger> OnEntered { get; } = new();

    /// <summary>The type of the map that is shown or being loaded; null before the first.</summary>
    public MapType.Type? Map { get; set; }

    /// <summary>Whether the map is loaded and the loading screen is gone.</summary>
    public bool IsMapShown { get; set; }

    public bool IsInHarbour => Map == MapType.Type.HUB;

    /// <summary>Starts a new session with an empty account.</summary>
    public static void Begin() => Current = new Account();

    /// <summary>The data that a feature keeps in this session; created at the first call. Fast enough to be called in every frame.</summary>
    public T Get<T>() where T : class, new()
    {
        if (Latest<T>.Account == this)
            return Latest<T>.State!;
        if (!m_states.TryGetValue(typeof(T), out var state))
            m_states[typeof(T)] = state = new T();
        Latest<T>.State = (T)state;
        Latest<T>.Account = this;
        return (T)state;
    }

    /// <summary>A cache for <see cref="Get{T}"/>: the state returned last, and its account.</summary>
    private static class Latest<T> where T : class
    {
        public static Account? Account;
        public static T? State;
    }

    public bool HasPrivilege(Privilege.Flags flag) => (Privileges >> (int)flag & 1) != 0;

    /// <summary>Whether the player has premium, of a level if one is given. If it ends during a battle, it counts until the end of that.</summary>
    public bool IsPremium(int? minLevel = null)
    {
        if (PremiumLevel < minLevel)
            return false;
        return IsInHarbour ? RealtimeConnection.Instance?.Frame.Id < PremiumExpiresAt : PremiumExpiresAt != 0;
    }
}
