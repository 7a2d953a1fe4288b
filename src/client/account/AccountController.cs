/*
 * Copies account messages from the server into the state that hangs on Account.Current, partly
 * through Captain, PlayerName, KnownPlayers and ZorthResources. OnCreate begins the account and
 * then registers the handlers; most of them store values first and then raise the matching change
 * event. OnUpdate ends premium time between messages by comparing server frames. CheckName and
 * SetName only send requests, whose replies come back through the two static events.
 */
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>Updates the account with what the server sends, from the login to the session's end.</summary>
[UpdateOrder(UpdateOrders.Account)]
public sealed class AccountController : SingletonPersistentBehaviour<AccountController>
{
    /// <summary>Raised with the reply to <see cref="CheckName"/>.</summary>
    public static readonly ZorthEvent<UserNameAvailability> OnNameChecked = new();
    /// <summary>Raised with the reply to <see cref="SetName(string)"/>.</summary>
    public static readonly ZorthEvent<SetNameResult> OnNameSet = new();

    protected override void OnCreate()
    {
        // If AwakeBase returns false, this instance neither begins an account nor listens to
        // messages.
        if (!AwakeBase())
            return;
        // Comes before the listeners, because their handlers write into Account.Current.
        Account.Begin();
        this.Listen<Self>(OnSelf);
        this.Listen<Resources>(OnResources);
        this.Listen<Infamy>(OnInfamy);
        this.Listen<BadgeChanged>(OnBadge);
        this.Listen<CaptainLevel>(OnCaptainLevel);
        this.Listen<CaptainLevelUp>(OnCaptainLevelUp);
        this.Listen<UserNameSuggestion>(OnUserNameSuggestion);
        this.Listen<UserNameAvailability>(OnNameChecked.Invoke);
        this.Listen<SetNameResult>(OnNameSet.Invoke);
        this.Listen<PremiumExpirationChanged>(OnPremiumExpirationChanged);
        this.Listen<PremiumLevelChanged>(OnPremiumLevelChanged);
        this.Listen<Calendar>(OnCalendar);
    }

    protected override void OnUpdate()
    {
        var account = Account.Current;
        // Without a connection the comparison with null is false, so this returns. With an expiry
        // at frame 5000, frame 4999 returns and frame 5000 goes on. An expiry reached outside the
        // harbour is handled on the first update back in it.
        if (!account.IsInHarbour || account.PremiumExpiresAt == 0 || !(RealtimeConnection.Instance?.Frame.Id >= account.PremiumExpiresAt))
            return;
        // Zero means that no expiry is pending. It is set before the event, so listeners see the
        // ended state and the next update doesn't raise the event again.
        account.PremiumExpiresAt = 0;
        account.OnPremiumChanged.Invoke();
    }

    private static void OnSelf(Self msg)
    {
        PlayerName.Name = msg.username;
        PlayerName.Tag = msg.player_tag;
        KnownPlayers.KnownUserNames[msg.client_id] = msg.username;
        // A rating missing from the message becomes null, which keeps "unknown" apart from a real
        // rating of 0.
        Captain.Infamy = msg.infamySpecified ? msg.infamy : null;
        Captain.Country = msg.country;
        Captain.Badge = msg.badge;
        Captain.XP = msg.xp;
        // Here the level is computed from the experience, while SetLevel takes both from the
        // message. The setter also turns on Captain.IsKnown.
        Captain.Level = CaptainCurve.CaptainLevel(msg.xp);

        var account = Account.Current;
        account.Privileges = msg.privileges;
        account.PremiumExpiresAt = msg.premium_expires_at;
        account.PremiumIsAutoRenew = msg.premium_auto_renews;
        account.PremiumLevel = msg.premium_level;
        // DailyMatches reads these counts and times: it takes -1 as unknown, and restarts the
        // casual and free-for-all counts after a day.
        account.CasualMatchesCount = (int)msg.casual_match_count;
        account.RankedMatchesCount = (int)msg.ranked_match_count;
        account.FFAMatchesCount = (int)msg.ffa_match_count;
        account.CasualLastPlayedTimeSec = (int)msg.casual_match_last_play_time;
        account.RankedLastPlayedTimeSec = (int)msg.ranked_match_last_play_time;
        account.FFALastPlayedTimeSec = (int)msg.ffa_match_last_play_time;
        Log.Info($"Premium Expires At : {account.PremiumExpiresAt} | Listeners : {account.OnPremiumChanged.HasListeners}");
        account.OnPremiumChanged.Invoke();
    }

    private static void OnResources(Resources msg)
    {
        // The three lists run in parallel, so the shortest sets the count: with 3 types, 3 totals
        // and 2 free amounts, two balances are set and the third stays as it was.
        var count = Math.Min(msg.types.Count, Math.Min(msg.total_amounts.Count, msg.free_amounts.Count));
        for (var i = 0; i < count; i++)
            ZorthResources.Set(msg.types[i], msg.total_amounts[i], msg.free_amounts[i]);
    }

    private static void OnInfamy(Infamy msg)
    {
        Captain.Infamy = msg.value;
        Captain.OnInfamyChanged.Invoke();
    }

    private static void OnBadge(BadgeChanged msg)
    {
        Captain.Badge = msg.badge_id;
        Captain.OnBadgeChanged.Invoke();
    }

    private static void OnCaptainLevel(CaptainLevel msg) => SetLevel(msg.level, msg.xp);

    private static void OnCaptainLevelUp(CaptainLevelUp msg) => SetLevel(msg.level, msg.xp);

    /// <summary>
    /// Stores both values before the event, so that listeners never see a new level with old
    /// experience.
    /// </summary>
    private static void SetLevel(uint level, uint xp)
    {
        (Captain.Level, Captain.XP) = (level, xp);
        Captain.OnCaptainLevelChanged.Invoke();
    }

    /// <summary>Asks the server whether a name is free. The reply comes with <see cref="OnNameChecked"/>.</summary>
    public static void CheckName(string name) => RealtimeConnection.Send(new CheckUserNameAvailability { user_name = name });

    /// <summary>Asks the server to give the player a name. The reply comes with <see cref="OnNameSet"/>.</summary>
    public static void SetName(string name) => RealtimeConnection.Send(new SetName { name = name });

    /// <summary>Asks for a name, with the player's identity, which is required in China. That goes to the server only: it is neither stored nor logged here.</summary>
    public static void SetName(string name, string realName, string identityCardNumber, string mobilePhoneNumber) =>
        RealtimeConnection.Send(new SetName { name = name, real_name = realName, identity_card_number = identityCardNumber, mobile_phone_number = mobilePhoneNumber });

    /// <summary>
    /// Raises no event; PlayerName.Guess reads the suggestion when it is called.
    /// </summary>
    private static void OnUserNameSuggestion(UserNameSuggestion msg) => PlayerName.SuggestedName = msg.name;

    private static void OnCalendar(Calendar msg)
    {
        // The time is optional: without it the earlier ServerTime stays, but the new day is still
        // announced.
        if (msg.unix_epochSpecified)
            Account.Current.ServerTime = (long)msg.unix_epoch;
        Account.Current.OnNewDay.Invoke();
    }

    private static void OnPremiumExpirationChanged(PremiumExpirationChanged msg)
    {
        (Account.Current.PremiumExpiresAt, Account.Current.PremiumIsAutoRenew) = (msg.expiration, msg.auto_renews);
        Account.Current.OnPremiumChanged.Invoke();
    }

    /// <summary>
    /// Changes the level only; the expiry and the renewal flag keep their values.
    /// </summary>
    private static void OnPremiumLevelChanged(PremiumLevelChanged msg)
    {
        Account.Current.PremiumLevel = msg.premium_level;
        Account.Current.OnPremiumChanged.Invoke();
    }
}
