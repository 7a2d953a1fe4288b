using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>Computes the rewards of a battle, adds them to the player's account, and makes the result messages.</summary>
public static class BattlePay
{
    /// <summary>The bonus for captains with premium, as a share of the reward.</summary>
    private const float PremiumBonus = 0.5f;

    /// <summary>Pays the player for a battle, and returns everybody's result.</summary>
    public static ArenaResult Pay(Session session, Match match, Fighter player, uint? eventId = null)
    {
        var profile = session.Account.Get<ProfileState>();
        var won = match.IsWonBy(player);
        // Custom battles have no reward.
        var isPaid = match.Rules.match_type != MatchType.Type.CUSTOM && !player.HasDeserted;
        var reward = !isPaid ? default : won ? BattleReward.Victory : BattleReward.Defeat;
        var isRated = match.Rules.match_type == MatchType.Type.RANKED;
        var factor = LevelScaling.FactorAt(player.CaptainLevel) * (isRated ? RankedFactor(player) : CasualFactor(session, match, player));
        var stars = Stars(match, player);
        var result = new ArenaResult
        {
            result = match.OutcomeFor(player) switch { true => ArenaResult.Result.VICTORY, null => ArenaResult.Result.TIE, false => ArenaResult.Result.LOSS },
            winning_team = match.Winner,
            xp = reward.Xp,
            stars = (uint)stars,
        };
        var premiumBonus = player.HasPremium ? PremiumBonus : 0;
        void AddReward(ResourceType.Type type, float amount, float bonusShare = 0, bool allowOverflow = true)
        {
            // Added in one call: a reward that fills the store would leave no room for the bonus.
            var (paid, bonus) = ((int)MathF.Round(amount), (int)MathF.Round(amount * bonusShare));
            var taken = session.Get<Wallet>().AddReward(type, paid + bonus, allowOverflow);
            (paid, bonus) = (Math.Min(paid, taken), Math.Max(taken - paid, 0));
            var entry = new ArenaResult.Reward { resource_id = type, amount = (uint)paid };
            if (bonus > 0)
                entry.bonus_amount = (uint)bonus;
            result.rewards.Add(entry);
            result.resources.Add(new ArenaResult.Resource { id = (uint)type, diff = paid + bonus });
        }

        var talents = PlayerFitting.CrewTalents(session).ToList();
        var gold = reward.Gold + (isPaid && won ? session.Get<DailyBonus>().CountVictory() : 0);
        AddReward(ResourceType.Type.SC_ITEM, gold * factor * (1 + talents.Sum(talent => talent.SCItemBonus ?? 0)), premiumBonus);
        AddReward(ResourceType.Type.SC_CREW, reward.Sugar * factor * (1 + talents.Sum(talent => talent.SCCrewBonus ?? 0)), premiumBonus);
        AddReward(ResourceType.Type.HC, reward.Pearls, premiumBonus);
        AddReward(ResourceType.Type.VICTORY_TOKEN, isPaid ? stars : 0, allowOverflow: false);
        if (session.Get<Weekend>().KeysFor(eventId, won) is > 0 and var keys)
            AddReward(ResourceType.Type.EVENT_TOKEN, keys);
        profile.Xp += result.xp;

        if (match.Rules.match_type != MatchType.Type.CUSTOM)
            CountBattle(profile, Today(session), match.Rules.match_type, (ulong)session.Server.Clock.GetUtcNow().ToUnixTimeSeconds());
        result.teams.AddRange(MakeTeams(match));
        if (isRated)
            ApplyRating(profile, result.teams[(int)player.Team].players.Single(entry => entry.user_id == player.Id));
        return result;
    }

    /// <summary>Adds the infamy that was won or lost to what the player has now, which other battles may have changed since this one began.</summary>
    private static void ApplyRating(ProfileState profile, ArenaResult.Player playerResult)
    {
        var (change, now) = ((int)playerResult.new_infamy - (int)playerResult.old_infamy, profile.Infamy ?? 0);
        profile.Infamy = (uint)Math.Max((int)now + change, 0);
        (playerResult.old_infamy, playerResult.new_infamy) = (now, profile.Infamy.Value);
    }

    /// <summary>Makes the result as spectators get it, without rewards.</summary>
    public static ArenaResult MakeResult(Match match)
    {
        var result = new ArenaResult { winning_team = match.Winner };
        result.teams.AddRange(MakeTeams(match));
        return result;
    }

    private static IEnumerable<ArenaResult.Team> MakeTeams(Match match) => match.Teams().Prepend(0u).Select(team => MakeTeam(match, team));

    /// <summary>Returns a captain's stars: one for winning, one for more damage than the ship's own full health, one for staying afloat or sinking two ships.</summary>
    private static int Stars(Match match, Fighter fighter) => fighter.HasDeserted ? 0 :
        (match.IsWonBy(fighter) ? 1 : 0) + (fighter.DamageDone > fighter.MaxHealth ? 1 : 0) + (fighter.IsAfloat || fighter.Kills >= 2 ? 1 : 0);

    private static uint NewRating(Match match, Fighter fighter) =>
        Leagues.InfamyAfterBattle(fighter.Infamy ?? 0, match.OutcomeFor(fighter));

    /// <summary>Returns the factor on the rewards of ranked battles: the general one, which the menu shows, times the league's, which the results show.</summary>
    private static float RankedFactor(Fighter player) =>
        StaticData.GetConfigFloatOrDefault("REWARD_RANKED_BONUS_FACTOR", 1) * (player.League?.BattleRewardMultiplier ?? 1);

    /// <summary>Returns the factor on the rewards of casual battles, which may fall with each one fought in a day; 1 for other battles.</summary>
    private static float CasualFactor(Session session, Match match, Fighter player)
    {
        if (match.Rules.match_type != MatchType.Type.CASUAL)
            return 1;
        return CasualRewards.Percent((uint)player.CaptainLevel, (int)Today(session).CasualBattles) / 100f;
    }

    private static DailyBattleState Today(Session session) => session.Account.Get<DailyBattleState>().ForDay(GameDates.DayOf(session.Server.Clock.GetUtcNow()));

    private static void CountBattle(ProfileState profile, DailyBattleState today, MatchType.Type type, ulong now)
    {
        today.CasualBattles += type == MatchType.Type.CASUAL ? 1u : 0;
        today.FreeForAllBattles += type == MatchType.Type.FFA ? 1u : 0;
        switch (type)
        {
            case MatchType.Type.RANKED: (profile.RankedMatches, profile.RankedPlayedAt) = (profile.RankedMatches + 1, now); break;
            case MatchType.Type.FFA: profile.FreeForAllMatches++; break;
            default: profile.CasualMatches++; break;
        }
    }

    private static ArenaResult.Team MakeTeam(Match match, uint team)
    {
        var teamResult = new ArenaResult.Team();
        var ring = match.Objectives.OfType<CapturePoints>().FirstOrDefault(ring => ring.DecidesWinner);
        if (match.Score(team) is { } score)
        {
            teamResult.score = score;
            if (ring != null)
                teamResult.capture_points = score;
        }
        foreach (var fighter in match.Fighters.Where(fighter => fighter.Team == team))
        {
            var player = new ArenaResult.Player
            {
                user_id = fighter.Id,
                health = fighter.Health,
                kills = (uint)fighter.Kills,
                damage_done = (uint)fighter.DamageDone,
                healing_done = (uint)fighter.HealingDone,
                capture_points = ring?.ToPercent(fighter.CapturePoints) ?? (uint)fighter.CapturePoints,
                score = (uint)fighter.FlagsCaptured,
                alive_time = fighter.FramesAfloat / Frames.PerSecond,
                tokens = (uint)Stars(match, fighter),
            };
            if (match.Rules.match_type == MatchType.Type.RANKED)
                (player.old_infamy, player.new_infamy) = (fighter.Infamy ?? 0, NewRating(match, fighter));
            player.highlights.AddRange(match.Medals.Of(fighter).Select(medal => new ArenaResult.Highlight { id = medal.Key, count = medal.Value }));
            teamResult.players.Add(player);
        }
        return teamResult;
    }
}
