using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>
/// Begins and ends the player's seasons by the clock, wherever the player is then. What a season brings is paid and told in the harbour,
/// before the next one is.
/// </summary>
[HubOrder(HubStep.Season)]
public sealed class Seasons : Feature
{
    private DateTimeOffset m_nextCheck;

    private SeasonState State => Account.Get<SeasonState>();

    private ProfileState Profile => Account.Get<ProfileState>();

    private bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.SEASONS, (int)CaptainCurve.CaptainLevel(Profile.Xp));

    protected internal override void EnterHub()
    {
        EndSeason();
        GiveRewards();
        StartSeason();
        SendSeason();
    }

    protected internal override void Step()
    {
        if (UtcNow < m_nextCheck)
            return;
        m_nextCheck = UtcNow.AddSeconds(1);
        EndSeason();
        if (!Session.IsInHarbour || Session.IsQueued)
            return;
        GiveRewards();
        if (StartSeason())
            SendSeason();
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        if (match.Rules.match_type == MatchType.Type.RANKED)
            State.Battles++;
    }

    /// <summary>Infamy beyond the top league's threshold is for one season.</summary>
    private void EndSeason()
    {
        if (State.FinalInfamy != null || GameDates.FindSeason((int)State.Season) is not { } season || UtcNow < season.End)
            return;
        State.FinalInfamy = Profile.Infamy ?? 0;
        if (Profile.Infamy > Leagues.Top)
            Profile.Infamy = Leagues.Top;
    }

    private void GiveRewards()
    {
        if (State is not { FinalInfamy: { } infamy, IsSettled: false } standing)
            return;
        standing.IsSettled = true;
        var season = GameDates.FindSeason((int)standing.Season)!;
        var league = Leagues.Of(standing.Tier);
        var rank = World.SeasonRanking(season, league, season.End).TakeWhile(captain => captain.InfamyAt(season.End) > infamy).Count() + 1;
        var isEligible = standing.Battles >= StaticData.GetConfigInt("SEASON_REWARDS_RANKED_REQUIREMENT");
        var things = new List<uint>();
        if (isEligible)
        {
            foreach (var bundle in LeagueRewardRow.BundlesFor(standing.Season, standing.Tier, (uint)rank))
            {
                foreach (var price in bundle.Resources)
                    Get<Wallet>().Add(price.Type, price.Value);
                things.AddRange(bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)?.ID).OfType<uint>());
            }
        }
        RaiseBadge();
        // The balances come first: the page counts from what they were before.
        Get<Wallet>().EnterHub();
        Send(new SeasonReward
        {
            season_id = standing.Season,
            league_id = league,
            reward = new OpenResult(),
            final_infamy = infamy,
            final_ranking = (uint)rank,
            previous_tier = standing.Tier,
            is_eligible_for_reward = isEligible,
        });
        if (things.Count > 0)
            Get<PlayerInventory>().Give(things);
    }

    /// <summary>Season points raise the badge beside the captain's name.</summary>
    private void RaiseBadge()
    {
        var points = Get<Wallet>()[ResourceType.Type.SEASON_POINT];
        Profile.Badge = Math.Max(Profile.Badge, StaticData.BadgeLevels.Where(row => row.MinSeasonPoints <= points).Max(row => row.BadgeLevel));
    }

    private bool StartSeason()
    {
        if (!IsUnlocked || GameDates.SeasonAt(UtcNow) is not { } season || season.Number == State.Season)
            return false;
        var infamy = Profile.Infamy ?? 0;
        var standing = State;
        standing.LastInfamy = standing.FinalInfamy;
        (standing.Season, standing.Tier, standing.Battles) = (season.Number, Leagues.TierOf(infamy).TierID, 0);
        // Who comes between two seasons has no part in the last one.
        standing.IsSettled = season.End <= UtcNow;
        standing.FinalInfamy = standing.IsSettled ? infamy : null;
        return true;
    }

    private void SendSeason()
    {
        if (GameDates.FindSeason((int)State.Season) is not { } season)
            return;
        Send(new ActiveSeason
        {
            season_id = season.Number,
            league_id = Leagues.Of(State.Tier),
            league_tier = State.Tier,
            // It began before the map did, so its frame lies below 0 and wraps.
            start_time = unchecked((uint)(int)(Session.Frame + (season.Start - UtcNow).TotalSeconds * Frames.PerSecond)),
            end_time = Session.FrameAt(season.End),
        });
    }
}
