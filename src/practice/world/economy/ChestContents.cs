using System.Globalization;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The items and resources from an opened chest.</summary>
public sealed record Loot(List<uint> Things, List<Price> Resources);

/// <summary>Draws what a chest contains, by the table that its description shows.</summary>
public static class ChestContents
{
    public static Loot Open(WorldTables tables, string? description, PlayerProgress means, Random random)
    {
        var loot = new Loot([], []);
        foreach (var line in tables.Boxes[description ?? ""])
        {
            if (line.MinLevel is { } level && means.Level < level)
                continue;
            var count = int.TryParse(line.Count, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 1;
            switch (line.Grant)
            {
                case "ITEM":
                    loot.Things.Add(RandomLoot.Item(random, means, RandomLoot.Rarity(random, line.Odds)).ID);
                    break;
                case "PERK":
                    loot.Things.Add(RandomLoot.Perk(random, RandomLoot.Rarity(random, line.Odds)).ID);
                    break;
                case "EXACT":
                    loot.Things.AddRange(Enumerable.Repeat(BaseItemRow.GetRow<BaseItemRow>(line.Icon!)!.ID, count));
                    break;
                case "SHIP_PIECE" when RandomLoot.NextShip(means) is { } ship:
                    loot.Resources.Add(new Price(RandomLoot.PieceOf(ship)!.Value, count));
                    break;
                case null when Enum.TryParse<ResourceType.Type>(line.Icon, out var resource):
                    loot.Resources.Add(new Price(resource, count));
                    break;
            }
        }
        return loot;
    }
}
