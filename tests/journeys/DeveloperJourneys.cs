/*
 * Tries the developers' commands, console and scripted battle on a real client and server, and
 * checks that both ends refuse them unless each was started for developers. The client's half of
 * that permission is the static DeveloperMode.IsOn, the server's half is the option ForDevelopers;
 * Begin sets both before the login. Requests are sent as messages, typed as commands or pressed in
 * the debug menu, and the tests then wait for their effect on the inventory, the account or the
 * scene.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Battle.Sim;
using Zorth.Client.DevTools;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Type = Zorth.Data.ResourceType.Type;

namespace Zorth.Journeys;

/// <summary>The developers' tools, which only a game that was started for them has.</summary>
public sealed class DeveloperJourneys : IDisposable
{
    /// <summary>
    /// The switch is static and would otherwise stay on for the tests that follow.
    /// </summary>
    public void Dispose() => DeveloperMode.IsOn = false;

    private static Journey Begin(bool isClientForDevelopers, bool isServerForDevelopers)
    {
        DeveloperMode.IsOn = isClientForDevelopers;
        var journey = new Journey(frameSeconds: 1 / 30f);
        journey.StartServer(options => options with { ForDevelopers = isServerForDevelopers });
        journey.ReachHarbour();
        return journey;
    }

    /// <summary>Neither end trusts the other: each refuses every single one of them.</summary>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void WhoeverIsNoDeveloperIsRefusedEverything(bool isClientForDevelopers, bool isServerForDevelopers)
    {
        using var journey = Begin(isClientForDevelopers, isServerForDevelopers);
        var session = journey.Server.Realtime.Sessions.Single();
        // Gives the captain something to lose, so that a request to clear the inventory would show
        // if it were obeyed.
        session.Get<PlayerInventory>().Give(111);
        journey.Loop.Run(0.5);
        var (things, pearls, map) = (session.Get<PlayerInventory>().State.Items.Count, session.Get<Wallet>()[Type.HC], session.Map);
        // Send is generic and the types are known only at run time, so it is called by reflection,
        // once for each type.
        var send = typeof(RealtimeConnection).GetMethod(nameof(RealtimeConnection.Send))!;
        var requests = MessageTypes.Opcodes.Keys.Where(type => type.Namespace is "Zorth.Proto" or "Zorth.Scenario" && MessageTypes.IsForDevelopers(type)).ToList();
        // Guards the loop below: with an empty list it would send nothing, and the test would pass
        // without having tried anything.
        Assert.Contains(typeof(DebugCheatPlayerData), requests);
        foreach (var request in requests)
            send.MakeGenericMethod(request).Invoke(null, [null, Proto.Channel.Semantic.Control]);
        // The loop passed no message bodies. These three carry real values and aim at exactly what
        // is compared below: the map, the pearls and the things.
        RealtimeConnection.Send(new MapTravel { map_id = 30 });
        RealtimeConnection.Send(new DebugCheatResource { resource = (uint)Type.HC, balance = 5000 });
        RealtimeConnection.Send(new DebugCheatItem { item_id = 111, num = 3 });
        journey.Loop.Run(2);
        Assert.Equal((things, pearls, map), (session.Get<PlayerInventory>().State.Items.Count, session.Get<Wallet>()[Type.HC], session.Map));
    }

    [Fact]
    public void ADeveloperTypesForThingsBalancesLevelsAndAScriptedBattle()
    {
        using var journey = Begin(true, true);
        var inventory = InventoryController.Instance!;
        // Counted beforehand, because the captain may own guns of this kind already.
        var before = inventory.GetItemsOfType(111).Count;
        foreach (var line in (string[])["give deck_gun_r1_e1 2", "pearls 5000", "level 7"])
            DebugCommands.Run(line);
        journey.Until(() => inventory.GetItemsOfType(111).Count == before + 2 && Captain.Level == 7, "What was asked for");
        // A range, so up to 1000 pearls on top of the 5000 are accepted.
        Assert.InRange(ZorthResources.Get(Type.HC), 5000, 6000);

        // Three pieces with the same ID, which the client is to hold as one stack of three.
        journey.Server.Realtime.Sessions.Single().Get<PlayerInventory>().Give(Enumerable.Repeat(StaticData.ItemPieces[0].ID, 3));
        journey.Until(() => inventory.Items.Values.OfType<InventoryPiece>().Any(), "Pieces of something");
        // Taken while guns and pieces are there; it is the text from which the emptied captain is
        // restored.
        var snapshot = CheatPlayerDataDialog.GetCurrentData(true);
        RealtimeConnection.Send(new DebugClearInventory());
        journey.Until(() => inventory.ItemsCountInInventory() == 0, "An empty store room");
        RealtimeConnection.Send(CheatPlayerDataDialog.Read(snapshot));
        // The restored captain gets a new InventoryController, so the old reference is useless
        // from here on and Instance has to be asked again.
        journey.Until(() => InventoryController.Instance is { } now && now != inventory && now.GetItemsOfType(111).Count == before + 2, "The captain as before");
        Assert.Equal(3, Assert.Single(InventoryController.Instance!.Items.Values.OfType<InventoryPiece>()).StackSize);
        journey.ReachHarbour();

        var script = Assert.Single(ScenarioController.Scenarios.Values);
        RealtimeConnection.Send(new Scenario.ScenarioTravel { scenario_id = script.id });
        journey.Until(() => Engine.Scenes.FindOne<ScenarioFingerprint>() != null, "The first thing that the script asks for", 60);
        var print = Engine.Scenes.FindOne<ScenarioFingerprint>()!;
        // The handlers are called directly, press before release, with no pointer event behind
        // them.
        print.OnPointerPress(null!);
        print.OnPointerRelease(null!);
        journey.Until(() => Engine.Scenes.FindOne<ScenarioMoveTarget>() != null, "The second");
        var positions = Engine.Scenes.FindOne<DebugShipPositions>()!;
        // Integer division rounds the frame down to a multiple of 5, and 30 less leaves both ends
        // time to report: frame 1234 becomes 1230, then 1200. The frame is read anew at each try.
        journey.Until(() => positions.GetSample(PlayedMap.PlayerID, RealtimeConnection.Instance!.Frame.Id / 5 * 5 - 30) is { Server: not null, Client: not null }, "The ship's place on both ends");
        Assert.Empty(journey.Errors);
    }

    [Fact]
    public void ADeveloperGoesOnWithAnotherAccount()
    {
        DeveloperMode.IsOn = true;
        using var journey = new Journey(frameSeconds: 1 / 15f);
        var chosen = "";
        // Passes on the server's own answer with a second account added, and notes which account
        // the client asked for.
        journey.Server.Login.Override = request =>
        {
            chosen = request.selected_account;
            var answer = journey.Server.Login.Answer(request);
            answer.accounts.Add(new Login.Account { account_id = "second", display_name = "", level = 3 });
            return answer;
        };
        DebugFeatures.Open();
        journey.ReachHarbour();
        DebugFeatures.ShowDebugConsole(true);
        journey.Loop.Step(2);
        // Looks the button up at each call, so that after the second login it is not an old one
        // that is examined.
        static DebugButton Patience() => Engine.Scenes.FindAll<DebugButton>(true).Single(button => button.Name == "No timeout");
        Patience().OnClick();
        Assert.True(Patience().ActiveState && RealtimeConnection.Instance!.RTC.NoTimeout);
        DebugMenu.Filter("account list");
        // PressOnly presses and names the button if the filter leaves just one.
        Assert.Equal("Account list", DebugMenu.PressOnly());
        journey.Loop.Step(2);
        // The second row is the account added above; its empty display name is shown as Guest.
        var other = Engine.Scenes.FindOne<AccountSelectionPanel>()!.Object.Children[1];
        Assert.Equal("Guest Lv3 (second)", other.Require<DebugButton>().Name);
        other.Require<Engine.Button>().Click();
        journey.Until(() => chosen == "second", "The login with the other account");
        journey.ReachHarbour();
        Assert.Null(Engine.Scenes.FindOne<AccountSelectionPanel>());
        // The new login has switched the timeout back on, and the button agrees with the
        // connection.
        Assert.False(Patience().ActiveState || RealtimeConnection.Instance!.RTC.NoTimeout);
    }

    /// <summary>Whoever is in the test of the controls changes from one set to the other, and can do nothing else that would change what is tested.</summary>
    [Fact]
    public void TheConsoleKeepsToTheTestOfTheControls()
    {
        DeveloperMode.IsOn = true;
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.StartServer(options => options with { ForDevelopers = true, AbTests = [(12, 'B')] });
        // It is there before any connection is.
        DebugFeatures.Open();
        journey.ReachHarbour();
        // Five more ships, so that there is another one to change to.
        journey.Server.Realtime.Sessions.Single().Get<PlayerInventory>().Give(StaticData.Ships.Skip(1).Take(5).Select(ship => ship.ID));
        journey.Loop.Run(0.5);
        DebugFeatures.ShowDebugConsole(true);
        journey.Loop.Step(2);
        DebugMenu.Filter("t");
        // A single "t" fits several buttons, so nothing is pressed and null comes back.
        Assert.Null(DebugMenu.PressOnly());
        // The same button is pressed twice: the first time it leads to ship 5, the second time
        // back to ship 0.
        foreach (var ship in (int[])[5, 0])
        {
            DebugMenu.Filter("Control-test");
            Assert.Equal("Control-test switch", DebugMenu.PressOnly());
            // Asks the server's account, so a change on the client alone would not do.
            journey.Until(() => journey.Server.Account.Get<InventoryState>().ActiveShip == ship, "The other ship");
        }
        DebugMenu.Filter("Reset account");
        Assert.Equal("Reset account", DebugMenu.PressOnly());
        journey.Loop.Run(1);
        journey.ReachHarbour(90);
        // The console is destroyed before the errors are read, so that any error from its removal
        // counts too.
        DebugFeatures.Instance!.Object.DestroyNow();
        Assert.Empty(journey.Errors);
    }
}
