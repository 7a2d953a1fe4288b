namespace Zorth.Rules.Tables;

public sealed partial class LeagueRewardRow : BaseRow
{
    private static List<LeagueRewardRow> s_defaultRewards = [];
    private static Dictionary<uint, List<LeagueRewardRow>> s_seasonalRewards = [];

    public uint LeagueTier;
    public uint MinRank;
    public uint MaxRank;
    public string? RewardBundle;
    public uint? SeasonID;

    /// <summary>The rewards of a season: its own ones, if it has any, else those for all seasons.</summary>
    public static List<LeagueRewardRow> GetRewards(uint seasonID) => s_seasonalRewards.GetValueOrDefault(seasonID) ?? s_defaultRewards;

    /// <summary>The rewards for a rank in the season's leaderboard: those of all ranges of ranks that contain it, so perhaps none or several.</summary>
    public static List<BundleRow> BundlesFor(uint seasonID, uint tier, uint rank) =>
        [.. GetRewards(seasonID).Where(row => row.LeagueTier == tier && row.MinRank <= rank && rank <= row.MaxRank)
            .Select(row => StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.RewardBundle)).OfType<BundleRow>()];

    public static void PostProcess(DataTable<LeagueRewardRow> table)
    {
        s_defaultRewards = table.Data.FindAll(row => row.SeasonID == null);
        s_seasonalRewards = Lookup.Group(table.Data.FindAll(row => row.SeasonID != null), row => row.SeasonID!.Value);
    }
}
