using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>Works out the stats of things, for the screens and for battles alike.</summary>
public static class ItemSystem
{
    /// <summary>A value with what raises it, the crew's part and the fitted things' part.</summary>
    public record struct Stat(float BaseValue, float CrewBonusAdditive = 0, float CrewBonusMultiplicative = 0, float ItemBonusAdditive = 0, float ItemBonusMultiplicative = 0)
    {
        public readonly float FinalValue => (BaseValue + CrewBonusAdditive + ItemBonusAdditive) * (1 + CrewBonusMultiplicative + ItemBonusMultiplicative);
    }

    private static BaseItemRow? Row(InventoryItemBase? item, uint? id) => item?.BaseData ?? (id is { } type ? BaseItemRow.GetRow<BaseItemRow>(type) : null);

    /// <summary>Null if the thing has no such stat. Without an item it is one of the catalogue.</summary>
    public static Stat? ComputeStatEx(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride, ShipEquipment aboard) =>
        GetBaseStat(stat, item, itemTypeId, expOverride) is { } value
            ? Raise(stat == PerksAttribute.Attribute.REFLECTION && item is InventoryItem { ItemData: { Reflection: > 0, ChargeBackStore: not > 0 } } mirror ? value * Growth(mirror, aboard) : value,
                stat, Row(item, itemTypeId), item, aboard)
            : null;

    /// <summary>A bare value of a thing with all that raises such a stat of it. Without an item it is the ship's own, or one of the catalogue.</summary>
    public static Stat Raise(float value, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItemBase? item, ShipEquipment aboard) => Raise(value, stat, row, item, aboard, false);

    private static Stat Raise(float value, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItemBase? item, ShipEquipment aboard, bool isNested)
    {
        var result = new Stat(value);
        if (item is InventoryItem own)
            AddPerks(ref result, stat, row, own, true, aboard, isNested);
        foreach (var other in aboard.Items)
        {
            if (other.Index != item?.Index)
                AddPerks(ref result, stat, row, other, false, aboard, isNested);
        }
        foreach (var perk in aboard.Crew)
        {
            if (perk.Scope is not (PerksScope.Scope.SELF or PerksScope.Scope.THIS_ITEM) || !FilterPerk(perk, row, stat))
                continue;
            if (perk.AttributeOperation is PerksAttributeOperation.Operation.MULTIPLICATIVE or PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE)
                result.CrewBonusMultiplicative += perk.AttributeValue ?? 0;
            else if (perk.AttributeOperation is PerksAttributeOperation.Operation.ADDITIVE or PerksAttributeOperation.Operation.ADDITIVE_BASE)
                result.CrewBonusAdditive += perk.AttributeValue ?? 0;
        }
        return result;
    }

    /// <summary>The perks set into an item count for it and for the whole ship; a passive item's own ones are for one or the other.</summary>
    private static void AddPerks(ref Stat result, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItem carrier, bool isOwn, ShipEquipment aboard, bool isNested)
    {
        foreach (var set in carrier.Perks)
        {
            foreach (var id in ItemPerksRow.Get(set).Perks)
            {
                if (CrewPerksRow.GetOrDefault(id) is { } perk && (perk.Scope == PerksScope.Scope.SELF || isOwn && perk.Scope == PerksScope.Scope.THIS_ITEM) && FilterPerk(perk, row, stat))
                    AccumulateAttributes(ref result, perk, carrier, carrier.Value, aboard, isNested);
            }
        }
        if (carrier.ItemData.Type != ItemType.Type.STAT || carrier.Stats is not { } passive)
            return;
        foreach (var id in passive.Perks)
        {
            var perk = EffectPerksRow.Get(id);
            if (perk.Scope == (isOwn ? PerksScope.Scope.THIS_ITEM : PerksScope.Scope.SELF) && FilterPerk(perk, row, stat))
                AccumulateAttributes(ref result, perk, carrier, Buffed(carrier, aboard, isNested), aboard, isNested);
        }
    }

    /// <summary>The value before any bonus; null if the thing has none of this kind.</summary>
    public static float? GetBaseStat(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride)
    {
        var row = Row(item, itemTypeId);
        var (itemRow, ship) = (row as ItemRow, row as ShipRow);
        var skill = SkillRow.Get(itemRow?.TypeID);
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

    /// <summary>The most that a shield can store.</summary>
    public static Stat ChargeBackCapStat(InventoryItem item, ShipEquipment aboard) => new(item.ItemData.ChargeBackCap is { } cap ? cap * Growth(item, aboard) : 0);

    /// <summary>How many times what it does at the first level of its stage an item does as it is.</summary>
    private static float Growth(InventoryItem item, ShipEquipment aboard) => Buffed(item, aboard, false) / item.ItemData.ValueBase;

    /// <summary>Whether a perk changes this stat of such a thing.</summary>
    public static bool FilterPerk(BasePerkRow perk, BaseItemRow? row, PerksAttribute.Attribute stat)
    {
        // Who mends for longer mends more.
        var isProlonged = stat == PerksAttribute.Attribute.BASE_VALUE && perk.Attribute == PerksAttribute.Attribute.DURATION && SkillRow.Get((row as ItemRow)?.TypeID)?.MendsOverTime == true;
        if (perk.Type != PerksType.Type.STAT || perk.Attribute != stat && !isProlonged)
            return false;
        return string.IsNullOrEmpty(perk.SkillGroup) || GroupsOf(row).Contains(perk.SkillGroup);
    }

    private static IReadOnlyList<string> GroupsOf(BaseItemRow? row) => row switch
    {
        ShipRow ship => ship.Group,
        ItemRow item => item.Groups,
        _ => [],
    };

    /// <param name="worth">The carrier's value for perks that work with it.</param>
    private static void AccumulateAttributes(ref Stat stat, BasePerkRow perk, InventoryItem carrier, float worth, ShipEquipment aboard, bool isNested)
    {
        var value = perk.AttributeValue ?? 0;
        switch (perk.AttributeOperation)
        {
            case PerksAttributeOperation.Operation.MULTIPLICATIVE: stat.ItemBonusMultiplicative += value; break;
            case PerksAttributeOperation.Operation.ADDITIVE: stat.ItemBonusAdditive += value; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE: stat.ItemBonusMultiplicative += value * worth; break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE: stat.ItemBonusAdditive += value * worth; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE_BUFFED: stat.ItemBonusMultiplicative += Buffed(carrier, aboard, isNested); break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE_BUFFED: stat.ItemBonusAdditive += Buffed(carrier, aboard, isNested); break;
        }
    }

    /// <summary>A buffed value that is itself raised by a buffed value would ask for itself without end.</summary>
    private static float Buffed(InventoryItem carrier, ShipEquipment aboard, bool isNested) =>
        isNested ? carrier.Value : Raise(carrier.Value, PerksAttribute.Attribute.BASE_VALUE, carrier.ItemData, carrier, aboard, true).FinalValue;

    /// <summary>The items that a perk can be fitted to, for show.</summary>
    public static List<ItemRow> GetCompatibleItems(PerkItemRow perk) =>
        [.. StaticData.Items.Where(row => row.ShowInPerkInfo && perk.Suits(row))];
}
