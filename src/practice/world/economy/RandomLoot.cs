using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What chests and other surprises hold.</summary>
public static class RandomLoot
{
    /// <summary>A rarity from 1 by its odds.</summary>
    public static int Rarity(Random random, IReadOnlyList<float> odds)
    {
        var throwed = random.NextSingle();
        for (var i = 0; i < odds.Count; i++)
        {
            if (throwed < odds[i])
                return i + 1;
            throwed -= odds[i];
        }
        return odds.Count;
    }

    /// <summary>An item of a rarity: half the time one that makes an item aboard better, else any.</summary>
    public static ItemRow Item(Random random, PlayerProgress means, int rarity)
    {
        var all = StaticData.Items.Where(item => item is { Evolution: 1, ObsoleteItem: not true, SlotCategory: not (null or "COSMETIC") } && item.Rarity == rarity).ToList();
        var better = all.Where(item => means.Fitted.Any(fitted => fitted.Rarity < rarity && FamilyOf(fitted) == FamilyOf(item))).ToList();
        return Any(random, better.Count > 0 && random.Next(2) == 0 ? better : all);
    }

    public static PerkItemRow Perk(Random random, int rarity) => Any(random, [.. StaticData.PerkItems.Where(perk => perk.Rarity == rarity)]);

    /// <summary>The text id of an item without its rarity and stage.</summary>
    public static string FamilyOf(ItemRow item) => item.IDText[..item.IDText.LastIndexOf("_R", StringComparison.Ordinal)];

    private static T Any<T>(Random random, List<T> choice) => choice[random.Next(choice.Count)];

    /// <summary>The ship that pieces go to: the missing one that is open first and hasn't got its price together.</summary>
    public static ShipRow? NextShip(PlayerProgress means) => StaticData.Ships.Data
        .Where(ship => PieceOf(ship) is { } piece && !means.Ships.Contains(ship) && means.Balance(piece) < ship.BuyPrice)
        .MinBy(ship => ship.CaptainRequirement);

    /// <summary>The resource that a ship is built of; null for those that are bought.</summary>
    public static ResourceType.Type? PieceOf(ShipRow ship) => StaticData.Resources.FirstOrDefault(row => row.ShipID == ship.IDText && row.ResourceID == ship.BuyCurrency)?.ResourceID;
}
