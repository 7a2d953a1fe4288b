/*
 * Turns a chest's table lines into loot: each line that the player's level allows is handled by
 * its grant and adds to one shared result. The draws use one random generator in table order, so
 * adding or moving a random line changes what later ones give for the same seed.
 */
using System.Globalization;
using Zorth.Data;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Draws what a chest contains, by the same table that tells players its contents.</summary>
public static class ChestContents
{
    /// <param name="description">The text id of the chest's contents in that table.</param>
    public static Loot Draw(WorldTables tables, string? description, PlayerProgress progress, Random random)
    {
        var loot = new Loot([], []);
        foreach (var line in tables.Boxes[description ?? ""])
        {
            if (line.MinLevel is { } level && progress.Level < level)
                continue;
            // Only plain digits are read: "25" gives 25, but null, "1-3" or a number too large for
            // an int gives 1. ITEM and PERK ignore the count and add one item.
            var count = int.TryParse(line.Count, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 1;
            switch (line.Grant)
            {
                case "ITEM":
                    loot.ItemIds.Add(RandomLoot.DrawItem(random, progress, RandomLoot.DrawRarity(random, line.Odds)).ID);
                    break;
                case "PERK":
                    loot.ItemIds.Add(RandomLoot.DrawPerk(random, RandomLoot.DrawRarity(random, line.Odds)).ID);
                    break;
                case "EXACT":
                    loot.ItemIds.AddRange(Enumerable.Repeat(BaseItemRow.GetRow<BaseItemRow>(line.Icon!)!.ID, count));
                    break;
                // Without a next ship no case matches, so the line adds nothing.
                case "SHIP_PIECE" when RandomLoot.FindNextShipToCollect(progress) is { } ship:
                    loot.Resources.Add(new Price(ShipPieces.TypeOf(ship)!.Value, count));
                    break;
                case null when Enum.TryParse<ResourceType.Type>(line.Icon, out var resource):
                    loot.Resources.Add(new Price(resource, count));
                    break;
            }
        }
        return loot;
    }
}
