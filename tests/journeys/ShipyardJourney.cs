using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>What players do between two battles, by the buttons that they press: an item's whole life, pieces, a paint, and all of it after a restart.</summary>
public sealed class ShipyardJourney : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake").FullName;
    private Journey m_journey = null!;

    public void Dispose() => Directory.Delete(m_folder, true);

    private static InventoryController Inventory => InventoryController.Instance!;

    private static Dialog Top => DialogManager.Instance!.TopMostDialog!;

    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    private void Begin()
    {
        m_journey = new Journey(Path.Combine(m_folder, "practice.json"), frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        m_journey.Server.Account.Get<ProfileState>().IsNamed = true;
        m_journey.ReachHarbour();
        m_journey.Loop.Run(1);
    }

    /// <summary>Presses a button of the top dialog, or taps the dialog itself. What the client then shows is what the server holds.</summary>
    private void Press(string? button, double seconds = 1)
    {
        Click(button, seconds);
        Assert.Equal(BothEnds.Known(m_journey.Server.Realtime.Sessions.Single()), BothEnds.Shown);
    }

    private void Click(string? button, double seconds = 1)
    {
        if (button != null)
            (Top.Object.Find(button) ?? throw new InvalidOperationException($"{Top.Object.Name} has no {button}")).Require<Button>().Click();
        else if (Top is MomentDialog moment)
            moment.SkipToEnd();
        m_journey.Loop.Run(seconds);
    }

    private void SeeMoment<T>() where T : MomentDialog
    {
        Assert.IsType<T>(Top);
        while (DialogManager.Instance!.TopMostDialog is T)
            Press(null, 0.2);
    }

    private static ItemSlot SlotOf(InventoryItemBase item) =>
        Scenes.FindAll<ItemSlot>().First(slot => slot.Item?.Item == item && slot.Context == item.Context);

    /// <summary>What there is no room for isn't lost without a word.</summary>
    [Fact]
    public void ASaleIntoAFullPurseIsAskedTwice()
    {
        Begin();
        var session = m_journey.Server.Realtime.Sessions.Single();
        var gun = session.Get<PlayerInventory>().Give(Id("DECK_GUN_R1_E1")).Id;
        var wallet = session.Get<Wallet>();
        wallet.Add(ResourceType.Type.SC_ITEM, ZorthResources.Cap(ResourceType.Type.SC_ITEM)!.Value - wallet[ResourceType.Type.SC_ITEM]);
        wallet.SendBalances();
        m_journey.Loop.Run(0.5);
        DialogManager.Instance!.PopAllDialogs();
        Inventory.Sell(Inventory.Items[gun]);
        void Agree() => Top.Object.GetAllInChildren<Button>().Find(button => button.Object.Name == "Ok")!.Click();
        Agree();
        Assert.Contains(Top.GetAllInChildren<TextLocalizer>(), text => text.TextID == "MI_GOLD_SELL_OVERFLOW");
        m_journey.Loop.Run(0.5);
        Assert.Contains(gun, Inventory.Items.Keys);
        Agree();
        m_journey.Loop.Run(0.5);
        Assert.DoesNotContain(gun, Inventory.Items.Keys);
        m_journey.Dispose();
    }

    [Fact]
    public void AnItemIsWonFittedMadeBetterAndScrapped()
    {
        Begin();
        var session = m_journey.Server.Realtime.Sessions.Single();
        var inventory = session.Get<PlayerInventory>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct().Where(type => !type.ToString().StartsWith("SHIP_", StringComparison.Ordinal)))
            session.Get<Wallet>().Add(type, 5000);
        session.Get<Wallet>().SendBalances();

        // A box comes, is opened, and has an item in it.
        var before = Inventory.Items.Keys.ToHashSet();
        inventory.Give(Id("BOX_UNCOMMON"));
        m_journey.Loop.Run(3);
        m_journey.Until(() => Top is BoxOpeningDialog, "The box", 5);
        ((BoxOpeningDialog)Top).OpenClicked();
        m_journey.Until(() => Inventory.Items.Values.Any(thing => thing is InventoryItem && !before.Contains(thing.TemporaryID)), "Its contents", 5);
        DialogManager.Instance!.PopAllDialogs();
        // Which one is chance's affair; the rest of the way takes a gun.
        inventory.Give([Id("DECK_GUN_R3_E1"), Id("PERK_HEAVY_CHARGE_R2"), .. Enumerable.Repeat(Id("PIECE_HARPOON_R3"), 4), Id("SKIN_SHOOTER_S1")]);
        m_journey.Loop.Run(0.5);
        var gun = (InventoryItem)Inventory.GetItemsOfType(Id("DECK_GUN_R3_E1")).Single();

        // Dropped on the old gun's place it changes with it, and the ship grows stronger.
        Doors.Open("shipyard");
        m_journey.Loop.Run(0.5);
        var power = Inventory.GetGearScore(0);
        Scenes.FindAll<ItemSlot>().First(slot => slot is { Context: 0, Index: 0 }).Drop(SlotOf(gun).Item!);
        m_journey.Loop.Run(0.5);
        Assert.Equal((0, 0), (gun.Context, gun.Index));
        Assert.True(Inventory.GetGearScore(0) > power);

        // Its perk, ten levels and the next stage.
        SlotOf(gun).Item!.Click();
        m_journey.Loop.Run(0.5);
        Top.Object.Find("Right/Perks/Row")!.Children[0].Require<Button>().Click();
        m_journey.Loop.Run(0.3);
        Press("Fit/Content/FitIn");
        // The rarest that fits stands first: the box may have had a better one.
        var perk = Assert.Single(gun.Perks!);
        var perks = Inventory.GetItemsOfType(perk).Count();
        while (!gun.IsMaxLevel)
        {
            Press("Foot/LevelUp");
            SeeMoment<ItemLevelUpDialog>();
        }
        Press("Foot/Evolve");
        SeeMoment<ItemEvolvedDialog>();
        Assert.Equal((Id("DECK_GUN_R3_E2"), 11, 1), (gun.TypeID, gun.VisualLevel, gun.Perks.Count));

        // Pieces become an item, and a pot of paint goes on the ship.
        DialogManager.Instance!.PopAllDialogs();
        SlotOf(Inventory.GetItemsOfType(Id("PIECE_HARPOON_R3")).Single()).Item!.Click();
        m_journey.Loop.Run(0.5);
        Press("Foot/Combine");
        SeeMoment<ItemCombinedDialog>();
        Assert.Single(Inventory.GetItemsOfType(Id("HARPOON_R3_E1")));
        Captain.Level = 6;                                              // old enough to paint
        Doors.Open("paints");
        m_journey.Loop.Run(0.5);
        Scenes.FindOne<InventorySkinItemView>()!.ApplyClicked();
        m_journey.Loop.Run(0.5);
        Assert.Equal("SKIN_SHOOTER_S1", ShipSkinsUtils.GetAppliedSkinFromInventory("SHIP_SHOOTER")?.IDText);
        var held = BothEnds.Shown;
        Assert.Empty(m_journey.Errors);
        m_journey.Dispose();

        // All of it is there after a restart, and in battle everybody sees the paint.
        Begin();
        Assert.Equal(held, BothEnds.Shown);
        m_journey.GoToBattle();
        Assert.Equal(Id("SKIN_SHOOTER_S1"), InstanceController.Instance!.CurrentPlayerBoat!.SkinId);
        m_journey.Dispose();

        // The perk comes out again, and the gun is taken apart.
        Begin();
        Doors.Open("shipyard");
        m_journey.Loop.Run(0.5);
        gun = (InventoryItem)Inventory.GetItemsOfType(Id("DECK_GUN_R3_E2")).Single();
        SlotOf(gun).Item!.Click();
        m_journey.Loop.Run(0.5);
        Top.Object.Find("Right/Perks/Row")!.Children[0].Require<Button>().Click();
        m_journey.Loop.Run(0.3);
        Press("Fit/Content/TakeOut");
        Assert.Equal(perks + 1, Inventory.GetItemsOfType(perk).Count());
        var plans = ZorthResources.Get(ResourceType.Type.SC_EVOLVE_R3);
        Press("Foot/Scrap");
        Press("Scrap", 4);
        Press("Foot/Ok", 2);
        // The battle that was left ends about now, and what it brought may lie on top.
        Assert.NotNull(DialogManager.Instance!.FindDialog(dialog => dialog is ScrapResultDialog));
        Assert.Empty(Inventory.GetItemsOfType(gun.TypeID));
        Assert.True(ZorthResources.Get(ResourceType.Type.SC_EVOLVE_R3) > plans);
        Assert.Empty(m_journey.Errors);
        m_journey.Dispose();
    }

    /// <summary>The same buttons, and a server that won't: each screen ends with the truth, and nobody celebrates.</summary>
    [Fact]
    public void WhatTheServerWillNotHaveIsTakenBackBeforeThePlayersEyes()
    {
        Begin();
        m_journey.IsClientDeceived = true;
        var session = m_journey.Server.Realtime.Sessions.Single();
        var (inventory, wallet) = (session.Get<PlayerInventory>(), session.Get<Wallet>());
        inventory.Give([Id("DECK_GUN_R3_E1"), Id("PERK_HEAVY_CHARGE_R2"), .. Enumerable.Repeat(Id("PIECE_HARPOON_R3"), 4), Id("SKIN_SHOOTER_S1")]);
        m_journey.Loop.Run(3);
        DialogManager.Instance!.PopAllDialogs();
        var gun = (InventoryItem)Inventory.GetItemsOfType(Id("DECK_GUN_R3_E1")).Single();
        var known = inventory.State.Find(gun.TemporaryID)!;
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            wallet.Add(type, -wallet[type]);
        Doors.Open("shipyard");
        m_journey.Loop.Run(0.5);

        void Refused(string what, Action press, Func<object> state, object truth)
        {
            // The server has become poor without a word.
            foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
                ZorthResources.Set(type, 5000);
            press();
            m_journey.Until(() => Equals(truth, state()), $"The truth about {what} ({truth}, not {state()})", 5);
            m_journey.Loop.Run(1.5);
            Assert.Equal(truth, state());
            Assert.False(Top is MomentDialog or ScrapResultDialog, $"{what} is celebrated");
            DialogManager.Instance!.PopAllDialogs();
            m_journey.Loop.Run(0.2);
        }

        void OpenGun()
        {
            SlotOf(gun).Item!.Click();
            m_journey.Loop.Run(0.5);
        }

        void PressPerk(string button)
        {
            OpenGun();
            Top.Object.Find("Right/Perks/Row")!.Children[0].Require<Button>().Click();
            m_journey.Loop.Run(0.3);
            Click("Fit/Content/" + button, 0);
        }

        var place = (gun.Context, gun.Index);
        var other = new StoredItem { Id = 9999, Type = known.Type, Context = 0, Index = 1 };
        inventory.State.Items.Add(other);
        Refused("a place that is taken", () => Scenes.FindAll<ItemSlot>().First(slot => slot is { Context: 0, Index: 1 }).Drop(SlotOf(gun).Item!),
            () => (gun.Context, gun.Index, SlotOf(gun).Item?.Item == gun), (place.Context, place.Index, true));
        inventory.State.Items.Remove(other);

        known.Perks.Add(Id("PERK_LONG_BARREL_R2"));
        Refused("a perk", () => PressPerk("FitIn"), () => (gun.Perks.Count, gun.Perks.FirstOrDefault(), Inventory.GetItemsOfType(Id("PERK_HEAVY_CHARGE_R2")).Count), (1, Id("PERK_LONG_BARREL_R2"), 1));
        Refused("a perk's way out", () => PressPerk("TakeOut"), () => gun.Perks.Count, 1);
        Refused("a level", () =>
        {
            OpenGun();
            Click("Foot/LevelUp", 0);
        }, () => (gun.Level, ZorthResources.Get(ResourceType.Type.SC_ITEM)), (1, 0));
        Refused("a next stage", () =>
        {
            // Only the client believes that it has come so far.
            gun.Refresh(new Proto.Item { xp = 900, context = gun.Context, index = gun.Index });
            OpenGun();
            Click("Foot/Evolve", 0);
        }, () => (gun.TypeID, gun.Level), (Id("DECK_GUN_R3_E1"), 1));
        Refused("a ship's level", () =>
        {
            FittingShip.Instance!.Upgrade();
            Click("Upgrade", 0);
        }, () => FittingShip.Instance!.CurrentShip!.Level, 1u);
        Refused("pieces", () =>
        {
            SlotOf(Inventory.GetItemsOfType(Id("PIECE_HARPOON_R3")).Single()).Item!.Click();
            m_journey.Loop.Run(0.5);
            Click("Foot/Combine", 0);
        }, () => (Inventory.GetItemsOfType(Id("PIECE_HARPOON_R3")).Count, Inventory.ContainsItem(Id("HARPOON_R3_E1")), ZorthResources.Get(ResourceType.Type.SC_ITEM)), (1, false, 0));

        known.Type = Id("BOX_RARE");
        Refused("scrap", () =>
        {
            OpenGun();
            Click("Foot/Scrap");
            Click("Scrap", 4);
            Click("Foot/Ok", 1);
        }, () => Inventory.Items.ContainsKey(gun.TemporaryID), true);
        known.Type = gun.TypeID;

        var pot = inventory.State.Items.Single(thing => thing.Type == Id("SKIN_SHOOTER_S1"));
        pot.Xp++;
        Captain.Level = 6;                                              // old enough to paint
        Doors.Open("paints");
        m_journey.Loop.Run(0.5);
        Refused("a paint", () => Scenes.FindOne<InventorySkinItemView>()!.ApplyClicked(), () => ShipSkinsUtils.GetAppliedSkinFromInventory("SHIP_SHOOTER") == null, true);
        Assert.Empty(m_journey.Errors);
        m_journey.Dispose();
    }
}
