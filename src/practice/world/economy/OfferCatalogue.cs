using Zorth.Data;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Who is made which offer, and for how long.</summary>
/// <param name="Places">Offer placements: where it hangs. In the last one it also calls.</param>
/// <param name="Days">How long it stands.</param>
/// <param name="Again">Days after which it comes again; null for once.</param>
public sealed record OfferCatalogue(uint Id, uint[] Places, int FromLevel, int Days, int? Again, string Ground)
{
    /// <summary>Materials for whoever has just reached one of <see cref="Milestones"/>; it costs pearls.</summary>
    public const uint Help = 4;

    /// <summary>What <see cref="Help"/> takes off the usual price.</summary>
    public const float HelpDiscount = 0.35f;

    private const int HelpBars = 15;
    private const int HelpGold = 400;

    /// <summary>Whether the player never sees it again.</summary>
    public bool IsOnce => Again == null && Id != Help;

    /// <summary>All but the help are rows of the offers' table.</summary>
    public static IReadOnlyList<OfferCatalogue> All { get; } =
    [
        new(1, [4, 2], 4, 3, null, "shop/offerBlue"),
        new(2, [3, 6], 7, 4, 7, "shop/offerGreen"),
        new(3, [5, 7], 10, 3, 14, "shop/offer"),
        new(Help, [1], 5, 1, null, "shop/offerBlue"),
    ];

    /// <summary>Captain levels at which much can be built, and materials run short.</summary>
    public static IReadOnlyList<int> Milestones { get; } = [5, 8, 12, 16, 20, 25, 30];

    /// <summary>Bars for what the captain uses most, and gold to build with.</summary>
    public static IReadOnlyList<Price> HelpFor(int bestRarity, int milestone) =>
    [
        new(ResourceType.Type.SC_UPGRADE_R1 + Math.Clamp(bestRarity, 1, 5) - 1, HelpBars),
        new(ResourceType.Type.SC_ITEM, (int)LevelScaling.Scale(ResourceType.Type.SC_ITEM, HelpGold, milestone)),
    ];

    public static int PriceOf(IEnumerable<Price> goods) => goods.Sum(good => HardCurrency.ConvertToHC(HelpDiscount, good));
}
