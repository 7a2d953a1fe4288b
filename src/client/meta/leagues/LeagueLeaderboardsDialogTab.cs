/*
 * Adds the league's header, the rewards in each row and the promotion lines to the base page. On
 * enabling, the header is filled from the active season before the base class requests the data
 * and refreshes the list. That refresh calls back into PrepareEntry for the rows and then
 * Refreshed for the lines, which relies on the base having set Entries.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>The leaderboard of the player's league in the current season, with the rewards and the lines for promotion and relegation.</summary>
public sealed class LeagueLeaderboardsDialogTab : LeaderboardsDialogTab
{
    private const string Title = "MT_LEAGUE_LEADERBOARD_TITLE";
    private const string TitleNoDivision = "MT_LEAGUE_LEADERBOARD_TITLE_NO_DIVISION";
    private const string InfamyRange = "MT_INFAMY_RANGE";
    private const string InfamyLimit = "MT_INFAMY_LIMIT";
    private const string BattlesRequirement = "MT_BATTLES_REQUIREMENT";
    private const string BattlesRequirementReached = "MT_BATTLES_REQUIREMENT_REACHED";

    [Bound] private LeagueIcon m_leagueIcon = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_infamyRange = null!;
    [Bound] private TextLocalizer m_battlesRequirement = null!;
    [Bound] private Gauge m_battles = null!;
    [Bound] private CountdownTimer m_countdown = null!;
    [Bound] private SceneObject m_spacer = null!;
    /// <summary>
    /// Copies of m_spacer, kept between refreshes and reused; those not needed are hidden, not
    /// destroyed.
    /// </summary>
    private readonly List<SceneObject> m_spacers = [];

    private static ActiveSeason? Season => SeasonController.Instance?.ActiveSeason;

    protected override void OnEnable()
    {
        if (SeasonController.OwnTier is { } tier && Season is { } season)
            ShowLeague(tier, season);
        // A battle that the player has left early may end now.
        this.Listen(Captain.OnInfamyChanged, ShowBattles);
        base.OnEnable();
    }

    /// <summary>
    /// A tier that starts at 1000 below one that starts at 1500 shows the range 1000 to 1499. A
    /// tier with no other above it shows only its own minimum.
    /// </summary>
    private void ShowLeague(LeagueTierRow tier, ActiveSeason season)
    {
        m_leagueIcon.Prepare(tier);
        var name = new LocalizedText(tier.Name);
        if (tier.TierNumber is { } division)
            m_title.SetTextAndArguments(Title, name, StringUtils.ToRomanNumeral(division));
        else
            m_title.SetTextAndArguments(TitleNoDivision, name);
        m_description.TextID = tier.Description;
        // The highest tier has the lowest id.
        if (SeasonController.TierOf(tier.TierID - 1) is { } above)
            m_infamyRange.SetTextAndArguments(InfamyRange, tier.MinInfamy, above.MinInfamy - 1);
        else
            m_infamyRange.SetTextAndArguments(InfamyLimit, tier.MinInfamy);
        m_countdown.TargetFrame = season.end_time;
        ShowBattles();
    }

    private void ShowBattles()
    {
        var needed = StaticData.GetConfigInt("SEASON_REWARDS_RANKED_REQUIREMENT");
        // Limits the count to the requirement: 7 battles of 5 show as 5 of 5 with a full gauge,
        // and a negative count shows as 0.
        var done = Math.Clamp(Account.Current.RankedMatchesCount, 0, needed);
        m_battlesRequirement.SetTextAndArguments(done < needed ? BattlesRequirement : BattlesRequirementReached, done, needed);
        m_battles.Value = done / (float)needed;
    }

    protected override void RequestLeaderboardData()
    {
        if (Season is { } season)
            LeaderboardsController.AskForLeague(season.league_id, season.season_id);
    }

    /// <summary>
    /// Replaces the base call, which passes no rewards. It serves the scrolled rows and the pinned
    /// own row alike, so both show the bundles for their rank.
    /// </summary>
    protected override void PrepareEntry(ILeaderboardEntryBase row, Leaderboard.Entry entry) =>
        row.Prepare(entry, Leaderboard.Type.SEASONAL_INFAMY, Season is { } season ? LeagueRewardRow.BundlesFor(season.season_id, season.league_tier, entry.rank) : null);

    protected override void Refreshed()
    {
        var lines = SeasonController.OwnTier is { } own ? LeagueLine.Of([.. Entries.Select(entry => entry.points)], own, StaticData.LeagueTiers.Data) : [];
        // Runs over the longer of the two lists: with 1 line and 3 spacers, the first is placed
        // and the other two are hidden.
        for (var i = 0; i < Math.Max(lines.Count, m_spacers.Count); i++)
        {
            if (i == m_spacers.Count)
                m_spacers.Add(m_spacer.Copy(Scroll.Content!.Object));
            m_spacers[i].Active = i < lines.Count;
            if (i >= lines.Count)
                continue;
            m_spacers[i].Require<LeagueLeaderboardSpacer>().Prepare(lines[i]);
            m_spacers[i].MoveLast();
            // Centres the spacer on the border between two rows: with rows of 100, a spacer of 40
            // and 3 rows above, its top is at 280 and its middle at 300.
            m_spacers[i].Rect.MoveToInset(RectEdge.Top, EntryHeight * lines[i].Row - m_spacers[i].Rect.Height / 2);
        }
    }
}
