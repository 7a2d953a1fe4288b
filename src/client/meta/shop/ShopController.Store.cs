using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

// The part for what is always for sale. The price is subtracted at once, but what was bought appears only when the server has sent it.
public sealed partial class ShopController
{
    /// <summary>The ships for sale and those that the player owns, in the shop's order.</summary>
    public static List<ShipRow> Ships => [.. StaticData.Ships.Where(ship => ship.ShopIndex != null && (ship.InShipyard || Owns(ship.ID))).OrderBy(ship => ship.ShopIndex)];

    public static bool Owns(uint type) => InventoryController.Instance?.ContainsItem(type) == true;

    public static Price PriceOf(ShipRow ship) => new(ship.BuyCurrency, ship.BuyPrice);

    /// <summary>Whether the player can buy a ship now: has the level and the money for it, and doesn't own it.</summary>
    public static bool CanHave(ShipRow ship) => Captain.Level >= ship.CaptainRequirement && !Owns(ship.ID) && ZorthResources.Get(ship.BuyCurrency) >= ship.BuyPrice;

    public static void BuyShip(ShipRow ship) => ZorthResources.Spend(() => RealtimeConnection.Send(new BuyShip { item_id = ship.ID }), null, PriceOf(ship));

    public static void BuySkin(ShipSkinsRow skin) => ZorthResources.Spend(() =>
        RealtimeConnection.Send(new BuySkin { skin_id = skin.ID, ship_id = ShipNumbers.Of(skin.ShipType) }), null, skin.SkinPrice);

    public static void BuyStoreItem(StoreItemRow row) => InventoryController.Instance?.OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
    {
        DialogManager.Instance?.PopAllDialogs();
        RealtimeConnection.Send(new BuyStoreItem { index = (uint)row.ID });
    }, null, new Price(row.Currency!.Value, row.Cost!.Value)), null);

    /// <summary>Asks the server to exchange pearls for a pack of another currency. The caller has already changed both balances.</summary>
    internal static void BuyPack(uint id) => RealtimeConnection.Send(new BuyCurrency { pack_id = id });
}
