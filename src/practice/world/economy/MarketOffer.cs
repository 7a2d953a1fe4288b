using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>One offer of the market.</summary>
/// <param name="Item">The type id of the item or stack on sale.</param>
public sealed record MarketOffer(uint Item, Price Price)
{
    /// <summary>The captain level from which on it can be bought.</summary>
    public int FromLevel => MarketLevels.Of(BaseItemRow.GetRow<BaseItemRow>(Item)!, Price);
}
