using Zorth.Proto;
using Type = Zorth.Data.ResourceType.Type;

namespace Zorth.Practice;

/// <summary>Decides what the chests of the treasure dive hold, and what its rescues cost.</summary>
public static class TreasureDive
{
    public const int FirstCaptainLevel = 6;
    public const int LevelCount = 25;
    public const int ChestsPerLevel = 5;

    /// <summary>The price in pearls of another dive before the next free one.</summary>
    public const int ExtraDivePrice = 60;

    /// <summary>The time between two free dives.</summary>
    public static readonly TimeSpan FreeDiveInterval = TimeSpan.FromHours(20);

    private static readonly int[] s_rescuePrices = [0, 20, 40, 80, 160];

    /// <summary>The price in pearls of going on after a mine.</summary>
    /// <param name="rescues">The number of rescues in this dive so far.</param>
    public static int RescuePrice(int rescues) => s_rescuePrices[Math.Min(rescues, s_rescuePrices.Length - 1)];

    /// <summary>The rarities of the three items that every fifth level holds; empty for the others.</summary>
    public static int[] RaritiesAt(int level) => level switch
    {
        5 => [1, 1, 2],
        10 => [2, 2, 3],
        15 => [2, 3, 3],
        20 => [3, 3, 4],
        25 => [4, 4, 5],
        _ => [],
    };

    /// <summary>Draws the chests of a level in random order, each with one reward; the empty one is the mine.</summary>
    public static IReadOnlyList<Reward> DrawChests(int level, PlayerProgress progress, Random random)
    {
        Reward Make(Type type, int amount) => new() { resource = new Resource { type = type, amount = (uint)amount } };
        var material = Type.SC_UPGRADE_R1 + Math.Min(level / 5, 4);
        Reward[] chests = RaritiesAt(level) is { Length: > 0 } rarities
            ? [.. rarities.Select(rarity => new Reward { item_id = RandomLoot.DrawItem(random, progress, rarity).ID }), Make(Type.HC, level), new Reward()]
            : [Make(Type.SC_ITEM, 80 + 10 * level), Make(Type.SC_CREW, 40 + 5 * level), Make(material, 5), Make(Type.HC, 3 + level / 5), new Reward()];
        random.Shuffle(chests);
        return chests;
    }
}
