/*
 * Derives an item's level and strength from its total experience. InventoryController passes both
 * the server's updates and its own expected changes to Refresh, which takes over type, experience
 * and perks, picks the curve for that type and computes Level from it. Value and GearScore then
 * interpolate by that level between the first and last figures of the item's row. The constructor
 * with a type and As build separate copies for showing other stages, without entering them in the
 * controller's Items.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>A weapon, a passive item or a skin.</summary>
public sealed class InventoryItem : InventoryItemBase
{
    /// <summary>
    /// Entry i is the total experience at which level i + 1 begins, so the length is also the
    /// highest level. With 0, 100, 300, level 2 spans 100 to 299.
    /// </summary>
    private int[] m_xpCurve = [];

    public InventoryItem() { }

    /// <summary>A thing of the catalogue, as it would be with so much experience.</summary>
    public InventoryItem(uint typeId, int xp)
    {
        base.Refresh(new Item { type = typeId });
        // Single throws if the curve is missing or doubled, whereas Refresh then keeps the curve
        // it has.
        m_xpCurve = [.. StaticData.XPCurves.Single(row => row.CurveID == ItemData.CurveID).Values];
        TotalXP = xp;
        Level = CalcLevel(xp);
    }

    /// <summary>The same item in its place, as it would be at another stage or level, or with other perks.</summary>
    public InventoryItem As(uint typeId, int? xp = null, IEnumerable<uint>? perks = null) =>
        new(typeId, xp ?? TotalXP) { Context = Context, Index = Index, Perks = [.. perks ?? Perks] };

    public ItemRow ItemData => (ItemRow)BaseData;

    public int TotalXP { get; private set; }

    public List<uint> Perks { get; private set; } = [];

    public int Level { get; private set; } = 1;

    public SkillRow? Skill => SkillRow.Get(ItemData.TypeID);

    /// <summary>What the item can become; null for one that stays as it is.</summary>
    public EvolutionRow? Evolution => StaticData.Evolution.SingleOrDefault(row => row.SourceID == ItemData.IDText);

    /// <summary>A gun, and no skill that works by itself.</summary>
    public bool IsAimed => ItemData.Type == ItemType.Type.SKILL && Skill is { Aiming: not SkillAiming.Type.INSTANT };

    public StatsRow? Stats => StaticData.Stats.FirstOrDefault(row => row.ID == ItemData.TypeID);

    public int MaxLevel => m_xpCurve.Length;

    public bool IsMaxLevel => CalcIsMaxLevel(Level);

    public int VisualLevel => Level + (ItemData.LevelOffset ?? 0);

    public int VisualMaxLevel => MaxLevel + (ItemData.LevelOffset ?? 0);

    /// <summary>Experience gained inside the current level.</summary>
    public int LevelXP => CalcLevelXP(TotalXP, Level);

    /// <summary>
    /// Must not be read at the highest level, as there is no next entry in the curve; check
    /// IsMaxLevel first.
    /// </summary>
    public int LevelXPMax => CalcLevelXPMax(Level);

    public float Value => Between(ItemData.ValueBase, ItemData.ValueMax);

    public float GearScore => Between(ItemData.PowerLevelBase, ItemData.PowerLevelMax);

    public float GearScoreWithPerks
    {
        get
        {
            var perks = Perks.Select(ItemPerksRow.Get).ToList();
            // The base score is rounded down before flat bonuses are added, and the summed factors
            // scale both. A score of 10.7 with a bonus of 5 and a factor of 0.1 gives 1.1 * (10 +
            // 5) = 16.5.
            return (1 + perks.Sum(p => p.PowerLevelFactor ?? 0)) * (MathF.Floor(GearScore) + perks.Sum(p => p.PowerLevel ?? 0));
        }
    }

    public override void Refresh(Item item)
    {
        // Must come first: ItemData, and with it the curve, depends on the type set here.
        base.Refresh(item);
        // Records for perk changes carry no experience, so the old total stays. Perks are replaced
        // regardless, so a sender has to repeat those that remain.
        if (item.xpSpecified)
            TotalXP = (int)item.xp;
        Perks = [.. item.perks];
        // An item whose curve is missing or doubled keeps the one it had.
        if (StaticData.XPCurves.Where(row => row.CurveID == ItemData.CurveID).Take(2).ToList() is [var curve])
            m_xpCurve = [.. curve.Values];
        if (ItemData.Type != ItemType.Type.SHIP_SKIN)
            Level = CalcLevel(TotalXP);
    }

    public override bool CanBeFittedTo(ShipSlotsRow? slot) => slot == null || ItemData.SlotCategory is { } category && slot.Types.Contains(category);

    private static int LevelOf(IReadOnlyList<int> curve, int xp)
    {
        // Starts at 1 because anything below the second entry is level 1. With 0, 100, 300, an xp
        // of 100 gives 2 and 300 or more gives 3; an empty curve gives 0.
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

    /// <summary>
    /// Takes levels from 1 to MaxLevel; others fall outside the curve.
    /// </summary>
    public int XPForLevel(int level) => m_xpCurve[level - 1];

    private float Between(float first, float last) => Between(first, last, Level, m_xpCurve.Length);

    /// <summary>
    /// Level 1 gives the first figure and the top level the last. From 10 to 50 over 5 levels,
    /// level 3 gives 10 + 40 * 0.5 = 30.
    /// </summary>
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

    /// <summary>Whether the player could pay for the next level, or has all that an evolution takes.</summary>
    public bool CanBeLeveledOrEvolved(bool ignoreLevel1ItemsInInventory)
    {
        if (ignoreLevel1ItemsInInventory && Context < 0 && VisualLevel == 1)
            return false;
        // While a cost row exists for the current level, it alone decides; evolution counts only
        // without one.
        if (LevelCostRow.GetLevelCost(ItemData.LevelCostID, Level) is { } cost)
            return CanPay(cost.Prices);
        if (Evolution is not { } evolution || !CanPay(evolution.Prices))
            return false;
        // Each material takes an item of its own.
        var taken = new HashSet<uint> { TemporaryID };
        foreach (var material in evolution.Materials)
        {
            if (InventoryController.Instance?.Items.Values.FirstOrDefault(i => i.BaseData.IDText == material && !taken.Contains(i.TemporaryID)) is not { } found)
                return false;
            taken.Add(found.TemporaryID);
        }
        return true;
    }
}
