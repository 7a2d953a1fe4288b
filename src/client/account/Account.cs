using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>
/// What is known of the player in one session, as the server last told: the next login begins a new one. Features keep here what they know
/// of the player (<see cref="Get{T}"/>), so that nothing of it outlives the session.
/// </summary>
public sealed class Account
{
    private readonly Dictionary<System.Type, object> m_states = [];

    public static Account Current { get; private set; } = new();

    /// <summary>Raised after every change of premium.</summary>
    public ZorthEvent OnPremiumChanged { get; } = new();

    /// <summary>Server frame; 0 for no premium.</summary>
    public uint PremiumExpiresAt { get; set; }

    public bool PremiumIsAutoRenew { get; set; }

    public uint PremiumLevel { get; set; }

    public ulong Privileges { get; set; }

    // Matches and unix seconds of the last one by mode; -1 until the server told.
    public int CasualMatchesCount { get; set; } = -1;
    public int RankedMatchesCount { get; set; } = -1;
    public int FFAMatchesCount { get; set; } = -1;
    public long CasualLastPlayedTimeSec { get; set; } = -1;
    public long RankedLastPlayedTimeSec { get; set; } = -1;
    public long FFALastPlayedTimeSec { get; set; } = -1;

    /// <summary>The server's unix seconds: this computer's clock may be wrong. Set with each calendar, and until the first one the same.</summary>
    public long ServerTime
    {
        get => GameTime.UtcNow.ToUnixTimeSeconds() + field;
        set => field = value - GameTime.UtcNow.ToUnixTimeSeconds();
    }

    /// <summary>The same as a time. What the server dates is compared with this.</summary>
    public DateTimeOffset ServerNow => DateTimeOffset.FromUnixTimeSeconds(ServerTime);

    /// <summary>Raised when the server tells what day it is: in the harbour at first, and at midnight.</summary>
    public ZorthEvent OnNewDay { get; } = new();

    /// <summary>While a draw runs, neither notice nor badge may tell its prize.</summary>
    public bool BlockNotifications { get; set; }

    /// <summary>A battle's result is on the screen, with its headline at the top.</summary>
    public bool IsReadingResults { get; set; }

    /// <summary>A tutorial leads the player: nothing opens by itself, and no badge calls.</summary>
    public bool IsInTutorial { get; set; }

    /// <summary>The player waits for a battle.</summary>
    public bool IsQueueing { get; set; }

    public bool IsInGuild { get; set; }

    /// <summary>Screens tell tutorials that the player has come to them: <c>Account.Current.OnEntered.Invoke(TutorialRow.Trigger.ENTER_SHOP)</c>.</summary>
    public ZorthEvent<TutorialRow.Trigger> OnEntered { get; } = new();

    /// <summary>The kind of map that the player is in or on the way to; null before the first.</summary>
    public MapType.Type? Map { get; set; }

    /// <summary>The map stands, and nothing covers it any more.</summary>
    public bool IsMapShown { get; set; }

    public bool IsInHarbour => Map == MapType.Type.HUB;

    /// <summary>Forgets everything that was known.</summary>
    public static void Begin() => Current = new Account();

    /// <summary>A feature's own state of this session, made at the first asking. Quick enough to be asked for in every frame.</summary>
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

    /// <summary>The state that was asked for last, and whose it is: mostly the same one is asked for again.</summary>
    private static class Latest<T> where T : class
    {
        public static Account? Account;
        public static T? State;
    }

    public bool HasPrivilege(Privilege.Flags flag) => (Privileges >> (int)flag & 1) != 0;

    /// <summary>In the harbour premium ends to the frame; a battle that began with it keeps it.</summary>
    public bool IsPremium(int? minLevel = null)
    {
        if (PremiumLevel < minLevel)
            return false;
        return IsInHarbour ? RealtimeConnection.Instance?.Frame.Id < PremiumExpiresAt : PremiumExpiresAt != 0;
    }
}
