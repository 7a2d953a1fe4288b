using Zorth.Data;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice;

/// <summary>Computes a ship's values in battle from its type, level, items and crew.</summary>
public sealed class Fitting
{
    private readonly ShipEquipment m_aboard;
    private readonly Lazy<(float Reflection, (float Share, float Cap) Store)> m_shields;

    /// <param name="crew">The crew's perks, with their values at the talents' levels.</param>
    public Fitting(ShipRow ship, int level, IReadOnlyList<InventoryItem> items, IReadOnlyList<CrewPerksRow>? crew = null)
    {
        (Ship, Level) = (ship, Math.Clamp(level, 1, (int)InventoryShip.CalculateMaxLevel(ship.ID)));
        m_aboard = new ShipEquipment(items, crew ?? []);
        m_shields = new(FindShields);
    }

    public ShipRow Ship { get; }

    /// <summary>The item id of the ship's skin; 0 for none.</summary>
    public uint Skin { get; set; }

    public int Level { get; }

    /// <summary>The fitted items, by slot.</summary>
    public IReadOnlyList<InventoryItem> Items => m_aboard.Items;

    public IEnumerable<InventoryItem> SkillItems => Items.Where(item => item.ItemData.Type == ItemType.Type.SKILL);

    private uint Xp => InventoryShip.XPForLevel((uint)Level);

    /// <summary>The power score of the ship with its items.</summary>
    public uint PowerScore => (uint)(InventoryShip.CalculatePowerLevel(Ship.ID, Xp) + Items.Sum(item => item.Power));

    public uint HitPoints => (uint)Compute(Attribute.HIT_POINTS, InventoryShip.CalculateHealth(Ship.ID, Xp));

    /// <summary>The share of each hit that is reflected to the shooter at once.</summary>
    public float Reflection => m_shields.Value.Reflection;

    /// <summary>The share of each hit that is stored to be shot back, and the most that can be stored.</summary>
    public (float Share, float Cap) ChargeBack => m_shields.Value.Store;

    private (float, (float, float)) FindShields()
    {
        float Share(InventoryItem item) => ItemSystem.ComputeStatEx(Attribute.REFLECTION, item, null, null, m_aboard)!.Value.FinalValue;
        var stores = Items.Where(item => item.ItemData.ChargeBackStore > 0).ToList();
        return (Items.Where(item => item.ItemData.Reflection > 0).Except(stores).Sum(Share), (stores.Sum(Share), stores.Sum(item => ItemSystem.ChargeBackCapStat(item, m_aboard).FinalValue)));
    }

    /// <summary>Makes the items as messages describe them to other players.</summary>
    public IEnumerable<Proto.Item> MakeItems() => Items.Select((item, place) =>
    {
        var told = new Proto.Item { type = item.TypeID, xp = (uint)item.TotalXP, index = place };
        told.perks.AddRange(item.Perks);
        return told;
    });

    /// <summary>Computes an attribute of the ship with all bonuses, up to a limit.</summary>
    public float Compute(Attribute attribute, float basis, float cap = float.MaxValue) =>
        MathF.Min(ItemSystem.AddBonuses(basis, attribute, Ship, null, m_aboard).FinalValue, cap);

    /// <summary>Computes an attribute of one of its items with all bonuses.</summary>
    public float Compute(Attribute attribute, float basis, InventoryItem item) => ItemSystem.AddBonuses(basis, attribute, item.ItemData, item, m_aboard).FinalValue;
}
