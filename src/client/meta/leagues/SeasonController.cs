using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Keeps the current season and the result of the last one, and opens the dialogs for them in the right order.</summary>
public sealed class SeasonController : SingletonBehaviour<SeasonController>
{
    private const string SeenKey = "seasons.seen";

    /// <summary>The result that the player hasn't seen yet: the number of ranked battles, a blank, and the message.</summary>
    private const string ResultKey = "seasons.result";

    /// <summary>How long the server needs for the result after the end of a season.</summary>
    private const int SecondsToResult = 1800;

    private SeasonReward? m_seasonReward;
    private int m_rankedMatches;
    private bool m_hasBeenInitialized;

    public ActiveSeason? ActiveSeason { get; private set; }

    /// <summary>The player's tier in the current season; null if there is none.</summary>
    public static LeagueTierRow? OwnTier => Instance?.ActiveSeason is { } season ? TierOf(season.league_tier) : null;

    /// <summary>The id of the last season that the player has seen.</summary>
    public static int SeenSeasonPopup
    {
        get => ZorthPrefs.GetInt(SeenKey, 0);
        set => ZorthPrefs.SetInt(SeenKey, value);
    }

    public static LeagueTierRow? TierOf(uint id) => StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == id);

    /// <summary>A tier's name: that of the league with the number of the division.</summary>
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

    /// <summary>Adds a notification for the season's result, half an hour after its end.</summary>
    private void OnGatherReminders()
    {
        if (ActiveSeason is not { } season || RealtimeConnection.Instance is not { } connection || !ZorthOptions.GetBool("notifications.seasons"))
            return;
        var seconds = Math.Ceiling(connection.SecondsTo(season.end_time)) + SecondsToResult;
        LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_SEASON_ENDED"), GameTime.LocalNow.DateTime.AddSeconds(seconds));
    }

    /// <summary>Opens the dialogs for what the server sent on arrival, once the harbour is shown.</summary>
    private IEnumerator ShowWhenReady()
    {
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        if (ActiveSeason is { } season && IsNews(season))
            ShowActiveSeasonDialog();
        if (m_seasonReward == null)
            RestoreResult();
        if (m_seasonReward is { } reward)
            SeasonRewardDialog.Create(reward, m_rankedMatches).ShowInTurn();
        m_hasBeenInitialized = true;
    }

    private void OnActiveSeason(ActiveSeason message)
    {
        ActiveSeason = message;
        Captain.Season = (message.league_tier, message.end_time);
        // A machine's clock that was ahead has shown later ones.
        SeenSeasonPopup = Math.Min(SeenSeasonPopup, (int)message.season_id);
        if (m_hasBeenInitialized && IsNews(message))
            ShowActiveSeasonDialog();
        ForgetOldBattles(message);
        Captain.OnSeasonChanged.Invoke();
    }

    private void OnSeasonReward(SeasonReward message)
    {
        // The number of battles is remembered, since the new season resets it.
        (m_seasonReward, m_rankedMatches) = (message, Math.Max(Account.Current.RankedMatchesCount, 0));
        ZorthPrefs.SetString(ResultKey, $"{m_rankedMatches} {Convert.ToBase64String(Serializer.ToBytes(message))}");
        if (m_hasBeenInitialized)
            SeasonRewardDialog.Create(message, m_rankedMatches).ShowInTurn();
    }

    /// <summary>Whether the player hasn't seen a season yet. One that is over is no news any more: the next begins in some hours.</summary>
    public static bool IsNews(ActiveSeason season) => season.season_id > SeenSeasonPopup && RealtimeConnection.Instance?.SecondsTo(season.end_time) is not < 0;

    /// <summary>Reads the result that was told before the game was closed, if the player hasn't seen it.</summary>
    private void RestoreResult()
    {
        if (ZorthPrefs.GetString(ResultKey).Split(' ') is not [var matches, var message])
            return;
        try
        {
            (m_rankedMatches, m_seasonReward) = (int.Parse(matches, CultureInfo.InvariantCulture), Serializer.Parse<SeasonReward>(Convert.FromBase64String(message)));
        }
        catch (Exception e) when (e is FormatException or OverflowException or ProtocolException)
        {
            MarkResultSeen();
        }
    }

    /// <summary>Has the season's result not shown again.</summary>
    public static void MarkResultSeen() => ZorthPrefs.DeleteKey(ResultKey);

    /// <summary>Requests the latest battles, so that the number of ranked battles is up to date.</summary>
    public static void AskForBattles() => RealtimeConnection.Send(new GetBattleHistory { page = 0 });

    /// <summary>Resets the number of ranked battles if the last one was before this season.</summary>
    private static void ForgetOldBattles(ActiveSeason season)
    {
        var me = Account.Current;
        var start = me.ServerTime + (long)(RealtimeConnection.Instance?.SecondsTo(season.start_time) ?? 0);
        if (me.RankedLastPlayedTimeSec < start)
            (me.RankedMatchesCount, me.RankedLastPlayedTimeSec) = (0, me.ServerTime);
    }

    /// <summary>
    /// Opens the dialog for the current season. If the last season's result is open, it comes after that. Players who are new to seasons or to the
    /// top league also get an explanation.
    /// </summary>
    public void ShowActiveSeasonDialog()
    {
        if (ActiveSeason is not { } season || DialogManager.Instance is not { } dialogs || DialogAssets.Instance is not { } assets)
            return;
        foreach (var waiting in new[] { assets.NewSeasonDialog, assets.WelcomeToTopLeagueDialog, assets.IntroducingSeasonsDialog })
        {
            waiting?.Require<Dialog>().Pop();
        }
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
        // The last one is shown on top.
        if (isWelcome)
            WelcomeToTopLeagueDialog.Create().ShowInTurn();
        NewSeasonDialog.Create(season).ShowInTurn();
        if (isFirst)
            IntroducingSeasonsDialog.Create().ShowInTurn();
    }
}
