/*
 * Describes a bundle of items, slots, subscription days and resources. PostProcess gathers the
 * three pairs of resource columns into Resources, which GetResource then searches, so it finds
 * nothing before that step.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class BundleRow : BaseRow
{
    public uint ID;
    public string BundleID = "";
    public List<string> Items = [];
    public int? InventorySlots;
    public int? SubscriptionDays;
    public ResourceType.Type? Resource1;
    public int? Amount1;
    public ResourceType.Type? Resource2;
    public int? Amount2;
    public ResourceType.Type? Resource3;
    public int? Amount3;
    public List<Price> Resources = [];

    /// <summary>
    /// Gives the amount of the first entry of this type, without summing repeated ones; null if
    /// there is none.
    /// </summary>
    public int? GetResource(ResourceType.Type type)
    {
        foreach (var resource in Resources)
        {
            if (resource.Type == type)
                return resource.Value;
        }
        return null;
    }

    /// <summary>
    /// Appends to each row's list, so a second run on the same rows would double the prices.
    /// </summary>
    public static void PostProcess(DataTable<BundleRow> table)
    {
        foreach (var row in table)
        {
            Price.AddTo(row.Resources, row.Resource1, row.Amount1);
            Price.AddTo(row.Resources, row.Resource2, row.Amount2);
            Price.AddTo(row.Resources, row.Resource3, row.Amount3);
        }
    }
}
