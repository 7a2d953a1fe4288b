using Zorth.Data;
using Zorth.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;
using Operation = Zorth.Data.PerksAttributeOperation.Operation;

namespace Zorth.Practice;

/// <summary>A ship as it goes into battle: its level, what is fitted to it, and what the officers add.</summary>
public sealed class Fitting(ShipRow ship, int level, IReadOnlyList<FittedItem> items, IReadOnlyList<CrewPerksRow>? crew = null)
{
    public ShipRow Ship { get; } = ship;

    public int Level { get; } = level;

    public IReadOnlyList<FittedItem> Items { get; } = items;

    /// <summary>The officers' perks, with the values of their talents' levels.</summary>
    public IReadOnlyList<CrewPerksRow> Crew { get; } = crew ?? [];

    public IEnumerable<FittedItem> SkillItems => Items.Where(item => item.Row.Type == ItemType.Type.SKILL);

    /// <summary>What the ship and its items are worth together.</summary>
    public uint Power => ShipLevelRow.GetLevelsForShip(Ship.IDText).LastOrDefault(row => row.Level <= Level)?.PowerLevel + (uint)Items.Sum(item => item.Power) ?? 0;

    public uint HitPoints
    {
        get
        {
            var levels = ShipLevelRow.GetLevelsForShip(Ship.IDText);
            return (uint)Compute(Attribute.HIT_POINTS, levels[Math.Clamp(Level, 1, levels.Count) - 1].HP);
        }
    }

    /// <summary>A figure of the ship itself; the table's limit holds.</summary>
    public float Compute(Attribute attribute, float basis, float cap = float.MaxValue) => MathF.Min(Compute(attribute, basis, null, Ship.Group), cap);

    /// <summary>A figure of one of its items: (base + additions) × (1 + shares), as the screens show it.</summary>
    public float Compute(Attribute attribute, float basis, FittedItem item) => Compute(attribute, basis, item, item.Row.Groups);

    private float Compute(Attribute attribute, float basis, FittedItem? of, IReadOnlyList<string> groups)
    {
        var (plus, share) = (0f, 0f);
        void Add(BasePerkRow perk, float carrier)
        {
            if (perk.Type != PerksType.Type.STAT || perk.Attribute != attribute || !(string.IsNullOrEmpty(perk.SkillGroup) || groups.Contains(perk.SkillGroup)))
                return;
            var value = perk.AttributeValue ?? 0;
            switch (perk.AttributeOperation)
            {
                case Operation.MULTIPLICATIVE: share += value; break;
                case Operation.ADDITIVE: plus += value; break;
                case Operation.MULTIPLICATIVE_BASE or Operation.MULTIPLICATIVE_BASE_BUFFED: share += value * carrier; break;
                case Operation.ADDITIVE_BASE or Operation.ADDITIVE_BASE_BUFFED: plus += value * carrier; break;
            }
        }

        foreach (var item in Items)
        {
            foreach (var perk in item.PerkRows)
            {
                if (perk.Scope == PerksScope.Scope.SELF || perk.Scope == PerksScope.Scope.THIS_ITEM && item == of)
                    Add(perk, item.Value);
            }
            if (item.Row.Type != ItemType.Type.STAT)
                continue;
            foreach (var perk in StatsRow.Get(item.Row.TypeID!).Perks.Select(EffectPerksRow.Get))
            {
                if (perk.Scope == (item == of ? PerksScope.Scope.THIS_ITEM : PerksScope.Scope.SELF))
                    Add(perk, item.Value);
            }
        }
        // An officer's value stands for itself.
        foreach (var perk in Crew)
            Add(perk, 1);
        return (basis + plus) * (1 + share);
    }
}
