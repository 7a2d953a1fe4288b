using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Sells what is always for sale: ships, their skins, and the items of the store.</summary>
public sealed class ShipShop : Feature
{
    protected internal override void Start()
    {
        On<BuyShip>(message => Sell(ShipPrice(message.item_id), message.item_id));
        On<BuySkin>(message => Sell(SkinPrice(message.skin_id, message.ship_id), message.skin_id));
        On<BuyStoreItem>(Sell);
    }

    private int Level => (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp);

    private bool Owns(uint type) => Get<PlayerInventory>().State.Items.Exists(item => item.Type == type);

    /// <summary>The price of a ship; null if the player can't buy it.</summary>
    private Price? ShipPrice(uint id) =>
        BaseItemRow.GetRow<ShipRow>(id) is { ShopIndex: not null, InShipyard: true } ship && ship.CaptainRequirement <= Level && !Owns(id) ? new Price(ship.BuyCurrency, ship.BuyPrice) : null;

    /// <summary>The price of a skin for a ship; null if the player can't buy it.</summary>
    private Price? SkinPrice(uint id, uint ship) =>
        Get<Skins>().IsUnlocked && BaseItemRow.GetRow<ShipSkinsRow>(id) is { } skin && ShipNumbers.Of(skin.ShipType) == ship && !Owns(id) ? skin.SkinPrice : null;

    private void Sell(BuyStoreItem message)
    {
        var row = StaticData.StoreItems.FirstOrDefault(row => row.ID == message.index);
        var item = row == null ? null : BaseItemRow.GetRow<ItemRow>(row.ItemID);
        var isOffered = row is { Currency: not null, Cost: not null } && item != null && (row.CaptainLevelLimit ?? 0) <= Level
            && !item.ItemEvoPath.Exists(stage => BaseItemRow.GetRow<ItemRow>(stage) is { } stageRow && Owns(stageRow.ID));
        Sell(isOffered ? new Price(row!.Currency!.Value, row.Cost!.Value) : null, item?.ID ?? 0);
    }

    /// <summary>Sells an item; a ship comes with its usual items.</summary>
    /// <param name="price">Null if the item can't be bought: then the client only gets its balances, as it has subtracted the price already.</param>
    private void Sell(Price? price, uint type)
    {
        if (price is not { } cost)
            Get<Wallet>().SendBalances();
        else if (Get<Wallet>().Pay(cost.Type, cost.Value) && Get<PlayerInventory>().Give(type) is { Index: PlayerInventory.ShipIndex } ship)
            Get<PlayerInventory>().FitUsualItems(ship);
    }
}
