using System.Globalization;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Compares what a box gave with what it had promised.</summary>
/// <param name="expected">What the box advertises; each entry serves once.</param>
public sealed class LuckyTest(List<BaseRow> expected)
{
    private readonly bool m_hasPromises = expected.Count > 0;

    /// <summary>By how many ranks of rarity the best reward beats its promise.</summary>
    public int Grade { get; private set; }

    public static List<BaseRow> Promised(string? description)
    {
        var promised = new List<BaseRow>();
        foreach (var row in BoxUIDescriptionRow.GetDescriptions(description) ?? [])
        {
            var count = string.IsNullOrEmpty(row.Count) ? 1 : int.Parse(row.Count, CultureInfo.InvariantCulture);
            if (count <= 0)
                continue;
            if (StaticData.Resources.FirstOrDefault(resource => resource.ResourceID.ToString() == row.Icon) is { } found)
                promised.Add(found);
            else if (string.IsNullOrEmpty(row.PreDescription) && row.Icon != null && BaseItemRow.GetRow<BaseItemRow>(row.Icon) is { } item)
                promised.AddRange(Enumerable.Repeat<BaseRow>(item, item is ItemPieceRow ? 1 : count));
        }
        return promised;
    }

    private static int RarityOf(BaseRow row) => row switch
    {
        ResourcesRow resource => resource.Rarity ?? 1,
        BaseItemRow item => item.Rarity,
        _ => 1,
    };

    private static bool IsSameKind(BaseRow a, BaseRow b) => (a, b) switch
    {
        // The materials of all ranks are one kind; the rank stands at the name's end.
        (ResourcesRow first, ResourcesRow second) => first.ResourceID.ToString()[..^2] == second.ResourceID.ToString()[..^2],
        (BaseItemRow first, BaseItemRow second) => BaseItemRow.GetType(first.ID) == BaseItemRow.GetType(second.ID),
        _ => false,
    };

    public bool IsLucky(BaseRow reward, int rarity)
    {
        var best = 1;
        foreach (var entry in expected)
        {
            if (!IsSameKind(entry, reward))
                continue;
            best = Math.Max(best, RarityOf(entry));
            if (RarityOf(entry) != rarity)
                continue;
            expected.Remove(entry);
            return false;
        }
        if (!m_hasPromises)
            return false;
        Grade = Math.Max(Grade, rarity - best);
        return true;
    }
}
