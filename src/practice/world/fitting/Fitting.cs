using Zorth.Data;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice;

/// <summary>Computes a ship's values in battle from its type, level, items and crew.</summary>
public sealed class Fitting
{
    private readonly ShipEquipment m_equipment;
    private readonly Lazy<(float Reflection, (float Share, float Cap) Store)> m_shields;

    /// <param name="crew">The crew's perks, with their values at the talents' levels.</param>
    public Fitting(ShipRow ship, int level, IReadOnlyList<InventoryItem> items, IReadOnlyList<CrewPerksRow>? crew = null)
    {
        (Ship, Level) = (ship, Math.Clamp(level, 1, (int)InventoryShip.CalculateMaxLevel(ship.ID)));
        m_equipment = new ShipEquipment(items, crew ?? []);
        m_shields = new(ComputeShields);
    }

    public ShipRow Ship { get; }

    /// <summary>The item id of the ship's skin; 0 for none.</summary>
    public uint Skin { get; set; }

    public int Level { get; }

    /// <summary>The fitted items, ordered by slot. Empty slots are left out, so an item's place here may differ from its slot.</summary>
    public IReadOnlyList<InventoryItem> Items => m_equipment.Items;

    public IEnumerable<InventoryItem> SkillItems => Items.Where(item => item.ItemData.Type == ItemType.Type.SKILL);

    private uint Xp => InventoryShip.XPForLevel((uint)Level);

    /// <summary>The power score of the ship with its items.</summary>
    public uint PowerScore => (uint)(InventoryShip.CalculatePowerLevel(Ship.ID, Xp) + Items.Sum(item => item.Power));

    /// <summary>The points of the hull, rounded as the shipyard shows them.</summary>
    public uint HitPoints => (uint)MathF.Round(Compute(Attribute.HIT_POINTS, InventoryShip.CalculateHealth(Ship.ID, Xp)), MidpointRounding.AwayFromZero);

    /// <summary>The share of each hit that is reflected to the shooter at once.</summary>
    public float Reflection => m_shields.Value.Reflection;

    /// <summary>The share of each hit that is stored to be shot back, and the most that can be stored.</summary>
    public (float Share, float Cap) ChargeBack => m_shields.Value.Store;

    private (float, (float, float)) ComputeShields()
    {
        float Share(InventoryItem item) => ItemSystem.ComputeStatEx(Attribute.REFLECTION, item, null, null, m_equipment)!.Value.FinalValue;
        var stores = Items.Where(item => item.ItemData.ChargeBackStore > 0).ToList();
        return (Items.Where(item => item.ItemData.Reflection > 0).Except(stores).Sum(Share), (stores.Sum(Share), stores.Sum(item => ItemSystem.ChargeBackCapStat(item, m_equipment).FinalValue)));
    }

    /// <summary>Makes the items as messages describe them to other players; their index is the place in <see cref="Items"/>.</summary>
    public IEnumerable<Proto.Item> MakeItems() => Items.Select((item, place) =>
    {
        var message = new Proto.Item { type = item.TypeID, xp = (uint)item.TotalXP, index = place };
        message.perks.AddRange(item.Perks);
        return message;
    });

    /// <summary>Computes an attribute of the ship with all bonuses, up to a limit.</summary>
    public float Compute(Attribute attribute, float baseValue, float cap = float.MaxValue) =>
        MathF.Min(ItemSystem.AddBonuses(baseValue, attribute, Ship, null, m_equipment).FinalValue, cap);

    /// <summary>Computes an attribute of one of its items with all bonuses.</summary>
    public float Compute(Attribute attribute, float baseValue, InventoryItem item) => ItemSystem.AddBonuses(baseValue, attribute, item.ItemData, item, m_equipment).FinalValue;
}
