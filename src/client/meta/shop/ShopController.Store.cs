using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

// What is always for sale. Nothing is foretold but the price: a thing is there when the server gives it.
public sealed partial class ShopController
{
    /// <summary>The ships that are sold, and those that the player has, in the shop's order.</summary>
    public static List<ShipRow> Ships => [.. StaticData.Ships.Where(ship => ship.ShopIndex != null && (ship.InShipyard || Owns(ship.ID))).OrderBy(ship => ship.ShopIndex)];

    public static bool Owns(uint type) => InventoryController.Instance?.ContainsItem(type) == true;

    public static Price PriceOf(ShipRow ship) => new(ship.BuyCurrency, ship.BuyPrice);

    /// <summary>Whether the player is old and rich enough for a ship that they don't have.</summary>
    public static bool CanHave(ShipRow ship) => Captain.Level >= ship.CaptainRequirement && !Owns(ship.ID) && ZorthResources.Get(ship.BuyCurrency) >= ship.BuyPrice;

    /// <param name="asked">Runs when it is paid and asked for.</param>
    public static void BuyShip(ShipRow ship) => ZorthResources.Spend(() => RealtimeConnection.Send(new BuyShip { item_id = ship.ID }), null, PriceOf(ship));

    public static void BuySkin(ShipSkinsRow skin) => ZorthResources.Spend(() =>
        RealtimeConnection.Send(new BuySkin { skin_id = skin.ID, ship_id = ShipNumbers.Of(skin.ShipType) }), null, skin.SkinPrice);

    public static void BuyStoreItem(StoreItemRow row) => InventoryController.Instance?.OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
    {
        DialogManager.Instance?.PopAllDialogs();
        RealtimeConnection.Send(new BuyStoreItem { index = (uint)row.ID });
    }, null, new Price(row.Currency!.Value, row.Cost!.Value)), null);

    /// <summary>Pearls into another currency; whoever asks has foretold both.</summary>
    internal static void BuyPack(uint id) => RealtimeConnection.Send(new BuyCurrency { pack_id = id });
}
