namespace Zorth.Rules.Tables;

/// <summary>What a perk item does; the item itself is a <see cref="PerkItemRow"/> from the same file.</summary>
public sealed partial class ItemPerksRow : BaseRow
{
    private static Dictionary<uint, ItemPerksRow> s_rowMap = [];

    public uint ID;
    public string IDText = "";
    public string? ItemName;
    public string? SkillGroupIcon;
    public string? Icon;
    public int Rarity;
    public float? PowerLevel;
    public float? PowerLevelFactor;

    /// <summary>The crew or effect perks that the item grants.</summary>
    public List<string> Perks = [];

    public static ItemPerksRow Get(uint id) => s_rowMap[id];

    public static void PostProcess(DataTable<ItemPerksRow> table)
    {
        foreach (var row in table)
            row.ID += 400000;
        s_rowMap = Lookup.Map(table, row => row.ID);
    }
}
