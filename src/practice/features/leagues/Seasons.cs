using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>
/// Begins and ends the player's seasons by the clock. A season ends even during a battle; its rewards are given in the harbour, before the next
/// season begins.
/// </summary>
[HubOrder(HubStep.Seasons)]
public sealed class Seasons : Feature
{
    private DateTimeOffset m_nextCheck;

    private SeasonState State => Account.Get<SeasonState>();

    private ProfileState Profile => Account.Get<ProfileState>();

    /// <summary>
    /// Whether the clock was set back to a time at which the player was still in the season before, and so seems wrong. Then the present season goes on, but for a day
    /// at most: the clock may have been ahead for weeks.
    /// </summary>
    private bool IsClockBehind => UtcNow.ToUnixTimeSeconds() < Account.Get<PreviousSeasonState>().PlayedUntil && UtcNow < Account.Get<ClockState>().SetBackTo.AddDays(1);

    private bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.SEASONS, (int)CaptainCurve.CaptainLevel(Profile.Xp));

    protected internal override void EnterHub()
    {
        ResumeSeason();
        EndSeason();
        GiveRewards();
        StartSeason();
        SendSeason();
    }

    protected internal override void Step()
    {
        if (!IsDue(ref m_nextCheck, TimeSpan.FromSeconds(1)))
            return;
        var hasResumed = ResumeSeason();
        EndSeason();
        if (!Session.IsInHarbour || Session.IsQueued)
            return;
        GiveRewards();
        if (StartSeason() || hasResumed)
            SendSeason();
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        if (match.Rules.match_type == MatchType.Type.RANKED)
            State.Battles++;
    }

    /// <summary>
    /// Returns the player to the season before the present one if the clock was ahead and shows that season's time again: with its battles, and with the infamy that
    /// its end took. Returns false if that isn't so.
    /// </summary>
    private bool ResumeSeason()
    {
        var (state, before) = (State, Account.Get<PreviousSeasonState>());
        if (before.Season is not { } previous || GameDates.SeasonAt(UtcNow)?.Number != previous.Season || IsClockBehind)
            return false;
        if (previous.FinalInfamy > Leagues.TopLeagueMinInfamy)
            Profile.Infamy += previous.FinalInfamy - Leagues.TopLeagueMinInfamy;
        (state.Season, state.Tier, state.Battles, state.LastInfamy) = (previous.Season, previous.Tier, previous.Battles, previous.LastInfamy);
        // Its reward is given only once.
        state.IsSettled = previous.IsSettled && HasEarnedReward(previous);
        (state.FinalInfamy, before.Season) = (null, null);
        return true;
    }

    /// <summary>Ends a season that is over: keeps its final infamy, and resets infamy above the top league's threshold.</summary>
    private void EndSeason()
    {
        if (State.FinalInfamy != null || GameDates.FindSeason((int)State.Season) is not { } season || UtcNow < season.End)
            return;
        State.FinalInfamy = Profile.Infamy ?? 0;
        if (Profile.Infamy > Leagues.TopLeagueMinInfamy)
            Profile.Infamy = Leagues.TopLeagueMinInfamy;
    }

    /// <summary>Gives the rewards of a season that has ended, unless that was done, and sends the client the page about it.</summary>
    private void GiveRewards()
    {
        if (State is not { FinalInfamy: { } infamy, IsSettled: false } state)
            return;
        state.IsSettled = true;
        var season = GameDates.FindSeason((int)state.Season)!;
        var league = Leagues.LeagueOfTier(state.Tier);
        var rank = World.SeasonRanking(season, league, season.End).TakeWhile(captain => captain.InfamyAt(season.End) > infamy).Count() + 1;
        var isEligible = HasEarnedReward(state);
        var items = new List<uint>();
        if (isEligible)
        {
            foreach (var bundle in LeagueRewardRow.BundlesFor(state.Season, state.Tier, (uint)rank))
            {
                foreach (var price in bundle.Resources)
                    Get<Wallet>().Add(price.Type, price.Value);
                items.AddRange(bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)?.ID).OfType<uint>());
            }
        }
        RaiseBadge();
        // The balances are sent first, since the client shows how they grow from the previous ones.
        Get<Wallet>().EnterHub();
        Send(new SeasonReward
        {
            season_id = state.Season,
            league_id = league,
            reward = new OpenResult(),
            final_infamy = infamy,
            final_ranking = (uint)rank,
            previous_tier = state.Tier,
            is_eligible_for_reward = isEligible,
        });
        if (items.Count > 0)
            Get<PlayerInventory>().Give(items);
    }

    /// <summary>Whether the player fought enough ranked battles in a season for its reward.</summary>
    private static bool HasEarnedReward(SeasonState state) => state.Battles >= StaticData.GetConfigInt("SEASON_REWARDS_RANKED_REQUIREMENT");

    /// <summary>Raises the badge beside the captain's name to the level that the season points allow.</summary>
    private void RaiseBadge()
    {
        var points = Get<Wallet>()[ResourceType.Type.SEASON_POINT];
        Profile.Badge = Math.Max(Profile.Badge, StaticData.BadgeLevels.Where(row => row.MinSeasonPoints <= points).Max(row => row.BadgeLevel));
    }

    /// <summary>
    /// Starts the present season for the player. Returns false if it was started before, or there is none. In the hours between two seasons only newcomers start the
    /// one that is over, to have a page to look at; they take no part in it.
    /// </summary>
    private bool StartSeason()
    {
        if (!IsUnlocked || GameDates.SeasonAt(UtcNow) is not { } season || season.Number == State.Season || season.End <= UtcNow && State.Season != 0 || IsClockBehind)
            return false;
        var infamy = Profile.Infamy ?? 0;
        var state = State;
        var before = Account.Get<PreviousSeasonState>();
        (before.Season, before.PlayedUntil) = state.Season == 0 ? (null, 0) : (state.Copy(), Account.Get<ClockState>().PlayedBefore);
        state.LastInfamy = state.FinalInfamy;
        (state.Season, state.Tier, state.Battles) = (season.Number, Leagues.TierOf(infamy).TierID, 0);
        state.IsSettled = season.End <= UtcNow;
        state.FinalInfamy = state.IsSettled ? infamy : null;
        return true;
    }

    private void SendSeason()
    {
        if (GameDates.FindSeason((int)State.Season) is not { } season)
            return;
        Send(new ActiveSeason
        {
            season_id = season.Number,
            league_id = Leagues.LeagueOfTier(State.Tier),
            league_tier = State.Tier,
            // The season began before the map's frame 0, so the number is negative and wraps around.
            start_time = unchecked((uint)(int)(Session.Frame + (season.Start - UtcNow).TotalSeconds * Frames.PerSecond)),
            end_time = Session.FrameAt(season.End),
        });
    }
}
