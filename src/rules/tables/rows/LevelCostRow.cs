/*
 * Finds the prices of an upgrade by cost id and level. PostProcess turns six pairs of columns into
 * Prices and files each row in an array per cost id, which GetLevelCost reads.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>The prices of one level in a series of upgrades.</summary>
public sealed partial class LevelCostRow : BaseRow
{
    private const int Levels = 9;

    private static Dictionary<string, LevelCostRow?[]> s_levelCosts = [];

    public string CostID = "";
    public int Level;
    public ResourceType.Type? Currency1;
    public int? Cost1;
    public ResourceType.Type? Currency2;
    public int? Cost2;
    public ResourceType.Type? Currency3;
    public int? Cost3;
    public ResourceType.Type? Currency4;
    public int? Cost4;
    public ResourceType.Type? Currency5;
    public int? Cost5;
    public ResourceType.Type? Currency6;
    public int? Cost6;
    public List<Price> Prices = [];

    /// <summary>
    /// Null for a null or unknown id, a level outside 1 to 9, or a level without a row.
    /// </summary>
    public static LevelCostRow? GetLevelCost(string? costID, int level) =>
        costID != null && level is >= 1 and <= Levels && s_levelCosts.TryGetValue(costID, out var levels) ? levels[level - 1] : null;

    public static void PostProcess(DataTable<LevelCostRow> table)
    {
        // Starts from the entries of earlier calls, so cost ids that this table lacks stay
        // available.
        var costs = new Dictionary<string, LevelCostRow?[]>(s_levelCosts);
        foreach (var row in table)
        {
            Price.AddTo(row.Prices, row.Currency1, row.Cost1);
            Price.AddTo(row.Prices, row.Currency2, row.Cost2);
            Price.AddTo(row.Prices, row.Currency3, row.Cost3);
            Price.AddTo(row.Prices, row.Currency4, row.Cost4);
            Price.AddTo(row.Prices, row.Currency5, row.Cost5);
            Price.AddTo(row.Prices, row.Currency6, row.Cost6);
            if (!costs.TryGetValue(row.CostID, out var levels))
                costs.Add(row.CostID, levels = new LevelCostRow?[Levels]);
            // Level 1 goes to index 0 and level 9 to index 8; others throw. A later row for the
            // same level replaces the earlier one.
            levels[row.Level - 1] = row;
        }
        s_levelCosts = costs;
    }
}
