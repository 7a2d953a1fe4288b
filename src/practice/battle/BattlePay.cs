/*
 * Turns a decided match into the player's earnings and the result message that reports them.
 * Settle changes the wallet and the profile while it fills the message, so each call pays again
 * and it belongs once at the end of a battle. Currency comes first, then experience and rating,
 * then the battle count. MakeTeam lists the fighters team by team, and only after that can the
 * player's own entry receive the old and new rating.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Tables;
using MatchType = Zorth.Data.MatchType;

namespace Zorth.Practice;

/// <summary>What a battle brings its player.</summary>
public static class BattlePay
{
    private const float GrowthPerLevel = 0.04f;
    private const int RatingStep = 15;

    /// <summary>Pays into the account and tells everybody's result.</summary>
    public static ArenaResult Settle(Session session, Match match, Fighter player)
    {
        var profile = session.Account.Get<Profile>();
        var won = match.Winner == player.Team;
        var drawn = match.Winner == 0;
        // Level 1 gives 1 and level 11 gives 1.4; only the two SC rewards are scaled by it.
        var growth = 1 + GrowthPerLevel * (player.CaptainLevel - 1);
        var stars = (won ? 1 : 0) + (player.DamageDone > player.MaxHealth ? 1 : 0) + (player.IsAfloat || player.Kills >= 2 ? 1 : 0);
        var result = new ArenaResult
        {
            result = won ? ArenaResult.Result.VICTORY : drawn ? ArenaResult.Result.TIE : ArenaResult.Result.LOSS,
            winning_team = match.Winner,
            xp = won ? 120u : 80,
            stars = (uint)stars,
        };
        // The cap applies to the balance, not to the payment: with 39 of 40 held, 3 stars pay 1.
        // At the cap an entry of 0 is still written, and both lists show what was really paid.
        void Reward(ResourceType.Type type, float amount, int most = int.MaxValue)
        {
            var wallet = session.Get<Wallet>();
            var paid = Math.Min((int)MathF.Round(amount), Math.Max(most - wallet[type], 0));
            wallet.Add(type, paid);
            result.rewards.Add(new ArenaResult.Reward { resource_id = type, amount = (uint)paid });
            result.resources.Add(new ArenaResult.Resource { id = (uint)type, diff = paid });
        }

        var talents = PlayerFitting.Talents(session).ToList();
        var limits = StaticData.Captain.FirstOrDefault(row => row.LevelID == player.CaptainLevel);
        // Talent bonuses are summed before they multiply: a win at level 6 with 0.1 and 0.05 pays
        // 120 × 1.2 × 1.15 = 165.6, rounded to 166. A draw pays as a loss does.
        Reward(ResourceType.Type.SC_ITEM, (won ? 120 : 70) * growth * (1 + talents.Sum(talent => talent.SCItemBonus ?? 0)));
        Reward(ResourceType.Type.SC_CREW, (won ? 60 : 35) * growth * (1 + talents.Sum(talent => talent.SCCrewBonus ?? 0)));
        Reward(ResourceType.Type.HC, won ? 2 : 1);
        Reward(ResourceType.Type.VICTORY_TOKEN, stars, limits?.VictoryTokenLimit ?? 40);
        profile.Xp += result.xp;

        // An unrated player starts from 0, so even a lost first ranked battle leaves a rating
        // instead of null.
        var old = profile.Infamy ?? 0;
        var isRated = match.Rules.match_type == MatchType.Type.RANKED;
        // A loss costs 15 * 2 / 3 = 10. Adding uint and int gives a long, so losing at 4 makes -6,
        // which is held at 0 instead of wrapping round.
        if (isRated)
            profile.Infamy = (uint)Math.Max(0, old + (won ? RatingStep : drawn ? 0 : -RatingStep * 2 / 3));
        Count(profile, match.Rules.match_type, (ulong)session.Server.Clock.GetUtcNow().ToUnixTimeSeconds());
        foreach (var team in match.Teams().Prepend(0u))
            result.teams.Add(MakeTeam(match, team));
        if (isRated)
        {
            var own = result.teams.SelectMany(team => team.players).First(p => p.user_id == player.Id);
            (own.old_infamy, own.new_infamy) = (old, profile.Infamy!.Value);
        }
        return result;
    }

    private static void Count(Profile profile, MatchType.Type type, ulong now)
    {
        switch (type)
        {
            case MatchType.Type.RANKED: (profile.RankedMatches, profile.RankedPlayedAt) = (profile.RankedMatches + 1, now); break;
            case MatchType.Type.FFA: (profile.FreeForAllMatches, profile.FreeForAllPlayedAt) = (profile.FreeForAllMatches + 1, now); break;
            // Custom and event battles count as casual too.
            default: (profile.CasualMatches, profile.CasualPlayedAt) = (profile.CasualMatches + 1, now); break;
        }
    }

    private static ArenaResult.Team MakeTeam(Match match, uint team)
    {
        var told = new ArenaResult.Team();
        // Without a score both fields stay unset; capture points repeat the score only where
        // capturing decides the match.
        if (match.Score(team) is { } score)
        {
            told.score = score;
            if (match.Objectives.Any(objective => objective is CapturePoints { Decides: true }))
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
                capture_points = (uint)fighter.CapturePoints,
                score = (uint)fighter.Score,
                alive_time = fighter.FramesAfloat / 30,
            };
            player.highlights.AddRange(match.Medals.Of(fighter).Select(medal => new ArenaResult.Highlight { id = medal.Key, count = medal.Value }));
            told.players.Add(player);
        }
        return told;
    }
}
