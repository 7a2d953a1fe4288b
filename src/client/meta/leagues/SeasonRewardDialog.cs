/*
 * Turns a season's result into a dialog that is revealed step by step. Create runs Prepare, which
 * works out the old and new tier, the prizes and m_climb, the steps in which the season points
 * rise. OnEnable then plays AnimateRewards, or calls ShowAll if the animation has begun before or
 * the player isn't eligible. Both ways end with ShowClimb at the end of the last step. Seen
 * deletes the stored result, and OnDisable stops the counting sound.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Shows the player's result of a season: rank, new league, rewards, and the progress to the next badge.</summary>
public sealed class SeasonRewardDialog : Dialog
{
    private const string ResultPromotion = "MT_SEASON_END_RESULTS_PROMOTED";
    private const string ResultPromotionNoDivision = "MT_SEASON_END_RESULTS_PROMOTED_NO_DIVISION";
    private const string ResultDemotion = "MT_SEASON_END_RESULTS_DEMOTED";
    private const string ResultStay = "MT_SEASON_END_RESULTS_STAY";
    private const string Title = "MT_SEASON_END_RESULTS_TITLE";
    private const string TitleNoDivision = "MT_SEASON_END_RESULTS_TITLE_NO_DIVISION";
    private const string TitleRewards = "BATTLE_RESULTS_REWARDS";
    private const string TitleIneligibleRewards = "BATTLE_RESULTS_INELIGIBLE_REWARDS";

    [Bound] private TextLocalizer m_leaderboardTitle = null!;
    [Bound] private TextLocalizer m_leaderboardDescription = null!;
    [Bound] private LeagueIcon m_headerLeagueIcon = null!;
    [Bound] private TextLocalizer m_rank = null!;
    [Bound] private TextLocalizer m_rewardsTitle = null!;
    [Bound] private PrizeList m_prizes = null!;
    [Bound] private ControlGroup m_prizesLook = null!;
    [Bound] private SceneObject m_cross = null!;
    [Bound] private SceneObject m_rankGroup = null!;
    [Bound] private SceneObject m_rewardsGroup = null!;
    [Bound] private SceneObject m_seasonPointsGroup = null!;
    [Bound] private Attributebar m_seasonPointsBar = null!;
    [Bound] private Image m_currentBadge = null!;
    [Bound] private Image m_nextBadge = null!;
    [Bound] private List<Label> m_badgeLevels = [];
    [Bound] private Image m_rays = null!;
    [Bound] private SceneObject m_feast = null!;
    /// <summary>
    /// Must have at least one step once Prepare has run, as the first and the last are read without
    /// a check.
    /// </summary>
    private List<BadgeClimb> m_climb = [];
    /// <summary>
    /// True from the start for a player who isn't eligible, and otherwise once the animation has
    /// begun.
    /// </summary>
    private bool m_skipsAnimation;

    public uint SeasonId { get; private set; }

    /// <param name="rankedMatches">The number of the player's ranked battles in that season.</param>
    public static SeasonRewardDialog Create(SeasonReward reward, int rankedMatches)
    {
        var dialog = GetInstance<SeasonRewardDialog>(DialogAssets.Require(nameof(SeasonRewardDialog)));
        dialog.Prepare(reward, rankedMatches);
        return dialog;
    }

    private void Prepare(SeasonReward reward, int rankedMatches)
    {
        SeasonId = reward.season_id;
        LeaderboardsController.AskForLeague(reward.league_id, reward.season_id);
        var lowest = StaticData.LeagueTiers.MinBy(tier => tier.MinInfamy)!;
        // The old tier comes from its id, the new one from the final infamy. Either falls back to
        // the lowest tier if no row is found.
        var before = SeasonController.TierOf(reward.previous_tier) ?? lowest;
        var now = LeagueTierRow.ForInfamy(reward.final_infamy) ?? lowest;
        ShowLeague(before, now, reward.final_ranking);
        m_rank.SetArguments(reward.final_ranking);

        var isEligible = reward.is_eligible_for_reward;
        // The prizes are those of the tier before the result, not of the one to which the player
        // moves.
        var bundles = LeagueRewardRow.BundlesFor(reward.season_id, before.TierID, reward.final_ranking);
        m_prizes.Show(bundles);
        m_prizesLook.Opacity = isEligible ? 1 : 0.4f;
        m_cross.Active = !isEligible;
        if (isEligible)
            m_rewardsTitle.SetTextAndArguments(TitleRewards);
        else
            m_rewardsTitle.SetTextAndArguments(TitleIneligibleRewards, rankedMatches, StaticData.GetConfigInt("SEASON_REWARDS_RANKED_REQUIREMENT"));

        // The balance already contains the reward.
        var points = isEligible ? PrizeList.Sum(bundles).Where(price => price.Type == ResourceType.Type.SEASON_POINT).Sum(price => price.Value) : 0;
        // Takes the reward off to find where the count begins: a balance of 130 with 50 points
        // gained starts at 80. The limit of 0 covers a balance smaller than the reward.
        m_climb = BadgeClimb.Of(Math.Max(ZorthResources.Get(ResourceType.Type.SEASON_POINT) - points, 0), points, StaticData.BadgeLevels);
        foreach (var level in m_badgeLevels)
            level.Text = $"{Captain.Level}";
        m_skipsAnimation = !isEligible;
        ShowClimb(m_climb[0], m_climb[0].From);
    }

    private void ShowLeague(LeagueTierRow before, LeagueTierRow now, uint rank)
    {
        static LocalizedText Name(LeagueTierRow tier) => new(tier.Name);
        static string Division(LeagueTierRow tier) => tier.TierNumber is { } division ? StringUtils.ToRomanNumeral(division) : "";
        m_headerLeagueIcon.Prepare(before, showGlow: true);
        m_leaderboardTitle.SetTextAndArguments(before.TierNumber == null ? TitleNoDivision : Title, Name(before), Division(before));
        // Compares the minimum infamy and not the ids, which fall as tiers rise. From 1000 to 1500
        // the result is positive, a promotion; equal values mean that the player stays.
        var change = now.MinInfamy.CompareTo(before.MinInfamy);
        m_leaderboardDescription.SetTextAndArguments(change > 0 ? now.TierNumber == null ? ResultPromotionNoDivision : ResultPromotion : change < 0 ? ResultDemotion : ResultStay,
            rank, Name(now), Division(now));
        m_rays.Object.Active = change >= 0;
        m_rays.Colour = change > 0 ? Colour.White : new Colour(1, 1, 1, 0.4f);
        m_feast.Active = change > 0;
    }

    protected override void OnEnable()
    {
        if (SeasonId == 0)
            return;
        if (m_skipsAnimation)
            ShowAll();
        else
            StartRoutine(AnimateRewards());
    }

    /// <summary>
    /// Until this runs, SeasonController can restore the result from the preferences at the next
    /// start.
    /// </summary>
    public override void Seen() => SeasonController.MarkResultSeen();

    private void ShowAll()
    {
        m_rankGroup.Active = m_rewardsGroup.Active = m_seasonPointsGroup.Active = true;
        ShowClimb(m_climb[^1], m_climb[^1].To);
    }

    private void ShowClimb(BadgeClimb climb, int balance)
    {
        m_currentBadge.Sprite = SceneAssets.GetOrDefault<Sprite>(AssetPaths.CaptainIcons + climb.Badge.Icon);
        m_nextBadge.Sprite = SceneAssets.GetOrDefault<Sprite>(AssetPaths.CaptainIcons + climb.Next.Icon);
        // The top badge has no next goal, so the balance is its own maximum and stands alone.
        // Other badges show it against climb.Last.
        if (climb.IsTop)
            m_seasonPointsBar.SetValues(balance, 0, balance, 0, "{0}");
        else
            m_seasonPointsBar.SetValues(balance, 0, climb.Last, climb.Badge.MinSeasonPoints, "{0} / {2}");
    }

    private IEnumerator AnimateRewards()
    {
        WaitForSecondsResultsScreen.timeScale = 1;
        // Set at the start, so that a dialog disabled midway shows the whole result when it is
        // enabled again.
        m_skipsAnimation = true;
        foreach (var group in new[] { m_rankGroup, m_rewardsGroup, m_seasonPointsGroup })
            group.Active = false;
        foreach (var group in new[] { m_rankGroup, m_rewardsGroup, m_seasonPointsGroup })
        {
            yield return new WaitForSecondsResultsScreen(0.5f);
            group.Active = true;
        }
        foreach (var climb in m_climb)
        {
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent);
            // Each step takes about a second, whatever its size. From 80 to 130, a share of 0.5
            // shows 80 + 25 = 105.
            for (var share = 0f; share < 1; share += GameTime.Delta)
            {
                ShowClimb(climb, climb.From + (int)((climb.To - climb.From) * share));
                yield return Wait.EndOfFrame;
            }
            // The loop ends before a share of 1 is drawn, so the exact end is set here.
            ShowClimb(climb, climb.To);
        }
        StopCounter();
    }

    private static void StopCounter() => AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent, SoundAction.StopAll);

    /// <summary>
    /// Closing during the count may keep the routine from reaching its own call.
    /// </summary>
    protected override void OnDisable() => StopCounter();

    public void OkClicked() => Close();
}
