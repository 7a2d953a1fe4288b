using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>A ship is bought, boarded, armed and painted, and sails so in the next battle.</summary>
public sealed class ShipPurchaseJourney
{
    private static Dialog? Top => DialogManager.Instance!.TopMostDialog;

    [Fact]
    public void ABoughtShipSailsInHerNewPaint()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        journey.Server.Account.Get<ProfileState>().Xp = 3000;
        journey.Server.Account.Get<WalletState>().Amounts[ResourceType.Type.SC_ITEM] = 2000;
        journey.Server.Account.Get<WalletState>().Amounts[ResourceType.Type.HC] = 500;
        journey.ReachHarbour();
        // Boxes of the first days open one after the other.
        for (var i = 0; i < 5; i++)
        {
            journey.Loop.Run(1);
            DialogManager.Instance!.PopAllDialogs();
        }
        var defender = BaseItemRow.GetRow<ShipRow>("SHIP_DEFENDER")!;

        Doors.Open("buy-ship");
        journey.Loop.Run(0.5);
        var row = ShopUI.Instance!.Object.GetInChildren<ShipCarousel>()!;
        row.Show(defender.IDText);
        journey.Until(() => row.Ship == defender, "The ship in the middle", 5);
        var gold = ZorthResources.Get(ResourceType.Type.SC_ITEM);
        ShopUI.Instance.Object.GetInChildren<ShopShipsTab>()!.BuyClicked();
        ((BuyShipDialog)Top!).Buy();
        journey.Until(() => Top is NewShipDialog, "The new ship", 5);
        while (Top is MomentDialog moment)
        {
            moment.SkipToEnd();
            journey.Loop.Run(0.2);
        }
        ((ConfirmationDialog)Top!).OkClicked();
        journey.Loop.Run(0.5);
        var inventory = InventoryController.Instance!;
        Assert.Equal((defender, defender), (inventory.GetShip(inventory.ActiveShip)!.ShipData, FittingShip.Instance!.CurrentShipRow));
        Assert.Equal(gold - defender.BuyPrice, ZorthResources.Get(ResourceType.Type.SC_ITEM));

        Assert.Equal(3, Scenes.FindAll<ItemSlot>().Count(slot => slot.Context == inventory.ActiveShip && slot.Index >= 0 && slot.Item != null));

        // The old gun comes along.
        var gun = inventory.Items.Values.OfType<InventoryItem>().First(item => item.TypeID == BaseItemRow.GetRow<BaseItemRow>("DECK_GUN_R1_E1")!.ID);
        journey.Server.Realtime.Sessions.Single().Get<PlayerInventory>().Give(gun.TypeID);
        journey.Loop.Run(0.5);
        var spare = inventory.GetItemsOfType(gun.TypeID).Single(item => item.Context == InventoryItemBase.Grid);
        Scenes.FindAll<ItemSlot>().First(slot => slot.Context == inventory.ActiveShip && slot.Index == 0)
            .Drop(Scenes.FindAll<ItemSlot>().First(slot => slot.Item?.Item == spare && slot.Context == spare.Context).Item!);

        Doors.Open("buy-paint");
        journey.Loop.Run(0.5);
        row.Show(defender.IDText);
        journey.Loop.Run(1);
        var paint = BaseItemRow.GetRow<ShipSkinsRow>("SKIN_DEFENDER_S2")!;
        var page = ShopUI.Instance.Object.GetInChildren<ShopSkinsTab>()!;
        page.Preview(paint);
        page.Buy(paint);
        ((GenericConfirmationDialog)Top!).OnYesClicked();
        journey.Until(() => inventory.ContainsItem(paint.ID), "The paint", 5);
        Doors.Open("paints");
        journey.Loop.Run(0.5);
        Scenes.FindOne<InventorySkinItemView>()!.ApplyClicked();
        journey.Loop.Run(0.5);

        journey.GoToBattle();
        Assert.Equal(paint.ID, InstanceController.Instance!.CurrentPlayerBoat!.SkinId);
        Assert.Empty(journey.Errors);
    }
}
