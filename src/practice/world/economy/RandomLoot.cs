using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Draws random items and perks for chests and offers.</summary>
public static class RandomLoot
{
    /// <summary>Draws a rarity, from 1, by the odds of each.</summary>
    public static int DrawRarity(Random random, IReadOnlyList<float> odds)
    {
        var roll = random.NextSingle();
        for (var i = 0; i < odds.Count; i++)
        {
            if (roll < odds[i])
                return i + 1;
            roll -= odds[i];
        }
        return odds.Count;
    }

    /// <summary>Draws an item of a rarity: half the time a better version of a fitted one, else any.</summary>
    public static ItemRow DrawItem(Random random, PlayerProgress progress, int rarity)
    {
        var all = StaticData.Items.Where(item => item is { Evolution: 1, ObsoleteItem: not true, SlotCategory: not (null or "COSMETIC") } && item.Rarity == rarity).ToList();
        var better = all.Where(item => progress.Fitted.Any(fitted => fitted.Rarity < rarity && FamilyOf(fitted) == FamilyOf(item))).ToList();
        return PickRandom(random, better.Count > 0 && random.Next(2) == 0 ? better : all);
    }

    public static PerkItemRow DrawPerk(Random random, int rarity) => PickRandom(random, [.. StaticData.PerkItems.Where(perk => perk.Rarity == rarity)]);

    /// <summary>The text id of an item without its rarity and stage.</summary>
    public static string FamilyOf(ItemRow item) => item.IDText[..item.IDText.LastIndexOf("_R", StringComparison.Ordinal)];

    private static T PickRandom<T>(Random random, List<T> choice) => choice[random.Next(choice.Count)];

    /// <summary>Finds the ship that the player gets pieces of now; null if there is none.</summary>
    public static ShipRow? FindNextShipToCollect(PlayerProgress progress) => ShipPieces.FindNextShip(progress.Ships.Contains, progress.GetBalance);
}
