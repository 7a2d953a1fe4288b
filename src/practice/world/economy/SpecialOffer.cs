using Zorth.Data;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A special offer of the shop: who gets it, where it is shown, and for how long.</summary>
/// <param name="Placements">The offer placements where it is shown; in the last one it also opens by itself.</param>
/// <param name="Days">For how many days it is shown.</param>
/// <param name="RepeatAfterDays">The days after which it is shown again; null if it comes only once.</param>
/// <param name="Background">The name of the offer's background picture.</param>
public sealed record SpecialOffer(uint Id, uint[] Placements, int MinLevel, int Days, int? RepeatAfterDays, string Background)
{
    /// <summary>The id of the offer of materials for players who have just reached one of <see cref="MaterialsOfferLevels"/>; it is paid in pearls.</summary>
    public const uint MaterialsOfferId = 4;

    /// <summary>The id of the offer with sugar, for players who can train somebody with it.</summary>
    public const uint CrewOfferId = 2;

    /// <summary>The share that <see cref="MaterialsOfferId"/> takes off the usual price.</summary>
    public const float MaterialsDiscount = 0.35f;

    private const int MaterialsAmount = 15;
    private const int GoldAmount = 400;

    /// <summary>Whether the player never sees it again.</summary>
    public bool IsShownOnce => RepeatAfterDays == null && Id != MaterialsOfferId;

    /// <summary>All offers. Those other than <see cref="MaterialsOfferId"/> have a row in the table of offers.</summary>
    public static IReadOnlyList<SpecialOffer> All { get; } =
    [
        new(1, [4, 2], 4, 3, null, "shop/offerBlue"),
        new(CrewOfferId, [3, 6], 7, 4, 7, "shop/offerGreen"),
        new(3, [5, 7], 10, 3, 14, "shop/offer"),
        new(MaterialsOfferId, [1], 5, 1, null, "shop/offerBlue"),
    ];

    /// <summary>Captain levels at which much can be built, and materials run short.</summary>
    public static IReadOnlyList<int> MaterialsOfferLevels { get; } = [5, 8, 12, 16, 20, 25, 30];

    /// <summary>Lists what the offer of materials contains: upgrade materials of the player's best rarity, and gold.</summary>
    public static IReadOnlyList<Price> MaterialsFor(int bestRarity, int captainLevel) =>
    [
        new(ResourceType.Type.SC_UPGRADE_R1 + Math.Clamp(bestRarity, 1, 5) - 1, MaterialsAmount),
        new(ResourceType.Type.SC_ITEM, (int)LevelScaling.Scale(ResourceType.Type.SC_ITEM, GoldAmount, captainLevel)),
    ];

    /// <summary>The price in pearls of the offer of materials.</summary>
    public static int MaterialsPriceOf(IEnumerable<Price> goods) => goods.Sum(good => HardCurrency.ConvertToHC(MaterialsDiscount, good));
}
