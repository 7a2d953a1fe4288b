/*
 * Ties an offer placement's id to a spot in the hub or shop.
 */
namespace Zorth.Rules.Tables;

public sealed partial class OfferPlacementRow : BaseRow
{
    public enum PlacementType
    {
        HUB = 0,
        SHOP = 1,
        SHOP_CHESTS = 2,
        SHOP_MARKET = 3,
        SHOP_IAPS = 4,
    }

    public int ID;
    public PlacementType Type;
}
