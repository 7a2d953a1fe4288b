using System.Globalization;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Compares the rewards of a box with those that it promises, to tell which ones are better than expected.</summary>
/// <param name="expected">What the box promises. Each entry is removed once a reward has matched it.</param>
public sealed class LuckyTest(List<LuckyTest.Promise> expected)
{
    /// <summary>A promised reward: something of a kind, of at most this rarity.</summary>
    public readonly record struct Promise(string Kind, int Rarity);

    private readonly Dictionary<string, int> m_best = expected.GroupBy(entry => entry.Kind).ToDictionary(kind => kind.Key, kind => kind.Max(entry => entry.Rarity));

    /// <summary>By how many ranks of rarity the best reward so far exceeds its promise.</summary>
    public int Grade { get; private set; }

    public static List<Promise> GetPromises(string? description) => [.. (BoxUIDescriptionRow.GetDescriptions(description) ?? []).SelectMany(PromisesOf)];

    private static IEnumerable<Promise> PromisesOf(BoxUIDescriptionRow row)
    {
        var count = string.IsNullOrEmpty(row.Count) ? 1 : int.Parse(row.Count, CultureInfo.InvariantCulture);
        if (count <= 0)
            return [];
        if (StaticData.Resources.FirstOrDefault(resource => resource.ResourceID.ToString() == row.Icon) is { } found)
            return [Of(found)];
        if (row.Icon != null && BaseItemRow.GetRow<BaseItemRow>(row.Icon) is { } item)
            return Enumerable.Repeat(Of(item), item is ItemPieceRow ? 1 : count);
        return row.Grant switch
        {
            "ITEM" => Enumerable.Repeat(new Promise(nameof(BaseItemRow.ItemCategory.Item), LikeliestRarity(row)), count),
            "PERK" => Enumerable.Repeat(new Promise(nameof(BaseItemRow.ItemCategory.Perk), LikeliestRarity(row)), count),
            // They are pieces of any ship, so their rarity is never a surprise.
            "SHIP_PIECE" => [new Promise(nameof(BaseItemRow.ItemCategory.Piece), int.MaxValue)],
            _ => [],
        };
    }

    private static int LikeliestRarity(BoxUIDescriptionRow row)
    {
        float?[] odds = [row.Probability_R1, row.Probability_R2, row.Probability_R3, row.Probability_R4, row.Probability_R5];
        return Array.IndexOf(odds, odds.Max()) + 1;
    }

    private static Promise Of(BaseRow row) => row switch
    {
        // The materials of all ranks are one kind; the rank stands at the name's end.
        ResourcesRow resource => new Promise(resource.ResourceID.ToString()[..^2], resource.Rarity ?? 1),
        BaseItemRow item => new Promise(BaseItemRow.GetType(item.ID).ToString(), item.Rarity),
        _ => default,
    };

    /// <summary>Whether a reward is better than promised. If it isn't, its promise is used up.</summary>
    public bool IsLucky(BaseRow reward, int rarity)
    {
        if (m_best.Count == 0)
            return false;
        var kind = Of(reward).Kind;
        var best = m_best.GetValueOrDefault(kind, 1);
        Grade = Math.Max(Grade, rarity - best);
        var promised = expected.FindIndex(entry => entry.Kind == kind && entry.Rarity >= rarity);
        if (promised < 0)
            return true;
        expected.RemoveAt(promised);
        return false;
    }
}
