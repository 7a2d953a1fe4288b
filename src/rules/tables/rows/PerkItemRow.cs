using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>A perk that is owned as an item; <see cref="ItemPerksRow"/> reads what it does from the same file.</summary>
public sealed partial class PerkItemRow : BaseItemRow
{
    public string? ItemName;
    public string? Icon;
    public int SalvagePrice;
    public ResourceType.Type SalvageCurrency;
    public string? FittingGroup;
    public string? Background;

    /// <summary>An item can have only one perk from each of these groups.</summary>
    public List<string> ExclusionGroups = [];

    public Price Salvage => new(SalvageCurrency, SalvagePrice);

    public bool Suits(ItemRow item) => FittingGroup != null && item.Groups.Contains(FittingGroup);

    /// <summary>Whether an item with these perks can't take this one, because they share an exclusion group.</summary>
    public bool IsExcludedBy(IEnumerable<uint> perks) =>
        ExclusionGroups.Count > 0 && perks.Any(id => GetRow<PerkItemRow>(id) is { } other && other.ExclusionGroups.Intersect(ExclusionGroups).Any());

    public static void PostProcess(DataTable<PerkItemRow> table) => Register(table, 400000, ItemCategory.Perk);
}
