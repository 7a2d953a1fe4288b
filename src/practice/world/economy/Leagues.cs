using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Converts infamy to leagues and tiers, and computes how battles change it.</summary>
public static class Leagues
{
    private const int VictoryInfamy = 15;

    private static readonly int[] s_infamyLostByLeague = [6, 10, 13, 16, 18];
    private static readonly int[] s_crewLevelByLeague = [0, 1, 3, 5, 7];

    public static LeagueTierRow TierOf(uint infamy) => LeagueTierRow.ForInfamy(infamy)!;

    /// <summary>The lowest infamy of a league, by its number.</summary>
    public static uint MinInfamyOf(uint league) => StaticData.LeagueTiers.Where(tier => tier.LeagueNumber == league).Min(tier => tier.MinInfamy);

    public static uint Count => StaticData.LeagueTiers.Max(tier => tier.LeagueNumber);

    /// <summary>The infamy at which the top league starts. Infamy above it is lost at the season's end.</summary>
    public static uint TopLeagueMinInfamy => MinInfamyOf(Count);

    /// <summary>The league that a tier belongs to; the lowest one for a tier that no longer exists.</summary>
    public static uint LeagueOfTier(uint tier) => StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == tier)?.LeagueNumber ?? 1;

    /// <summary>Computes the infamy after a ranked battle. A defeat costs more in higher leagues.</summary>
    /// <param name="won">Null for a draw.</param>
    public static uint InfamyAfterBattle(uint infamy, bool? won) => won switch
    {
        true => infamy + VictoryInfamy,
        false => (uint)Math.Max(0, (int)infamy - s_infamyLostByLeague[Math.Min(TierOf(infamy).LeagueNumber, s_infamyLostByLeague.Length) - 1]),
        null => infamy,
    };

    /// <summary>The level of every crew member aboard opponents of this infamy; 0 for an untrained crew, which gives no perks.</summary>
    public static int OpponentCrewLevel(uint infamy) => s_crewLevelByLeague[Math.Min(TierOf(infamy).LeagueNumber, s_crewLevelByLeague.Length) - 1];
}
