using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Which league an infamy belongs to.</summary>
public static class Leagues
{
    public static LeagueTierRow TierOf(uint infamy) => StaticData.LeagueTiers.Where(tier => tier.MinInfamy <= infamy).MaxBy(tier => tier.MinInfamy)!;

    /// <summary>The lowest infamy of a league, by its number.</summary>
    public static uint FloorOf(uint league) => StaticData.LeagueTiers.Where(tier => tier.LeagueNumber == league).Min(tier => tier.MinInfamy);

    public static uint Count => StaticData.LeagueTiers.Max(tier => tier.LeagueNumber);
}
