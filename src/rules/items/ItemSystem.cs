using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>Computes the stats of ships and items with all bonuses from perks, passive items and crew. Screens and battles use the same results.</summary>
public static class ItemSystem
{
    /// <summary>A base value with its bonuses, separately for the crew and for fitted items. Multiplicative ones are shares: 0.1 adds 10%.</summary>
    public record struct Stat(float BaseValue, float CrewBonusAdditive = 0, float CrewBonusMultiplicative = 0, float ItemBonusAdditive = 0, float ItemBonusMultiplicative = 0)
    {
        public readonly float FinalValue => (BaseValue + CrewBonusAdditive + ItemBonusAdditive) * (1 + CrewBonusMultiplicative + ItemBonusMultiplicative);
    }

    private static BaseItemRow? Row(InventoryItemBase? item, uint? id) => item?.BaseData ?? (id is { } type ? BaseItemRow.GetRow<BaseItemRow>(type) : null);

    /// <summary>Computes a stat of a ship or item with all bonuses; null if it has no such stat.</summary>
    /// <param name="itemTypeId">The type to use if there is no item.</param>
    /// <param name="expOverride">The experience to assume instead of the item's own.</param>
    public static Stat? ComputeStatEx(PerksAttribute.Attribute stat, InventoryItemBase? item, uint? itemTypeId, uint? expOverride, ShipEquipment equipment)
    {
        if (GetBaseStat(stat, item, itemTypeId, expOverride) is not { } value)
            return null;
        // What a mirror shield reflects grows with its value.
        if (stat == PerksAttribute.Attribute.REFLECTION && item is InventoryItem { ItemData: { Reflection: > 0, ChargeBackStore: not > 0 } } mirror)
            value *= Growth(mirror, equipment);
        return AddBonuses(value, stat, Row(item, itemTypeId), item, equipment);
    }

    /// <summary>Adds all bonuses for a stat to a given base value.</summary>
    /// <param name="row">The type of the ship or item that the value belongs to.</param>
    /// <param name="item">The owned item, if there is one: its own perks count too.</param>
    public static Stat AddBonuses(float value, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItemBase? item, ShipEquipment equipment) =>
        AddBonuses(value, stat, row, item, equipment, isNested: false);

    private static Stat AddBonuses(float value, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItemBase? item, ShipEquipment equipment, bool isNested)
    {
        var result = new Stat(value);
        if (item is InventoryItem own)
            AddPerks(ref result, stat, row, own, true, equipment, isNested);
        foreach (var other in equipment.Items)
        {
            if (other.Index != item?.Index)
                AddPerks(ref result, stat, row, other, false, equipment, isNested);
        }
        foreach (var perk in equipment.Crew)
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

    /// <summary>Adds the bonuses of one fitted item: by the perks that are set into it and, if it is a passive item, by its own effects.</summary>
    /// <param name="isOwn">Whether the stat belongs to this very item, so that perks for "this item" count too.</param>
    private static void AddPerks(ref Stat result, PerksAttribute.Attribute stat, BaseItemRow? row, InventoryItem carrier, bool isOwn, ShipEquipment equipment, bool isNested)
    {
        foreach (var set in carrier.Perks)
        {
            foreach (var id in ItemPerksRow.Get(set).Perks)
            {
                if (CrewPerksRow.GetOrDefault(id) is { } perk && (perk.Scope == PerksScope.Scope.SELF || isOwn && perk.Scope == PerksScope.Scope.THIS_ITEM) && FilterPerk(perk, row, stat))
                    AccumulateAttributes(ref result, perk, carrier, carrier.Value, equipment, isNested);
            }
        }
        if (carrier.ItemData.Type != ItemType.Type.STAT || carrier.Stats is not { } passive)
            return;
        foreach (var id in passive.Perks)
        {
            var perk = EffectPerksRow.Get(id);
            if (perk.Scope == (isOwn ? PerksScope.Scope.THIS_ITEM : PerksScope.Scope.SELF) && FilterPerk(perk, row, stat))
                AccumulateAttributes(ref result, perk, carrier, Buffed(carrier, equipment, isNested), equipment, isNested);
        }
    }

    /// <summary>The value of a stat without bonuses; null if the ship or item has no such stat.</summary>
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
    public static Stat ChargeBackCapStat(InventoryItem item, ShipEquipment equipment) => new(item.ItemData.ChargeBackCap is { } cap ? cap * Growth(item, equipment) : 0);

    /// <summary>The factor between the item's value with bonuses and its value at the first level of its stage.</summary>
    private static float Growth(InventoryItem item, ShipEquipment equipment) => Buffed(item, equipment, false) / item.ItemData.ValueBase;

    /// <summary>Whether a perk changes this stat of ships or items of this type.</summary>
    public static bool FilterPerk(BasePerkRow perk, BaseItemRow? row, PerksAttribute.Attribute stat)
    {
        // A repair that lasts longer repairs more, so bonuses to its duration count for its value.
        var isProlonged = stat == PerksAttribute.Attribute.BASE_VALUE && perk.Attribute == PerksAttribute.Attribute.DURATION && SkillRow.Get((row as ItemRow)?.TypeID)?.HealsOverTime == true;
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

    /// <summary>Adds the bonus of one perk.</summary>
    /// <param name="carrier">The item that has the perk.</param>
    /// <param name="carrierValue">The carrier's value, for perks that multiply it.</param>
    private static void AccumulateAttributes(ref Stat stat, BasePerkRow perk, InventoryItem carrier, float carrierValue, ShipEquipment equipment, bool isNested)
    {
        var value = perk.AttributeValue ?? 0;
        switch (perk.AttributeOperation)
        {
            case PerksAttributeOperation.Operation.MULTIPLICATIVE: stat.ItemBonusMultiplicative += value; break;
            case PerksAttributeOperation.Operation.ADDITIVE: stat.ItemBonusAdditive += value; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE: stat.ItemBonusMultiplicative += value * carrierValue; break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE: stat.ItemBonusAdditive += value * carrierValue; break;
            case PerksAttributeOperation.Operation.MULTIPLICATIVE_BASE_BUFFED: stat.ItemBonusMultiplicative += Buffed(carrier, equipment, isNested); break;
            case PerksAttributeOperation.Operation.ADDITIVE_BASE_BUFFED: stat.ItemBonusAdditive += Buffed(carrier, equipment, isNested); break;
        }
    }

    /// <summary>An item's value with its bonuses. Nested calls get it without them, or two items that raise each other would recurse without end.</summary>
    private static float Buffed(InventoryItem carrier, ShipEquipment equipment, bool isNested) =>
        isNested ? carrier.Value : AddBonuses(carrier.Value, PerksAttribute.Attribute.BASE_VALUE, carrier.ItemData, carrier, equipment, true).FinalValue;

    /// <summary>The items that a perk can be fitted to, as its description lists them.</summary>
    public static List<ItemRow> GetCompatibleItems(PerkItemRow perk) =>
        [.. StaticData.Items.Where(row => row.ShowInPerkInfo && perk.Suits(row))];
}
