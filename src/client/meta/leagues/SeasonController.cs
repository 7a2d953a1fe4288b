using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Knows the season that runs and the result of the last one, and shows their dialogs in order.</summary>
public sealed class SeasonController : SingletonBehaviour<SeasonController>
{
    private const string SeenKey = "seasons.seen";
    private const int SecondsToResult = 1800;

    private SeasonReward? m_seasonReward;
    private int m_rankedMatches;
    private bool m_hasBeenInitialized;

    public ActiveSeason? ActiveSeason { get; private set; }

    /// <summary>The player's tier in the season that runs.</summary>
    public static LeagueTierRow? OwnTier => Instance?.ActiveSeason is { } season ? TierOf(season.league_tier) : null;

    /// <summary>The last season that was shown as a new one.</summary>
    public static int SeenSeasonPopup
    {
        get => ZorthPrefs.GetInt(SeenKey, 0);
        set => ZorthPrefs.SetInt(SeenKey, value);
    }

    public static LeagueTierRow? TierOf(uint id) => StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == id);

    /// <summary>The league's name with the division's number.</summary>
    public static string NameOf(LeagueTierRow tier)
    {
        var name = Localization.Instance.Get(tier.Name);
        return tier.TierNumber is { } division ? $"{name} {StringUtils.ToRomanNumeral(division)}" : name;
    }

    [Door("season")]
    private static void Open()
    {
        if (Instance?.ActiveSeason is { } season)
            NewSeasonDialog.Create(season).Show();
        else
            FeatureLockedDialog.Create().PrepareSeasons().Show();
    }

    protected override void OnStart()
    {
        this.Listen<ActiveSeason>(OnActiveSeason);
        this.Listen<SeasonReward>(OnSeasonReward);
        this.Listen(LocalNotifications.OnGather, OnGatherReminders);
        StartRoutine(ShowWhenReady());
    }

    /// <summary>The result takes the server a while, so the player is called half an hour after the end.</summary>
    private void OnGatherReminders()
    {
        if (ActiveSeason is not { } season || RealtimeConnection.Instance is not { } connection || !ZorthOptions.GetBool("notifications.seasons"))
            return;
        var seconds = Math.Ceiling(connection.SecondsTo(season.end_time)) + SecondsToResult;
        LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_SEASON_ENDED"), GameTime.LocalNow.DateTime.AddSeconds(seconds));
    }

    /// <summary>What came with the harbour is shown once it can be seen.</summary>
    private IEnumerator ShowWhenReady()
    {
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        if (ActiveSeason is { } season && season.season_id > SeenSeasonPopup)
            ShowActiveSeasonDialog();
        if (m_seasonReward is { } reward)
            SeasonRewardDialog.Create(reward, m_rankedMatches).ShowInTurn();
        m_hasBeenInitialized = true;
    }

    private void OnActiveSeason(ActiveSeason message)
    {
        ActiveSeason = message;
        Captain.Season = (message.league_tier, message.end_time);
        if (m_hasBeenInitialized && message.season_id > SeenSeasonPopup)
            ShowActiveSeasonDialog();
        ForgetOldBattles(message);
        Captain.OnSeasonChanged.Invoke();
    }

    private void OnSeasonReward(SeasonReward message)
    {
        // With the new season the count begins anew.
        (m_seasonReward, m_rankedMatches) = (message, Math.Max(Account.Current.RankedMatchesCount, 0));
        if (m_hasBeenInitialized)
            SeasonRewardDialog.Create(message, m_rankedMatches).ShowInTurn();
    }

    /// <summary>Who looks at the season hears of its latest battles too.</summary>
    public static void AskForBattles() => RealtimeConnection.Send(new GetBattleHistory { page = 0 });

    /// <summary>Ranked battles count for their own season only.</summary>
    private static void ForgetOldBattles(ActiveSeason season)
    {
        var me = Account.Current;
        var start = me.ServerTime + (long)(RealtimeConnection.Instance?.SecondsTo(season.start_time) ?? 0);
        if (me.RankedLastPlayedTimeSec < start)
            (me.RankedMatchesCount, me.RankedLastPlayedTimeSec) = (0, me.ServerTime);
    }

    /// <summary>Shows the season, after its result if that is on screen, with a word of welcome for whom it is news.</summary>
    public void ShowActiveSeasonDialog()
    {
        if (ActiveSeason is not { } season || DialogManager.Instance is not { } dialogs || DialogAssets.Instance is not { } assets)
            return;
        foreach (var waiting in new[] { assets.NewSeasonDialog, assets.WelcomeToTopLeagueDialog, assets.IntroducingSeasonsDialog })
        {
            waiting?.Require<Dialog>().Pop();
        }
        // Showing the season marks it as seen, so ask before.
        var isWelcome = SeenSeasonPopup < season.season_id && TierOf(season.league_tier) is { TierNumber: null };
        var isFirst = SeenSeasonPopup == 0;
        if (dialogs.TopMostDialog is SeasonRewardDialog)
        {
            var place = assets.SeasonRewardDialog is { } template ? dialogs.DialogIndex(template) : -1;
            if (place < 0)
                place = dialogs.DialogsInStack - 1;
            dialogs.InsertDialog(place, NewSeasonDialog.Create(season));
            if (isWelcome)
                dialogs.InsertDialog(place, WelcomeToTopLeagueDialog.Create());
            return;
        }
        // The last one lies on top.
        if (isWelcome)
            WelcomeToTopLeagueDialog.Create().ShowInTurn();
        NewSeasonDialog.Create(season).ShowInTurn();
        if (isFirst)
            IntroducingSeasonsDialog.Create().ShowInTurn();
    }
}
