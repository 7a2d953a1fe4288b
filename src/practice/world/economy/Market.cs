using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;
using Type = Zorth.Data.ResourceType.Type;

namespace Zorth.Practice;

/// <summary>Draws the market's offers.</summary>
public static class Market
{
    /// <summary>How long offers last. New ones are drawn at the start of each period of this length, or this long after the player has renewed them early.</summary>
    public static readonly TimeSpan RefreshInterval = TimeSpan.FromHours(8);

    private const float Discount = 0.2f;

    /// <summary>Draws the ten offers. They depend on what the player owns now, so store them until the next ones are due.</summary>
    /// <param name="isGiftDue">Whether the first offer is the free gift of the day.</param>
    public static IReadOnlyList<MarketOffer> DrawOffers(PlayerProgress progress, bool isGiftDue, Random random)
    {
        var first = OfferItem(random, progress, 2, []);
        return
        [
            isGiftDue ? new MarketOffer(IdOf(PickRandom(random, ["STACK_SC_ITEM_200", "STACK_SC_CREW_100", "STACK_SC_UPGRADE_R1_10", "STACK_SC_UPGRADE_R2_10"])), new Price(Type.HC, 0))
                : OfferAtTablePrice("STACK_SC_ITEM_200"),
            OfferExchange(progress, Type.SC_EVOLVE_R1, 15, "EVOLVE", 5),
            progress.IsCrewFullyTrained
                ? new MarketOffer(IdOf("STACK_SC_ITEM_1000"), new Price(Type.SC_CREW, 600))
                : OfferExchange(progress, Type.SC_UPGRADE_R1, 30, "UPGRADE", 10),
            first,
            OfferItem(random, progress, 2, [first.Item]),
            OfferPerk(random),
            OfferShipPieces(progress),
            new MarketOffer(PickRandom(random, FindFittableItems(progress, 3)).ID, new Price(Type.SC_ITEM, 1500)),
            new MarketOffer(PickRandom(random, FindFittableItems(progress, 4)).ID, new Price(Type.HC, 150)),
            new MarketOffer(IdOf("BOX_UNCOMMON"), new Price(Type.HC, 50)),
        ];
    }

    /// <summary>Offers pieces of the next ship, or a chest if the player has all ships.</summary>
    public static MarketOffer OfferShipPieces(PlayerProgress progress) =>
        RandomLoot.FindNextShipToCollect(progress) is { } ship ? new MarketOffer(PieceStackOf(ship)!.Value, new Price(Type.HC, 60)) : OfferAtTablePrice("BOX_RARE");

    /// <summary>The item id of a stack of a ship's pieces; null if the ship isn't built of pieces.</summary>
    public static uint? PieceStackOf(ShipRow ship) => ShipPieces.TypeOf(ship) is { } piece ? IdOf($"STACK_{piece}_10") : null;

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)?.ID ?? throw new InvalidDataException($"No table has {name}, which the market sells");

    private static T PickRandom<T>(Random random, IReadOnlyList<T> choice) => choice[random.Next(choice.Count)];

    private static MarketOffer OfferAtTablePrice(string box)
    {
        var row = BaseItemRow.GetRow<ItemBoxRow>(box)!;
        return new MarketOffer(row.ID, new Price(row.BuyCurrency, row.BuyPrice));
    }

    /// <summary>Offers materials in exchange for the same kind one rarity below: of the rarities that the player no longer needs, the one they have most of.</summary>
    /// <param name="firstMaterial">The kind's resource of the lowest rarity.</param>
    private static MarketOffer OfferExchange(PlayerProgress progress, Type firstMaterial, int price, string material, int amount)
    {
        var rarity = Enumerable.Range(1, Math.Clamp(progress.HighestFittedRarity - 1, 1, 4)).MaxBy(r => progress.GetBalance(firstMaterial + r - 1));
        return new MarketOffer(IdOf($"STACK_SC_{material}_R{rarity + 1}_{amount}"), new Price(firstMaterial + rarity - 1, price));
    }

    /// <summary>Lists the items of a rarity that fit on one of the player's ships.</summary>
    private static List<ItemRow> FindFittableItems(PlayerProgress progress, int rarity) =>
        [.. StaticData.Items.Where(item => item is { Evolution: 1, ObsoleteItem: not true, SlotCategory: not (null or "COSMETIC") } && item.Rarity == rarity && progress.CanFit(item))];

    /// <summary>Offers a random item that the player can use, for less than the shop asks.</summary>
    /// <param name="taken">The ids of items that are on offer already.</param>
    private static MarketOffer OfferItem(Random random, PlayerProgress progress, int maxRarity, IReadOnlyCollection<uint> taken)
    {
        var offers = StaticData.StoreItems.Where(row => row.Rarity <= maxRarity && row.Cost != null).ToDictionary(row => row.ItemID);
        var item = PickRandom(random,
            [.. Enumerable.Range(1, maxRarity).SelectMany(rarity => FindFittableItems(progress, rarity)).Where(item => offers.ContainsKey(item.IDText) && !taken.Contains(item.ID))]);
        var offer = offers[item.IDText];
        return new MarketOffer(item.ID, new Price(offer.Currency!.Value, (int)MathF.Round(offer.Cost!.Value * (1 - Discount))));
    }

    private static MarketOffer OfferPerk(Random random)
    {
        var perk = PickRandom(random, [.. StaticData.PerkItems.Where(perk => perk.Rarity <= 3 && perk.BuyPrice > 0)]);
        return new MarketOffer(perk.ID, new Price(perk.BuyCurrency, perk.BuyPrice));
    }
}
