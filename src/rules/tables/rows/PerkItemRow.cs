using Zorth.Data;

namespace Zorth.Tables;

/// <summary>A perk that is owned as an item; <see cref="ItemPerksRow"/> reads what it does from the same file.</summary>
public sealed partial class PerkItemRow : BaseItemRow
{
    public string? ItemName;
    public string? Icon;
    public int SalvagePrice;
    public ResourceType.Type SalvageCurrency;
    public string? FittingGroup;
    public string? Background;
    public List<string> ExclusionGroups = [];

    public static void PostProcess(DataTable<PerkItemRow> table) => Register(table, 400000, ItemCategory.Perk);
}
