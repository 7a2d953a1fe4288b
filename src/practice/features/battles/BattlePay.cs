using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>Works out what a battle brings, adds it to the player's account, and makes the messages of the result.</summary>
public static class BattlePay
{
    /// <summary>The share of the reward that captains with premium get on top of it.</summary>
    private const float PremiumShare = 0.5f;

    /// <summary>Pays the player for a battle, and returns everybody's result.</summary>
    public static ArenaResult Pay(Session session, Match match, Fighter player, uint? eventId = null)
    {
        var profile = session.Account.Get<ProfileState>();
        var won = match.IsWonBy(player);
        // Among friends it is for the honour.
        var isPaid = match.Rules.match_type != MatchType.Type.CUSTOM && !player.HasDeserted;
        var reward = !isPaid ? default : won ? BattleReward.Victory : BattleReward.Defeat;
        var isRated = match.Rules.match_type == MatchType.Type.RANKED;
        var growth = LevelScaling.FactorAt(player.CaptainLevel) * (isRated ? RankedBonus(player) : CasualShare(session, match, player));
        var stars = Stars(match, player);
        var result = new ArenaResult
        {
            result = match.OutcomeFor(player) switch { true => ArenaResult.Result.VICTORY, null => ArenaResult.Result.TIE, false => ArenaResult.Result.LOSS },
            winning_team = match.Winner,
            xp = reward.Xp,
            stars = (uint)stars,
        };
        var premium = player.HasPremium ? PremiumShare : 0;
        void Reward(ResourceType.Type type, float amount, float more = 0, bool allowOverflow = true)
        {
            // In one: what fills the store would leave no room for the bonus.
            var (paid, bonus) = ((int)MathF.Round(amount), (int)MathF.Round(amount * more));
            var taken = session.Get<Wallet>().AddReward(type, paid + bonus, allowOverflow);
            (paid, bonus) = (Math.Min(paid, taken), Math.Max(taken - paid, 0));
            var entry = new ArenaResult.Reward { resource_id = type, amount = (uint)paid };
            if (bonus > 0)
                entry.bonus_amount = (uint)bonus;
            result.rewards.Add(entry);
            result.resources.Add(new ArenaResult.Resource { id = (uint)type, diff = paid + bonus });
        }

        var talents = PlayerFitting.CrewTalents(session).ToList();
        Reward(ResourceType.Type.SC_ITEM, (reward.Gold + (isPaid && won ? session.Get<DailyBonus>().CountVictory() : 0)) * growth * (1 + talents.Sum(talent => talent.SCItemBonus ?? 0)), premium);
        Reward(ResourceType.Type.SC_CREW, reward.Sugar * growth * (1 + talents.Sum(talent => talent.SCCrewBonus ?? 0)), premium);
        Reward(ResourceType.Type.HC, reward.Pearls, premium);
        Reward(ResourceType.Type.VICTORY_TOKEN, isPaid ? stars : 0, allowOverflow: false);
        if (session.Get<Weekend>().KeysFor(eventId, won) is > 0 and var keys)
            Reward(ResourceType.Type.EVENT_TOKEN, keys);
        profile.Xp += result.xp;

        if (match.Rules.match_type != MatchType.Type.CUSTOM)
            CountBattle(profile, Today(session), match.Rules.match_type, (ulong)session.Server.Clock.GetUtcNow().ToUnixTimeSeconds());
        result.teams.AddRange(MakeTeams(match));
        if (isRated)
            ApplyRating(profile, result.teams[(int)player.Team].players.Single(told => told.user_id == player.Id));
        return result;
    }

    /// <summary>Adds the infamy that was won or lost to what the player has now: other battles may have been fought since this one began.</summary>
    private static void ApplyRating(ProfileState profile, ArenaResult.Player told)
    {
        var (change, now) = ((int)told.new_infamy - (int)told.old_infamy, profile.Infamy ?? 0);
        profile.Infamy = (uint)Math.Max((int)now + change, 0);
        (told.old_infamy, told.new_infamy) = (now, profile.Infamy.Value);
    }

    /// <summary>Makes the result for those who only watch.</summary>
    public static ArenaResult MakeResult(Match match)
    {
        var result = new ArenaResult { winning_team = match.Winner };
        result.teams.AddRange(MakeTeams(match));
        return result;
    }

    private static IEnumerable<ArenaResult.Team> MakeTeams(Match match) => match.Teams().Prepend(0u).Select(team => MakeTeam(match, team));

    /// <summary>Counts a captain's stars: one for winning, one for more damage than the own ship bears, one for staying afloat or sinking two.</summary>
    private static int Stars(Match match, Fighter fighter) => fighter.HasDeserted ? 0 :
        (match.IsWonBy(fighter) ? 1 : 0) + (fighter.DamageDone > fighter.MaxHealth ? 1 : 0) + (fighter.IsAfloat || fighter.Kills >= 2 ? 1 : 0);

    private static uint NewRating(Match match, Fighter fighter) =>
        Leagues.InfamyAfterBattle(fighter.Infamy ?? 0, match.OutcomeFor(fighter));

    /// <summary>The factor on the rewards of ranked battles: the menu promises one part of it, the results show the league's.</summary>
    private static float RankedBonus(Fighter player) =>
        StaticData.GetConfigFloatOrDefault("REWARD_RANKED_BONUS_FACTOR", 1) * (player.League?.BattleRewardMultiplier ?? 1);

    /// <summary>The share of the reward that a casual battle pays. It may fall with each one fought in a day; the menu says how much.</summary>
    private static float CasualShare(Session session, Match match, Fighter player)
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
        var told = new ArenaResult.Team();
        var ring = match.Objectives.OfType<CapturePoints>().FirstOrDefault(ring => ring.DecidesWinner);
        if (match.Score(team) is { } score)
        {
            told.score = score;
            if (ring != null)
                told.capture_points = score;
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
                score = (uint)fighter.Score,
                alive_time = fighter.FramesAfloat / Frames.PerSecond,
                tokens = (uint)Stars(match, fighter),
            };
            if (match.Rules.match_type == MatchType.Type.RANKED)
                (player.old_infamy, player.new_infamy) = (fighter.Infamy ?? 0, NewRating(match, fighter));
            player.highlights.AddRange(match.Medals.Of(fighter).Select(medal => new ArenaResult.Highlight { id = medal.Key, count = medal.Value }));
            told.players.Add(player);
        }
        return told;
    }
}
