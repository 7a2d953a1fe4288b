using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>A weapon, a passive item or a skin.</summary>
public sealed class InventoryItem : InventoryItemBase
{
    private int[] m_xpCurve = [];

    public InventoryItem() { }

    /// <summary>An example of an item type with so much experience, which nobody owns.</summary>
    public InventoryItem(uint typeId, int xp)
    {
        base.Refresh(new Item { type = typeId });
        m_xpCurve = [.. StaticData.XPCurves.Single(row => row.CurveID == ItemData.CurveID).Values];
        TotalXP = xp;
        Level = CalcLevel(xp);
    }

    /// <summary>A copy in the same slot, with another type, such as the next stage, other experience or other perks.</summary>
    public InventoryItem CopyWith(uint typeId, int? xp = null, IEnumerable<uint>? perks = null) =>
        new(typeId, xp ?? TotalXP) { Context = Context, Index = Index, Perks = [.. perks ?? Perks] };

    /// <summary>An example of an item type at a level (from 1; clamped to its highest), in the given slot.</summary>
    public static InventoryItem AtLevel(ItemRow row, int level, int slot)
    {
        var item = new InventoryItem(row.ID, 0) { Index = slot };
        item.Level = Math.Clamp(level, 1, item.MaxLevel);
        item.TotalXP = item.XPForLevel(item.Level);
        return item;
    }

    public ItemRow ItemData => (ItemRow)BaseData;

    public int TotalXP { get; private set; }

    public List<uint> Perks { get; private set; } = [];

    public int Level { get; private set; } = 1;

    public SkillRow? Skill => SkillRow.Get(ItemData.TypeID);

    /// <summary>How the item evolves into its next stage; null if it doesn't.</summary>
    public EvolutionRow? Evolution => StaticData.Evolution.SingleOrDefault(row => row.SourceID == ItemData.IDText);

    /// <summary>Whether the item has been replaced by newer ones and can be exchanged for one of them.</summary>
    public bool IsObsolete => ItemData.ObsoleteItem == true && StaticData.GetConfigBoolOrDefault("ENABLE_OBSOLETE_ITEM_TRANSMUTE", false);

    /// <summary>The items that it can be exchanged for: equally rare ones, at the same stage.</summary>
    public IEnumerable<ItemRow> TransmuteTargets => StaticData.TransmuteItems.Where(row => row.Rarity == ItemData.Rarity).Select(TransmuteTarget).OfType<ItemRow>();

    /// <summary>The item that an exchange offer gives at this item's stage; null if it has no such stage.</summary>
    public ItemRow? TransmuteTarget(StoreItemRow offer) =>
        BaseItemRow.GetRow<ItemRow>(BaseItemRow.GetRow<ItemRow>(offer.ItemID)?.ItemEvoPath.ElementAtOrDefault(ItemData.Tier - 1));

    /// <summary>Whether it is a weapon or skill that the player aims, and not one that works at once.</summary>
    public bool IsAimed => ItemData.Type == ItemType.Type.SKILL && Skill is { Aiming: not SkillAiming.Type.INSTANT };

    /// <summary>Whether it is a weapon. A ship without one can't go into battle.</summary>
    public bool IsWeapon => ItemData.Type == ItemType.Type.SKILL && Skill?.Group.Contains("WEAPON") == true;

    public StatsRow? Stats => StatsRow.GetOrDefault(ItemData.TypeID);

    public int MaxLevel => m_xpCurve.Length;

    public bool IsMaxLevel => CalcIsMaxLevel(Level);

    public int VisualLevel => Level + (ItemData.LevelOffset ?? 0);

    public int VisualMaxLevel => MaxLevel + (ItemData.LevelOffset ?? 0);

    /// <summary>Experience gained inside the current level.</summary>
    public int LevelXP => CalcLevelXP(TotalXP, Level);

    public int LevelXPMax => CalcLevelXPMax(Level);

    /// <summary>The item's main figure at its level, such as the damage of a weapon.</summary>
    public float Value => Between(ItemData.ValueBase, ItemData.ValueMax);

    public float GearScore => Between(ItemData.PowerLevelBase, ItemData.PowerLevelMax);

    public float GearScoreWithPerks
    {
        get
        {
            var perks = Perks.Select(ItemPerksRow.Get).ToList();
            return (1 + perks.Sum(p => p.PowerLevelFactor ?? 0)) * (MathF.Floor(GearScore) + perks.Sum(p => p.PowerLevel ?? 0));
        }
    }

    public override int Power => (int)MathF.Floor(GearScoreWithPerks);

    /// <summary>The prices of the next level; null at the highest level of its stage.</summary>
    public List<Price>? LevelUpPrices => IsMaxLevel ? null : LevelCostRow.GetLevelCost(ItemData.LevelCostID, Level)?.Prices;

    public override void Refresh(Item item)
    {
        base.Refresh(item);
        if (item.xpSpecified)
            TotalXP = (int)item.xp;
        Perks = [.. item.perks];
        // An item whose curve is missing or doubled keeps the one it had.
        if (StaticData.XPCurves.Where(row => row.CurveID == ItemData.CurveID).Take(2).ToList() is [var curve])
            m_xpCurve = [.. curve.Values];
        if (ItemData.Type != ItemType.Type.SHIP_SKIN)
            Level = CalcLevel(TotalXP);
    }

    public override bool CanBeFittedTo(ShipSlotsRow? slot) => slot?.Accepts(ItemData) != false;

    private static int LevelOf(IReadOnlyList<int> curve, int xp)
    {
        for (var i = 1; i < curve.Count; i++)
        {
            if (xp < curve[i])
                return i;
        }
        return curve.Count;
    }

    public int CalcLevel(int xp) => LevelOf(m_xpCurve, xp);

    public bool CalcIsMaxLevel(int level) => level >= m_xpCurve.Length;

    public int CalcLevelXP(int xp, int level) => xp - m_xpCurve[level - 1];

    public int CalcLevelXPMax(int level) => m_xpCurve[level] - m_xpCurve[level - 1];

    public int XPForLevel(int level) => m_xpCurve[level - 1];

    /// <summary>A figure that grows evenly from the first level to the last, at the present level.</summary>
    private float Between(float first, float last) => Between(first, last, Level, m_xpCurve.Length);

    private static float Between(float first, float last, int level, int levels) =>
        levels <= 1 ? last : first + (last - first) * Math.Clamp((level - 1f) / (levels - 1), 0, 1);

    public static float CalculateValue(uint id, int xp)
    {
        var row = BaseItemRow.GetRow<ItemRow>(id)!;
        return StaticData.XPCurves.FirstOrDefault(c => c.CurveID == row.CurveID) is { } curve
            ? Between(row.ValueBase, row.ValueMax, LevelOf(curve.Values, xp), curve.Values.Count)
            : 0;
    }

    public static bool IsChargeBackShieldPassive(ItemRow? row) =>
        row is { Type: ItemType.Type.STAT } && (row.ChargeBackStore > 0 || row.TypeID == "SHIELD_STAT_CHARGE_BACK" || row.Name == "ITEM_CHARGE_BACK_SHIELD");

    public static bool IsReflectiveShieldPassive(ItemRow? row) =>
        row is { Type: ItemType.Type.STAT } && !IsChargeBackShieldPassive(row)
        && (row.Reflection > 0 || row.TypeID == "SHIELD_STAT_REFLECT" || row.Name == "ITEM_SHIELD_REFLECT");
}
