using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>From which captain level the market sells what. Below it the good stands there locked, and says so.</summary>
public static class MarketLevels
{
    /// <summary>The shop opens to captains of this level: a market in which all is locked would be a dead room.</summary>
    private const int First = 2;

    private const int Chests = 5, Exchange = 6, Rare = 8, Epic = 12;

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
