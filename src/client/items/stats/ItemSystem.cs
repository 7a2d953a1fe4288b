/*
 * Calculates a stat in two steps: GetBaseStat reads the plain value from the thing or its table
 * rows, then Compute adds up the bonuses of perks that pass FilterPerk. Bonuses come from the
 * thing itself, from the other items with the same Context and from the crew's talents. The sums
 * are kept apart in a Stat, so that a display can break them down, and are combined only in
 * FinalValue. The inventory and the talents are read at each call; nothing is cached.
 */
using Zorth.Data;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Works out the stats of things for display and comparison. A battle has its own figures, from the same tables.</summary>
public static class ItemSystem
{
    /// <summary>A value with what raises it, the crew's part and the fitted things' part.</summary>
    public record struct Stat(float BaseValue, float CrewBonusAdditive = 0, float CrewBonusMultiplicative = 0, float ItemBonusAdditive = 0, float ItemBonusMultiplicative = 0)
    {
        /// <summary>
        /// Shares are summed before they multiply, so they do not compound. Base 100 with additions
        /// of 10 and 20 and shares of 0.1 and 0.2 gives 130 * 1.3 = 169.
        /// </summary>
        public readonly float FinalValue => (BaseValue + CrewBonusAdditive + ItemBonusAdditive) * (1 + CrewBonusMultiplicative + ItemBonusMultiplicative);
    }

    /// <summary>
    /// For callers that know the thing has the stat: where ComputeStatEx returns null, this throws.
    /// </summary>
    public static float ComputeStat(InventoryItemBase item, PerksAttribute.Attribute stat) =>
        ComputeStatEx(stat, item, null, null)?.FinalValue ?? throw new InvalidOperationException($"{item.BaseData.IDText} has no {stat}");

    public static Stat? ComputeStatEx(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride) => Compute(stat, item, itemTypeId, expOverride, false);

    /// <summary>
    /// The item's own row wins over the id; null if neither leads to a row.
    /// </summary>
    private static BaseItemRow? Row(InventoryItemBase? item, uint? id) => item?.BaseData ?? (id is { } type ? BaseItemRow.GetRow<BaseItemRow>(type) : null);

    /// <summary>
    /// With only an id there is no carrier and no ship, so just the talents add to the base value.
    /// The experience override reaches the base value alone; perks still scale with the real value
    /// of the item that carries them. isNested marks the inner call that Accumulate makes for a
    /// buffed value.
    /// </summary>
    private static Stat? Compute(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride, bool isNested)
    {
        if (GetBaseStat(stat, item, itemTypeId, expOverride) is not { } value)
            return null;
        var row = Row(item, itemTypeId);
        var result = new Stat(value);
        if (item is InventoryItem own)
        {
            foreach (var perk in CrewPerks(own))
            {
                // An item's crew perks affect the item itself under either scope, its passive
                // perks below only under THIS_ITEM.
                if (perk.Scope is PerksScope.Scope.SELF or PerksScope.Scope.THIS_ITEM && FilterPerk(perk, row, stat))
                    Accumulate(ref result, perk, own, isNested);
            }
            foreach (var perk in PassivePerks(own))
            {
                if (perk.Scope == PerksScope.Scope.THIS_ITEM && FilterPerk(perk, row, stat))
                    Accumulate(ref result, perk, own, isNested);
            }
        }
        // A negative Context has no neighbours to look for. Ships also come through here and so
        // receive the SELF perks of the items fitted to them.
        if (item is { Context: >= 0 } && InventoryController.Instance is { } inventory)
        {
            foreach (var other in inventory.Items.Values.OfType<InventoryItem>())
            {
                // The item itself is skipped, as its own perks are already counted above.
                if (other.Context != item.Context || other.Index == item.Index)
                    continue;
                foreach (var perk in CrewPerks(other).Concat<BasePerkRow>(PassivePerks(other)))
                {
                    if (perk.Scope == PerksScope.Scope.SELF && FilterPerk(perk, row, stat))
                        Accumulate(ref result, perk, other, isNested);
                }
            }
        }
        foreach (var perk in CrewTalents.CrewPerks)
        {
            if (perk.Scope is not (PerksScope.Scope.SELF or PerksScope.Scope.THIS_ITEM) || !FilterPerk(perk, row, stat))
                continue;
            // A talent has no carrying item whose value could scale it, so the BASE operations add
            // the plain AttributeValue, just like the others.
            if (perk.AttributeOperation is PerksAttributeOperation.Operation.MULTIPLICATIVE or PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE)
                result.CrewBonusMultiplicative += perk.AttributeValue ?? 0;
            else if (perk.AttributeOperation is PerksAttributeOperation.Operation.ADDITIVE or PerksAttributeOperation.Operation.ADDITIVE_BASE)
                result.CrewBonusAdditive += perk.AttributeValue ?? 0;
        }
        return result;
    }

    /// <summary>
    /// Two lookups: the item's perk ids lead to rows, whose own ids lead to the crew perks.
    /// Duplicates are kept, and each counts.
    /// </summary>
    private static IEnumerable<CrewPerksRow> CrewPerks(InventoryItem item) => item.Perks.SelectMany(id => ItemPerksRow.Get(id).Perks).Select(CrewPerksRow.Get);

    private static IEnumerable<EffectPerksRow> PassivePerks(InventoryItem item) =>
        item.ItemData.Type == ItemType.Type.STAT && item.Stats is { } stats ? stats.Perks.Select(EffectPerksRow.Get) : [];

    /// <summary>The value before any bonus; null if the thing has none of this kind.</summary>
    public static float? GetBaseStat(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride)
    {
        var row = Row(item, itemTypeId);
        var (itemRow, ship) = (row as ItemRow, row as ShipRow);
        var skill = SkillRow.Get(itemRow?.TypeID);
        // Null means that the thing has no such stat, while 0 is a real value: an item without
        // reflection gets 0, a ship null. The order of the arms matters, since the guarded
        // BASE_VALUE arm lets the next one use itemRow, and an owned ship must be matched before
        // the general HIT_POINTS arm. For a ship known only by id, hit points need an experience
        // override.
        return stat switch
        {
            PerksAttribute.Attribute.COOLDOWN => skill?.Cooldown,
            PerksAttribute.Attribute.MAX_RANGE => skill?.MaxRange,
            PerksAttribute.Attribute.PROJECTILE_SPEED => skill?.ProjectileSpeed,
            PerksAttribute.Attribute.PROJECTILE_COUNT => skill?.ProjectileCount,
            PerksAttribute.Attribute.BASE_VALUE when itemRow == null => null,
            PerksAttribute.Attribute.BASE_VALUE => item is InventoryItem owned && expOverride == null ? owned.Value : InventoryItem.CalculateValue(itemRow.ID, (int)(expOverride ?? 0)),
            PerksAttribute.Attribute.CLIP_SIZE => skill?.ClipSize,
            PerksAttribute.Attribute.SHOT_COOLDOWN => skill?.ShotCooldown,
            PerksAttribute.Attribute.REFLECTION => itemRow == null ? null : itemRow.ChargeBackStore > 0 ? itemRow.ChargeBackStore : itemRow.Reflection ?? 0,
            PerksAttribute.Attribute.VALUE => null,
            PerksAttribute.Attribute.PROC_RATE => skill?.ProcRateEffect is { } effect ? EffectRow.Get(effect).ProcRate : null,
            PerksAttribute.Attribute.DURATION => skill?.DurationEffect is { } effect ? EffectRow.Get(effect).Duration : null,
            PerksAttribute.Attribute.SPEED => ship?.Speed,
            PerksAttribute.Attribute.HIT_POINTS when item is InventoryShip owned => expOverride is { } xp ? InventoryShip.CalculateHealth(owned.TypeID, xp) : owned.Health,
            PerksAttribute.Attribute.HIT_POINTS => ship != null && expOverride is { } xp ? InventoryShip.CalculateHealth(ship.ID, xp) : null,
            PerksAttribute.Attribute.AGILITY => ship?.Agility,
            PerksAttribute.Attribute.TURRET_ANGULAR_VELOCITY => ship?.TurretAngularVelocity,
            PerksAttribute.Attribute.DEFENCE => ship?.Defence,
            PerksAttribute.Attribute.BLAST_RADIUS => skill?.AimingData,
            PerksAttribute.Attribute.AIMING_SPREAD => skill?.AimingSpread,
            _ => throw new ArgumentOutOfRangeException(nameof(stat), stat, "Things have no such stat"),
        };
    }

    public static Stat ChargeBackCapStat(InventoryItem item) => new(item.ItemData.ChargeBackCap ?? 0);

    /// <summary>Whether a perk changes this stat of such a thing.</summary>
    public static bool FilterPerk(BasePerkRow perk, BaseItemRow? row, PerksAttribute.Attribute stat)
    {
        if (perk.Type != PerksType.Type.STAT || perk.Attribute != stat)
            return false;
        // A perk without a group suits anything. One with a group never matches a null row, which
        // has no groups.
        return string.IsNullOrEmpty(perk.SkillGroup) || GroupsOf(row).Contains(perk.SkillGroup);
    }

    private static IReadOnlyList<string> GroupsOf(BaseItemRow? row) => row switch
    {
        ShipRow ship => ship.Group,
        ItemRow item => item.Groups,
        _ => [],
    };

    public static void AccumulateAttributes(ref Stat stat, BasePerkRow perk, InventoryItem carrier) => Accumulate(ref stat, perk, carrier, false);

    /// <summary>
    /// Stat is a struct, so it is passed by reference; otherwise the sums would be added to a copy
    /// and lost.
    /// </summary>
    private static void Accumulate(ref Stat stat, BasePerkRow perk, InventoryItem carrier, bool isNested)
    {
        var value = perk.AttributeValue ?? 0;
        // A buffed value that is itself raised by a buffed value would ask for itself without end.
        float Buffed() => isNested ? carrier.Value : Compute(PerksAttribute.Attribute.BASE_VALUE, carrier, null, null, true)!.Value.FinalValue;
        // With AttributeValue 0.5 and a carrier's Value of 40, ADDITIVE adds 0.5 and ADDITIVE_BASE
        // adds 20. Buffed is called only in the cases that need it, because it runs a whole
        // further calculation. Operations not listed change nothing.
        switch (perk.AttributeOperation)
        {
            case PerksAttributeOperation.Operation.MULTIPLICATIVE: stat.ItemBonusMultiplicative += value; break;
            case PerksAttributeOperation.Operation.ADDITIVE: stat.ItemBonusAdditive += value; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE: stat.ItemBonusMultiplicative += value * carrier.Value; break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE: stat.ItemBonusAdditive += value * carrier.Value; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE_BUFFED: stat.ItemBonusMultiplicative += Buffed(); break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE_BUFFED: stat.ItemBonusAdditive += Buffed(); break;
        }
    }

    /// <summary>The items that a perk can be fitted to, for show.</summary>
    public static List<ItemRow> GetCompatibleItems(PerkItemRow perk) =>
        [.. StaticData.Items.Where(row => row.ShowInPerkInfo && perk.Suits(row))];
}
