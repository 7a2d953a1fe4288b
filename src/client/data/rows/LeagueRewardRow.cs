/*
 * Splits the reward rows into lists for single seasons and one list for rows without a SeasonID.
 * PostProcess fills both, and GetRewards reads them.
 */
namespace Zorth.Tables;

public sealed partial class LeagueRewardRow : BaseRow
{
    private static readonly List<LeagueRewardRow> DefaultRewards = [];
    private static readonly Dictionary<uint, List<LeagueRewardRow>> SeasonalRewards = [];

    public uint LeagueTier;
    public uint MinRank;
    public uint MaxRank;
    public string? RewardBundle;
    public uint? SeasonID;

    /// <summary>The season's own rewards, or those of every season.</summary>
    public static List<LeagueRewardRow> GetRewards(uint seasonID) => SeasonalRewards.GetValueOrDefault(seasonID) ?? DefaultRewards;

    public static void PostProcess(DataTable<LeagueRewardRow> table)
    {
        // Both are emptied first, so that reading the table again doesn't double the rows.
        // GetRewards hands out these same lists, so its callers must not change them.
        DefaultRewards.Clear();
        SeasonalRewards.Clear();
        foreach (var row in table)
        {
            if (row.SeasonID is { } season)
                Lookup.Append(SeasonalRewards, season, row);
            else
                DefaultRewards.Add(row);
        }
    }
}
