using Zorth.Data;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice;

/// <summary>A ship as it goes into battle: its level, what is fitted to it, and what the officers add.</summary>
public sealed class Fitting
{
    private readonly Aboard m_aboard;
    private readonly Lazy<(float Reflection, (float Share, float Cap) Store)> m_shields;

    /// <param name="crew">The officers' perks, with the values of their talents' levels.</param>
    public Fitting(ShipRow ship, int level, IReadOnlyList<InventoryItem> items, IReadOnlyList<CrewPerksRow>? crew = null)
    {
        (Ship, Level) = (ship, Math.Clamp(level, 1, (int)InventoryShip.CalculateMaxLevel(ship.ID)));
        m_aboard = new Aboard(items, crew ?? []);
        m_shields = new(FindShields);
    }

    public ShipRow Ship { get; }

    /// <summary>The item that the hull is painted with; 0 for the yard's own colour.</summary>
    public uint Paint { get; set; }

    public int Level { get; }

    /// <summary>Each in a slot of its own.</summary>
    public IReadOnlyList<InventoryItem> Items => m_aboard.Items;

    public IEnumerable<InventoryItem> SkillItems => Items.Where(item => item.ItemData.Type == ItemType.Type.SKILL);

    private uint Xp => InventoryShip.XPForLevel((uint)Level);

    /// <summary>What the ship and its items are worth together.</summary>
    public uint Power => (uint)(InventoryShip.CalculatePowerLevel(Ship.ID, Xp) + Items.Sum(item => item.Power));

    public uint HitPoints => (uint)Compute(Attribute.HIT_POINTS, InventoryShip.CalculateHealth(Ship.ID, Xp));

    /// <summary>The share of each hit that goes back to the shooter at once.</summary>
    public float Reflection => m_shields.Value.Reflection;

    /// <summary>The share of each hit that is stored to be thrown back, and how much there is room for.</summary>
    public (float Share, float Cap) Store => m_shields.Value.Store;

    private (float, (float, float)) FindShields()
    {
        float Share(InventoryItem item) => ItemSystem.ComputeStatEx(Attribute.REFLECTION, item, null, null, m_aboard)!.Value.FinalValue;
        var stores = Items.Where(item => item.ItemData.ChargeBackStore > 0).ToList();
        return (Items.Where(item => item.ItemData.Reflection > 0).Except(stores).Sum(Share), (stores.Sum(Share), stores.Sum(item => ItemSystem.ChargeBackCapStat(item, m_aboard).FinalValue)));
    }

    /// <summary>The items as others are told of them.</summary>
    public IEnumerable<Proto.Item> MakeItems() => Items.Select((item, place) =>
    {
        var told = new Proto.Item { type = item.TypeID, xp = (uint)item.TotalXP, index = place };
        told.perks.AddRange(item.Perks);
        return told;
    });

    /// <summary>A figure of the ship itself; the table's limit holds.</summary>
    public float Compute(Attribute attribute, float basis, float cap = float.MaxValue) =>
        MathF.Min(ItemSystem.Raise(basis, attribute, Ship, null, m_aboard).FinalValue, cap);

    /// <summary>A figure of one of its items.</summary>
    public float Compute(Attribute attribute, float basis, InventoryItem item) => ItemSystem.Raise(basis, attribute, item.ItemData, item, m_aboard).FinalValue;
}
