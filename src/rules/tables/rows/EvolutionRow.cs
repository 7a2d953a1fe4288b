/*
 * Describes how a source item and materials become a target item, and at what price. PostProcess
 * collects the one or two prices in Prices, with the required one first.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class EvolutionRow : BaseRow
{
    public uint EvolutionID;
    public string SourceID = "";
    public List<string> Materials = [];
    public uint Price;
    public ResourceType.Type Currency;
    public int? Price2;
    public ResourceType.Type? Currency2;
    public string TargetID = "";
    public uint TargetLevel;
    public List<Price> Prices = [];

    public static void PostProcess(DataTable<EvolutionRow> table)
    {
        foreach (var row in table)
        {
            row.Prices.Add(new Price(row.Currency, row.Price));
            // Needs the qualified name, since plain Price would mean the field here.
            Tables.Price.AddTo(row.Prices, row.Currency2, row.Price2);
        }
    }
}
