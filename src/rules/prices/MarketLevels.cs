using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>The captain level from which the market sells an article. Players below it see the article locked, with its level.</summary>
public static class MarketLevels
{
    /// <summary>The level from which captains can open the shop: some articles must be unlocked by then.</summary>
    private const int First = 2;

    private const int Chests = 5, Exchange = 6, Rare = 8, Epic = 12;

    /// <summary>The captain level that an article needs when it is sold at this price.</summary>
    public static int Of(BaseItemRow good, Price price) => good switch
    {
        _ when price.Value == 0 => First,
        _ when price.Type is not (ResourceType.Type.HC or ResourceType.Type.SC_ITEM) => Exchange,
        PerkItemRow => First,
        ItemBoxRow { IsResourceStack: true } => good.Rarity > 1 ? Rare : First,
        ItemBoxRow => good.Rarity > 2 ? Rare : Chests,
        _ => good.Rarity switch { > 3 => Epic, 3 => Rare, _ => First },
    };
}
