using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Guilds;

/// <summary>The screen with the guild's pages. Also decides which of them have a badge because there is something new.</summary>
public sealed class GuildUI : Behaviour
{
    private const string LatestJoinRequest = "guilds.latest_join_request";
    private const string SeenBoosts = "guilds.claimable_boosts";
    private const string SeenFreeBoost = "guilds.free_boost_claimable";

    [Bound] private SceneObject m_guildInfoView = null!;
    [Bound] private SceneObject m_questsView = null!;
    [Bound] private SceneObject m_boostsView = null!;
    [Bound] private SceneObject m_raffleView = null!;
    [Bound] private SceneObject m_rivalryView = null!;
    [Bound] private SceneObject m_guildNotificationIcon = null!;
    [Bound] private SceneObject m_questsNotificationIcon = null!;
    [Bound] private SceneObject m_boostsNotificationIcon = null!;
    [Bound] private SceneObject m_raffleNotificationIcon = null!;
    [Bound] private SceneObject m_rivalryNotificationIcon = null!;

    /// <summary>Raised when the player has seen what a badge was about.</summary>
    public static readonly ZorthEvent OnNewsSeen = new();
    private Routine? m_freeBoostWait;

    private sealed class Seen
    {
        public bool Raffle;
    }

    /// <summary>Calls a function whenever one of the badges may change.</summary>
    public static void FollowNews(Behaviour who, Action refresh)
    {
        who.Listen(QuestsController.OnChanged, refresh);
        who.Listen(QuestsController.OnQuestChanged, _ => refresh());
        who.Listen(QuestsController.OnQuestBoostsChanged, refresh);
        who.Listen(GroupController.OnGroupJoined, _ => refresh());
        who.Listen(GroupController.OnGroupLeft, _ => refresh());
        who.Listen(GroupController.OnGroupChanged, _ => refresh());
        who.Listen(RivalryController.OnRivalryLeaderboard, refresh);
        who.Listen(ZorthResources.OnChanged, _ => refresh());
        who.Listen(RaffleController.OnRaffleChanged, refresh);
        who.Listen(OnNewsSeen, refresh);
    }

    private static void Show(Func<GuildUI, SceneObject> page)
    {
        if (!StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareGuilds().Show();
            return;
        }
        DialogManager.Instance?.PopAllDialogs();
        if (Scenes.FindOne<GuildUI>(true) is not { } ui)
            return;
        // Called only once: as soon as a page is shown its badge is gone, and the result would be another.
        var chosen = page(ui);
        foreach (var other in (SceneObject[])[ui.m_guildInfoView, ui.m_questsView, ui.m_boostsView, ui.m_raffleView, ui.m_rivalryView])
            other.Active = other == chosen;
        ui.Object.Active = true;
    }

    [Door("guild")]
    public static void ShowGuildInfoView() => Show(ui => ui.m_guildInfoView);

    /// <summary>Opens the page where something can be claimed, or else the one with the members.</summary>
    [Door("guild-visit")]
    private static void Visit() =>
        Show(ui => ShowQuestsNotification() ? ui.m_questsView : ShowRivalryNotification() ? ui.m_rivalryView : ShowBoostsNotification() ? ui.m_boostsView : ui.m_guildInfoView);

    [Door("guild-quests")]
    public static void ShowQuestsView() => Show(ui => ui.m_questsView);

    [Door("guild-boosts")]
    public static void ShowBoostsView() => Show(ui => ui.m_boostsView);

    [Door("raffle")]
    public static void ShowRaffleView() => Show(ui => ui.m_raffleView);

    [Door("guild-rivalry")]
    public static void ShowRivalryView() => Show(ui => ui.m_rivalryView);

    protected override void OnEnable()
    {
        FollowNews(this, Prepare);
        Prepare();
    }

    protected override void OnDisable() => m_freeBoostWait = null;

    private void Prepare()
    {
        m_guildNotificationIcon.Active = ShowGuildNotification();
        m_questsNotificationIcon.Active = ShowQuestsNotification();
        m_boostsNotificationIcon.Active = ShowBoostsNotification();
        m_raffleNotificationIcon.Active = ShowRaffleNotification();
        m_rivalryNotificationIcon.Active = ShowRivalryNotification();
        m_freeBoostWait?.Stop();
        m_freeBoostWait = WaitForFreeBoost(this, m_boostsNotificationIcon);
    }

    /// <summary>Starts a routine that shows a badge once the free boost of the day can be claimed. Null if it can be already, or without a guild.</summary>
    public static Routine? WaitForFreeBoost(Behaviour who, SceneObject badge)
    {
        if (GroupController.Instance?.GuildInfo == null || QuestsController.GuildQuestState is not { } state || QuestsController.IsFreeBoostReady)
            return null;
        IEnumerator Wait()
        {
            yield return RealtimeConnection.WaitFor(state.free_boost_frame);
            badge.Active = true;
        }
        return who.StartRoutine(Wait());
    }

    private static long NewestRequest => GroupController.Instance?.GuildInfo is { join_requests.Count: > 0 } guild ? guild.join_requests.Max(request => request.timestamp) : 0;

    /// <summary>Whether the player is an officer and hasn't seen the newest request to join.</summary>
    public static bool ShowGuildNotification() => GroupController.Instance?.GuildInfo is { join_requests.Count: > 0 } guild && guild.IsUserOfficerOrHigher(PlayedMap.PlayerID)
        && NewestRequest > long.Parse(ZorthPrefs.GetString(LatestJoinRequest, "0"), CultureInfo.InvariantCulture);

    public static bool ShowQuestsNotification() => QuestsController.GuildQuestState != null && (QuestsController.HasClaimableGuildBoards() || QuestsController.HasClaimableGuildQuests());

    /// <summary>Whether there are boosts to claim that the player hasn't seen.</summary>
    public static bool ShowBoostsNotification() => QuestsController.GuildQuestState is { } state && QuestsController.HasClaimableBoosts()
        && (state.claimable_boosts.Count > ZorthPrefs.GetInt(SeenBoosts) || QuestsController.IsFreeBoostReady != (ZorthPrefs.GetInt(SeenFreeBoost) == 1));

    public static bool ShowRivalryNotification() => GroupController.Instance?.GuildInfo != null && RivalryController.Instance?.OldGuildRivalryLeaderboard?.unclaimed_reward != null;

    /// <summary>Whether the player can pay for a draw and hasn't seen the raffle yet.</summary>
    public static bool ShowRaffleNotification() => GroupController.Instance?.GuildInfo != null && !Account.Current.Get<Seen>().Raffle && RaffleController.Raffle is { } state
        && state.raffles.Exists(raffle => RaffleController.RowOf(raffle) is var row && ZorthResources.Get(row.UseCurrency) >= row.UsePrice);

    public static bool ShowNotification() => ShowGuildNotification() || ShowQuestsNotification() || ShowBoostsNotification() || ShowRivalryNotification() || ShowRaffleNotification();

    public static void ClearGuildNotification()
    {
        if (NewestRequest == 0)
            return;
        ZorthPrefs.SetString(LatestJoinRequest, NewestRequest.ToString(CultureInfo.InvariantCulture));
        OnNewsSeen.Invoke();
    }

    public static void ClearBoostsNotification()
    {
        if (QuestsController.GuildQuestState is not { } state)
            return;
        ZorthPrefs.SetInt(SeenBoosts, state.claimable_boosts.Count);
        ZorthPrefs.SetInt(SeenFreeBoost, QuestsController.IsFreeBoostReady ? 1 : 0);
        OnNewsSeen.Invoke();
    }

    /// <summary>Hides the raffle's badge for the rest of the session.</summary>
    public static void ClearRaffleNotification()
    {
        Account.Current.Get<Seen>().Raffle = true;
        OnNewsSeen.Invoke();
    }
}
