using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>The client does at once what the server will surely allow. When it doesn't, the harbour shows the truth again.</summary>
public sealed class RefusalTests
{
    [Fact]
    public void WhatTheServerRefusesIsTakenBack()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f) { IsClientDeceived = true };
        Engine.Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        journey.ReachHarbour();
        journey.Loop.Run(1);
        DialogManager.Instance!.PopAllDialogs();
        var session = journey.Server.Realtime.Sessions.Single();
        var (hold, wallet) = (session.Get<PlayerInventory>(), session.Get<Wallet>());
        hold.Give(BaseItemRow.GetRow<BaseItemRow>("SHIP_SPEEDER")!.ID);
        journey.Loop.Run(1);
        var inventory = InventoryController.Instance!;
        InventoryItem Gun() => inventory.Items.Values.OfType<InventoryItem>().Single(item => item.TemporaryID == hold.State.Items[1].Id);

        // The server has become poor without a word.
        foreach (var type in (ResourceType.Type[])[ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW, ResourceType.Type.HC])
            wallet.Add(type, -wallet[type]);
        (Captain.Level, Captain.XP) = (9, 5000);

        void Refused(string what, Action act, Func<object> state, object truth)
        {
            act();
            Assert.True(!Equals(truth, state()), $"{what} isn't foretold");
            journey.Until(() => Equals(truth, state()), $"The truth about {what} ({truth}, not {state()})", 5);
            // What was spent is refilled, so that the next case can spend.
            foreach (var type in (ResourceType.Type[])[ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW, ResourceType.Type.HC])
                ZorthResources.Set(type, 2000);
        }

        foreach (var type in (ResourceType.Type[])[ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW, ResourceType.Type.HC])
            ZorthResources.Set(type, 2000);
        Refused("an item's level", () =>
        {
            ItemInfoDialog.Create((ItemIcon)BaseItemIcon.Create(Gun())!, ItemInfoDialog.Mode.Sell).Show();
            ((ItemInfoDialog)DialogManager.Instance!.TopMostDialog!).LevelUpClicked();
        }, () => (Gun().Level, Gun().Context, Gun().Index, ZorthResources.Get(ResourceType.Type.SC_ITEM)), (1, 0, 0, 0));
        DialogManager.Instance!.PopAllDialogs();
        Refused("a ship's level", () =>
        {
            UpgradeShipDialog.Create(inventory.GetShip(0)!).Show();
            ((UpgradeShipDialog)DialogManager.Instance!.TopMostDialog!).Upgrade();
        }, () => (inventory.GetShip(0)!.Level, ZorthResources.Get(ResourceType.Type.SC_ITEM)), (1u, 0));
        DialogManager.Instance!.PopAllDialogs();
        Refused("more room", () =>
        {
            inventory.BuyInventory();
            DialogManager.Instance!.TopMostDialog!.Object.GetAllInChildren<Engine.Button>().Find(button => button.Object.Name == "Ok")!.Click();
        }, () => (inventory.Size, ZorthResources.Get(ResourceType.Type.HC)), (60u, 0));
        Refused("an officer's training", () => ZorthResources.Spend(() => CrewController.StartTraining(20), null, new Price(ResourceType.Type.SC_CREW, 10)),
            () => (CrewController.IsTraining(), ZorthResources.Get(ResourceType.Type.SC_CREW)), (false, 0));
        var (deckGun, perk) = (Gun(), hold.Give(BaseItemRow.GetRow<BaseItemRow>("PERK_HEAVY_CHARGE_R2")!.ID).Id);
        journey.Loop.Run(1);
        hold.State.Items[1].Perks.AddRange([400011, 400011]);          // full, and the client doesn't know
        Refused("a perk", () => inventory.FitPerk(deckGun, (InventoryPerk)inventory.Items[perk]), () => (Gun().Perks.Count, inventory.Items.ContainsKey(perk)), (2, true));
        Refused("another perk", () => inventory.SwapPerk(deckGun, 0, (InventoryPerk)inventory.Items[perk]), () =>
            (Gun().Perks[0], inventory.Items[perk].TypeID, inventory.Items[perk].Context), (400011u, 400012u, -1));
        Refused("a perk's way out", () => inventory.SalvagePerk(deckGun, 0), () => Gun().Perks.Count, 2);
        Refused("a next stage", () =>
        {
            // Only the client believes that it has come so far.
            Gun().Refresh(new Proto.Item { xp = 900, context = 0, index = 0 });
            ZorthResources.Set(ResourceType.Type.SC_EVOLVE_R1, 2000);
            inventory.Evolve(Gun());
        }, () => (Gun().ItemData.Evolution, Gun().Level), (1, 1));
        Refused("a sale", () =>
        {
            inventory.Sell(inventory.Items[perk]);
            DialogManager.Instance!.TopMostDialog!.Object.GetAllInChildren<Engine.Button>().Find(button => button.Object.Name == "Ok")!.Click();
            hold.State.Find(perk)!.Context = 0;                         // where nothing is for sale
        }, () => (inventory.Items.ContainsKey(perk), ZorthResources.Get(ResourceType.Type.SC_ITEM)), (true, 0));
        Refused("a ship for sale", () => ShopController.BuyShip(BaseItemRow.GetRow<ShipRow>("SHIP_DEFENDER")!),
            () => (inventory.HasAllShips(), ZorthResources.Get(ResourceType.Type.SC_ITEM)), (false, 0));
        Refused("a paint", () => ShopController.BuySkin(BaseItemRow.GetRow<ShipSkinsRow>("SKIN_SHOOTER_S1")!), () => ZorthResources.Get(ResourceType.Type.HC), 0);
        Refused("a good of the store", () => ShopController.BuyStoreItem(StaticData.StoreItems.First(row => row.Currency == ResourceType.Type.SC_ITEM)),
            () => ZorthResources.Get(ResourceType.Type.SC_ITEM), 0);
        Refused("a place that is taken", () =>
        {
            var gun = Gun();
            (gun.Context, gun.Index) = (0, 4);
            inventory.MoveItem(gun, 0, 0);
        }, () => (Gun().Context, Gun().Index), (0, 0));
        Refused("a ship that isn't there", () =>
        {
            inventory.ActiveShip = 5;
            RealtimeConnection.Send(new Proto.ActiveShip { index = 5 });
        }, () => inventory.ActiveShip, 0);
        Assert.Empty(journey.Errors);
        Assert.True(PlayedMap.IsHub);
        (Captain.Level, Captain.XP) = (1, 0);
    }
}
