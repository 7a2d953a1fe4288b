using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>An item in a ship's slot.</summary>
public sealed record FittedItem(ItemRow Row, uint Xp, IReadOnlyList<uint> Perks)
{
    /// <summary>An item without perks at a level of its stage, from 1.</summary>
    public static FittedItem AtLevel(ItemRow row, int level)
    {
        var curve = CurveOf(row);
        return new FittedItem(row, curve == null ? 0 : (uint)curve[Math.Clamp(level, 1, curve.Count) - 1], []);
    }

    private static List<int>? CurveOf(ItemRow row) => StaticData.XPCurves.FirstOrDefault(curve => curve.CurveID == row.CurveID)?.Values;

    public int Level => CurveOf(Row) is { } curve ? Math.Max(1, curve.Count(xp => xp <= Xp)) : 1;

    /// <summary>The item's strength at its level, without perks and crew.</summary>
    public float Value => AtLevel(Row.ValueBase, Row.ValueMax);

    /// <summary>What it is worth with its perks, as the harbour counts it.</summary>
    public int Power
    {
        get
        {
            var perks = Perks.Select(ItemPerksRow.Get).ToList();
            return (int)MathF.Floor((1 + perks.Sum(perk => perk.PowerLevelFactor ?? 0)) * (MathF.Floor(AtLevel(Row.PowerLevelBase, Row.PowerLevelMax)) + perks.Sum(perk => perk.PowerLevel ?? 0)));
        }
    }

    private float AtLevel(float first, float last)
    {
        var steps = (CurveOf(Row)?.Count ?? 1) - 1;
        return steps < 1 ? last : first + (last - first) * Math.Clamp((Level - 1f) / steps, 0, 1);
    }

    public IEnumerable<BasePerkRow> PerkRows => Perks.SelectMany(id => ItemPerksRow.Get(id).Perks).Select(CrewPerksRow.GetOrDefault).OfType<BasePerkRow>();

    public Proto.Item ToMessage(int index)
    {
        var item = new Proto.Item { type = Row.ID, xp = Xp, index = index };
        item.perks.AddRange(Perks);
        return item;
    }
}
