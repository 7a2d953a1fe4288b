using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>An item that is fitted to a ship.</summary>
public partial class ItemRow : BaseItemRow
{
    public string? Description;
    public string? Icon;
    public string? SlotCategory;
    public string? Prefab;
    public int SlotCost;
    public int Tier;
    public int PerkSlots;
    public string? CurveID;
    public ItemType.Type Type;

    /// <summary>The skill or stat that the item stands for.</summary>
    public string? TypeID;
    public float ValueBase;
    public float ValueMax;
    public float? Reflection;
    public float? ChargeBackStore;
    public float? ChargeBackCap;
    public string? ValueGroupMaxItem;
    public string? ValueName;
    public string? ValueIcon;
    public bool TruncateToInteger;
    public int Evolution;
    public string? SalvageOutput;
    public string? LevelCostID;
    public List<string> ItemEvoPath = [];
    public bool ShowInPerkInfo;
    public int? LevelOffset;
    public float PowerLevelBase;
    public float PowerLevelMax;
    public bool? ObsoleteItem;

    /// <summary>The groups of its skill or stat: perks name the groups that they suit.</summary>
    public IReadOnlyList<string> Groups => Type switch
    {
        ItemType.Type.SKILL => SkillRow.Get(TypeID)?.Group ?? [],
        ItemType.Type.STAT => StatsRow.GetOrDefault(TypeID)?.Group ?? [],
        _ => [],
    };

    /// <summary>Of the given perks, those that this item can have: suitable ones, as long as there are free places.</summary>
    public List<uint> SelectFittingPerks(IEnumerable<uint> perks)
    {
        var stay = new List<uint>();
        foreach (var id in perks)
        {
            if (GetRow<PerkItemRow>(id) is { } perk && HasPlaceFor(perk, stay))
                stay.Add(id);
        }
        return stay;
    }

    /// <summary>Whether a perk can be added to an item with these perks.</summary>
    public bool HasPlaceFor(PerkItemRow perk, IReadOnlyCollection<uint> others) => others.Count < PerkSlots && perk.Suits(this) && !perk.IsExcludedBy(others);

    public static void PostProcess(DataTable<ItemRow> table) => Register(table, 0, ItemCategory.Item);
}
