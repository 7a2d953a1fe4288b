/*
 * Plays whole journeys in a client that shares its process and its made-up clock with a practice
 * server, and reads the harbour's own labels and buttons afterwards. Both tests prepare the
 * account before the harbour is reached, so that the client's first picture already holds it.
 * Later changes are made on the server's session or in static client settings, and reach the
 * screen some frames later. For that reason the tests poll with Until before they assert.
 */
using Orvex;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>What the captain finds in the harbour after a journey.</summary>
public sealed class HomecomingTests
{
    /// <summary>
    /// A missing controller fails the pattern instead of throwing, so this can be polled while one
    /// map gives way to the next.
    /// </summary>
    private static bool IsHome => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive();

    [Fact]
    public void GoldOfTheJourneyFliesToItsCounterAndMateAndPaintAreStillThere()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        // The starting balance is set before arrival: 2000 here and 800 during the battle make the
        // 2800 awaited at the end.
        journey.Server.Account.Get<WalletState>().Amounts[ResourceType.Type.SC_ITEM] = 2000;
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        var paint = StaticData.ShipSkins.First(row => row.ShipType == "SHIP_SHOOTER");
        // For a paint, Xp carries the number of the ship it belongs to and PowerScore the value
        // that marks it as worn. The check for "skin=" at the end depends on both.
        session.Get<PlayerInventory>().State.Items.Add(
            new StoredItem { Id = 900, Type = paint.ID, Context = InventoryItemBase.Skins, Xp = ShipNumbers.Of(paint.ShipType), PowerScore = Skins.EquippedPowerScore });
        // Looks the counter up anew at each call, because a label found before the battle would
        // belong to the harbour that was left.
        Label Gold() => Scenes.FindAll<Resourcebar>().Find(bar => bar.Kind == ResourceType.Type.SC_ITEM)!.Object.Find("Amount")!.Require<Label>();
        DialogManager.Instance!.PopAllDialogs();
        journey.Until(() => Gold().Text == "2000", "The balance");
        var mate = journey.Server.World.OnlineCaptains[0];
        FleetController.AddFleet(mate.Id);
        // The client must know its mate before the battle, or the card looked at on return could
        // be empty for want of time.
        journey.Until(() => FleetController.Instance?.FleetPeer != null, "A mate");

        var row = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA);
        // The battle is put together on the server and the session moved into it, which spares the
        // journey the queue.
        var battle = new BattleMap(session, row, BattleRules.Deathmatch, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsPreBattleState: true }, "The battle", 60);
        // The gold comes while no harbour is open, so its counter has still to catch up from 2000
        // on return.
        session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, 800);
        RealtimeConnection.Send(new LeaveMatch());
        journey.Until(() => IsHome, "The harbour again", 60);
        DialogManager.Instance!.PopAllDialogs();
        // Stops in the frame in which the first coins are found. The counter is read in that same
        // frame and must not yet show the sum; the last wait sees it get there.
        journey.Until(() => EffectController.Instance!.Object.Parent!.GetAllInChildren<Particles>(true).Sum(gold => gold.Count) > 0, "Flying gold");
        Assert.NotEqual("2800", Gold().Text);
        var card = Scenes.FindOne<TopBar>()!.Object.Find("Fleet")!;
        Assert.Equal((mate.Name, true), (card.Find("Peer")!.Require<Label>().Text, card.Find("Card")!.Active));
        Assert.NotEmpty(Scenes.FindOne<PlayerBoat>()!.GetAllInChildren<ModelRenderer>().FindAll(part => part.Colours.StartsWith("skin=", StringComparison.Ordinal)));
        journey.Until(() => Gold().Text == "2800", "All of it");
    }

    /// <summary>Where the law on payments holds, what was bought is told apart from what was earned, and prices carry its notice.</summary>
    [Fact]
    public void TheLawOnPaymentsIsToldWhereItHolds()
    {
        // Both are static and outlive the journey, so their values are kept here and put back in
        // the finally block.
        var (answer, asked) = (AppConfiguration.Response, Consents.ListRequired);
        // Answers with the same unanswered consent whatever the locale. Its section title, "About
        // payments", is the text that the notice must show further down.
        IReadOnlyList<Consents.Consent> Law(string locale) =>
            [new Consents.Consent(Consents.PaymentServicesAct, "1", Consents.Answer.NotAnswered, [new Consents.Section("notice-link", "About payments", "en", "https://example.com/law")])];
        AppConfiguration.Response = """{"EnablePSA":true,"UseHelpshift":false,"DaysOfWeek":""}""";
        using var journey = new Journey(frameSeconds: 1 / 30f);
        try
        {
            journey.Server.Account.Get<ProfileState>().IsNamed = true;
            Consents.ListRequired = Law;
            journey.ReachHarbour();
            using var consents = new Consents(Bootstrap.Instance!.Session!);
            // The callbacks do nothing, because the outcome is read from PaymentServices in the
            // next line.
            consents.GetConsents("en", _ => { }, (_, _) => { });
            journey.Until(() => PaymentServices.IsPaymentServicesActApplicable, "The law");
            var bars = Scenes.FindAll<Resourcebar>().ToDictionary(bar => bar.Kind, bar => bar.Object);
            // A tuple assigns from left to right, so each bar goes off and on again. They were
            // first shown before the law was known.
            foreach (var bar in bars.Values)
                (bar.Active, bar.Active) = (false, true);
            journey.Until(() => bars[ResourceType.Type.HC].Find("Info")!.Active, "The sign on the pearls");
            // Asked after the pearls' sign has come, so that a missing sign on the gold isn't
            // merely a late one.
            Assert.False(bars[ResourceType.Type.SC_ITEM].Find("Info")!.Active);
            DialogManager.Instance!.PopAllDialogs();
            bars[ResourceType.Type.HC].Require<Button>().Click();
            Assert.IsType<CurrencyBalanceDialog>(DialogManager.Instance.TopMostDialog);

            var dialog = ConfirmationDialog.Create();
            var notice = dialog.Object.GetInChildren<PSANoticeButton>(true)!.Object;
            // One dialog serves both currencies, pearls first: the second pass shows that the
            // notice also goes away again.
            foreach (var (type, holds) in new[] { (ResourceType.Type.HC, true), (ResourceType.Type.SC_ITEM, false) })
            {
                dialog.Price!.Prepare(5, type);
                dialog.ShowPrice(true);
                dialog.Show();
                Assert.Equal(holds, notice.ActiveInScene);
            }
            Assert.Equal("About payments", notice.Find("Text")!.Require<Label>().Text);

            // A ship for pieces, which are sold, and one for gold.
            foreach (var (ship, holds) in new[] { ("SHIP_STRIKER", true), ("SHIP_SPEEDER", false) })
            {
                DialogManager.Instance.PopAllDialogs();
                var purchase = BuyShipDialog.Create(BaseItemRow.GetRow<ShipRow>(ship)!);
                purchase.Show();
                Assert.Equal(holds, purchase.Object.GetInChildren<PSANoticeButton>(true)!.Object.ActiveInScene);
            }
        }
        finally
        {
            AppConfiguration.Response = answer;
            Consents.ListRequired = asked;
        }
    }
}
