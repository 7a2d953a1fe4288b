/*
 * Plays the harbour's tutorials through the client and checks on the server what came of them. A
 * test first writes progress into the server's account (battles, finished tutorials, money, guns),
 * then restarts the client with StartAnew so that it begins from that progress. A Pupil follows
 * the tutorial row by row, and its Met hook lets a test break in at a row. BeginTutorial prepares
 * one chosen tutorial and returns the ship that sailed before, which AssertSails later expects
 * back on both ends.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Account = Zorth.Client.Accounts.Account;

namespace Zorth.Journeys;

/// <summary>The tutorials in the harbour, done by the mouse alone.</summary>
public sealed class HarbourTutorialTests
{
    /// <summary>
    /// BeginTutorial marks all of these but one as finished, so that the one left is the only one
    /// that can come. A tutorial missing from this list could come in its place.
    /// </summary>
    private static readonly uint[] s_tutorials = [200003, 200004, 200001, 200002, 200005, 200006];

    /// <summary>
    /// The profile is filled before the harbour is reached. With battles at 0 no tutorial runs
    /// there, which BeginTutorial relies on; with 1 the tutorial 200003 does.
    /// </summary>
    private static Journey Begin(uint battles)
    {
        var journey = new Journey(frameSeconds: 1 / 30f, isTaught: true);
        var profile = journey.Server.Account.Get<ProfileState>();
        (profile.IsNamed, profile.Name, profile.CasualMatches, profile.Xp) = (true, "Robin", battles, 120);
        journey.ReachHarbour();
        journey.Loop.Run(1);
        return journey;
    }

    private static void StartAnew(Journey journey)
    {
        AppController.Instance!.Reboot();
        // Waits for the old DONE to go first, or ReachHarbour could take the closing game for the
        // new one.
        journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
        journey.ReachHarbour();
    }

    /// <param name="isInterrupted">Leaves the game at every single step, and comes back.</param>
    private static Pupil MakePupil(Journey journey, bool isInterrupted)
    {
        var left = new HashSet<string>();
        return new Pupil(journey)
        {
            Met = row =>
            {
                // Add answers true the first time a row is met. After the restart the same row may
                // come again, and is then let through; without the set the pupil would restart
                // there for ever.
                if (isInterrupted && left.Add(row))
                    StartAnew(journey);
            },
        };
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASecondGunComesAboardAndTheNextBattleBegins(bool isInterrupted)
    {
        using var journey = Begin(1);
        MakePupil(journey, isInterrupted).GoToBattle();
        Assert.False(Account.Current.IsInTutorial);
        // Fetched after the pupil is done, because its restarts may have brought a new session.
        var session = journey.Server.Realtime.Sessions.Single();
        Assert.Equal(2, session.Get<PlayerInventory>().FittedItems.Count(thing => thing.ToItem() is InventoryItem { IsAimed: true }));
        Assert.Equal([200003, 200004], session.Account.Get<TutorialState>().Completed);
        Assert.Empty(journey.Errors);
    }

    /// <summary>What is dark can be clicked all the same: who trains Mara before being told to needn't do it again, and may leave her alone then.</summary>
    [Theory]
    [InlineData(false, "200002/Crew 200002/Officer 200002/Hurry 200002/Back")]
    [InlineData(true, "200002/Crew 200002/Officer 200002/Hurry")]
    public void WhatIsDoneBeforeItsTurnIsDone(bool leaves, string rows)
    {
        using var journey = Begin(0);
        var session = journey.Server.Realtime.Sessions.Single();
        // Leaves 200002 as the one unfinished tutorial. The three battles and the crew money are
        // what it needs to come, and the restart makes the client see them.
        session.Account.Get<TutorialState>().Completed.AddRange(s_tutorials.Where(tutorial => tutorial != 200002));
        session.Account.Get<ProfileState>().CasualMatches = 3;
        session.Get<Wallet>().Add(Data.ResourceType.Type.SC_CREW, 200);
        StartAnew(journey);
        journey.Loop.Run(1);
        var pupil = new Pupil(journey)
        {
            Met = row =>
            {
                // Trains at the row before the one that asks for it. In the second case the Back
                // button is pressed a row early as well, so the row 200002/Back is never met and
                // is missing from the expected list.
                if (row == "200002/Officer")
                    new Hand(journey).Click(Tutorial.FindTransform("Hub/Views/Crew/Officer/Train")!);
                else if (leaves && row == "200002/Hurry")
                    new Hand(journey).Click(Tutorial.FindTransform("Hub/Views/Crew/Back")!);
            },
        };
        pupil.LearnUntil(() => !Account.Current.IsInTutorial, "The end of the tutorial");
        Assert.Equal(rows.Split(' '), pupil.Seen);
        Assert.Empty(journey.Errors);
    }

    /// <summary>
    /// Each tutorial is paired with the number of battles after which it comes, once uninterrupted
    /// and once with a restart at each row.
    /// </summary>
    [Theory]
    [InlineData(2, 200001u, false)]
    [InlineData(2, 200001u, true)]
    [InlineData(3, 200002u, false)]
    [InlineData(3, 200002u, true)]
    [InlineData(7, 200005u, false)]
    [InlineData(7, 200005u, true)]
    [InlineData(10, 200006u, false)]
    [InlineData(10, 200006u, true)]
    public void LaterTutorialsComeWithTheBattles(uint battles, uint tutorial, bool isInterrupted)
    {
        using var journey = Begin(0);
        var ship = BeginTutorial(journey, battles, tutorial);
        MakePupil(journey, isInterrupted).LearnUntil(() => !Account.Current.IsInTutorial, $"The end of tutorial {tutorial}");
        Assert.Contains(tutorial, journey.Server.Account.Get<TutorialState>().Completed);
        // The paint that was just put on stays in sight until the player leaves it.
        if (Tutorial.FindTransform("Hub/Views/Shipyard/Paints") is { ActiveInScene: true } paints)
        {
            // While the paints are open the first ship, 0, still sails. The player's own ship
            // returns when the view is left.
            AssertSails(journey, 0);
            CloseDialogs(journey);
            new Hand(journey).Click(paints.Find("Back")!);
        }
        // For 200006 this is the ship given by BeginTutorial, not the one that was painted.
        AssertSails(journey, ship);
        Assert.Empty(journey.Errors);
    }

    /// <summary>Answers which ship has sailed until then.</summary>
    private static int BeginTutorial(Journey journey, uint battles, uint tutorial)
    {
        var session = journey.Server.Realtime.Sessions.Single();
        Assert.False(Account.Current.IsInTutorial);
        session.Account.Get<TutorialState>().Completed.AddRange(s_tutorials.Where(other => other != tutorial));
        (session.Account.Get<ProfileState>().CasualMatches, session.Account.Get<ProfileState>().Xp) = (battles, battles * 250);
        // Marks the level that belongs to this experience as paid, 2500 points for 10 battles, so
        // no reward for it is still due.
        session.Account.Get<CaptainLevelState>().PaidLevel = CaptainCurve.CaptainLevel(battles * 250);
        for (var spare = 0; spare < 3; spare++)
            session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<ItemRow>("SWIVEL_GUN_R1_E1")!.ID);
        foreach (var type in (Data.ResourceType.Type[])[Data.ResourceType.Type.SC_ITEM, Data.ResourceType.Type.SC_CREW])
            session.Get<Wallet>().Add(type, 200);
        // The paint waits for the first ship, whichever sails. The gun has moved to the better one.
        var cargo = session.Get<PlayerInventory>().State;
        if (tutorial == 200006)
        {
            // The gun is taken while the old ship is still the active one. The next line then
            // gives gun and ActiveShip the context of the new ship, so that the better ship sails
            // armed.
            var gun = session.Get<PlayerInventory>().FittedItems[0];
            gun.Context = cargo.ActiveShip = session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<ShipRow>("SHIP_SPEEDER")!.ID).Context;
        }
        // Read before the restart, because the tutorial on paint then puts ship 0 in its place, as
        // the assert below shows.
        var ship = cargo.ActiveShip;
        StartAnew(journey);
        journey.Loop.Run(1);
        Assert.True(Account.Current.IsInTutorial);
        AssertSails(journey, 0);
        return ship;
    }

    /// <summary>Each gift and each piece of news may bring the next.</summary>
    private static void CloseDialogs(Journey journey)
    {
        // Five rounds with a second between them, since a dialog may open only after the one
        // before it has closed.
        for (var i = 0; i < 5; i++)
        {
            Journey.CloseDialogs();
            journey.Loop.Run(1);
        }
    }

    private static void AssertSails(Journey journey, int ship)
    {
        // Gives client and server half a second to exchange the change, as both must name the same
        // ship.
        journey.Loop.Run(0.5);
        Assert.Equal((ship, ship), (InventoryController.Instance!.ActiveShip, journey.Server.Account.Get<InventoryState>().ActiveShip));
    }

    /// <summary>Who has other plans isn't asked again, and nobody who walks away is followed.</summary>
    [Fact]
    public void ATutorialCanBeLeft()
    {
        using var journey = Begin(1);
        DialogManager.Instance!.PopAllDialogs();
        journey.Loop.Run(1);
        TutorialController.Instance!.Leave();
        journey.Loop.Run(2);
        // Leaving counts as finishing: the id goes into the list of completed tutorials.
        Assert.Contains(200003u, journey.Server.Account.Get<TutorialState>().Completed);
    }

    /// <summary>What the tutorial points at may be sold meanwhile, and its price spent. Then it comes another time.</summary>
    [Theory]
    [InlineData(1, 200004u)]
    [InlineData(2, 200001u)]
    [InlineData(3, 200002u)]
    [InlineData(7, 200005u)]
    public void ATutorialWaitsUntilThereIsSomethingToPointAt(uint battles, uint tutorial)
    {
        using var journey = Begin(0);
        BeginTutorial(journey, battles, tutorial);
        void ChangeMoney(int amount)
        {
            foreach (var type in (Data.ResourceType.Type[])[Data.ResourceType.Type.SC_ITEM, Data.ResourceType.Type.SC_CREW])
                journey.Server.Realtime.Sessions.Single().Get<Wallet>().Add(type, amount);
        }
        var inventory = journey.Server.Realtime.Sessions.Single().Get<PlayerInventory>();
        // The list is copied first, as removing items changes the collection they are read from.
        inventory.Remove(inventory.State.ItemsIn(PlayerInventory.StoreRoom).ToList());
        ChangeMoney(-10_000);
        journey.Loop.Run(0.5);
        Assert.False(Account.Current.IsInTutorial);
        // Two rounds, with spare at 0 and then at 3. The first restarts with nothing added and no
        // tutorial may come; the second adds three guns and 300 of each resource, and the tutorial
        // must be back.
        for (var spare = 0; spare <= 3; spare += 3)
        {
            inventory = journey.Server.Realtime.Sessions.Single().Get<PlayerInventory>();
            for (var i = 0; i < spare; i++)
                inventory.Give(BaseItemRow.GetRow<ItemRow>("SWIVEL_GUN_R1_E1")!.ID);
            ChangeMoney(spare * 100);
            StartAnew(journey);
            journey.Loop.Run(1);
            Assert.Equal(spare > 0, Account.Current.IsInTutorial);
        }
        Assert.Empty(journey.Errors);
    }

    /// <summary>For the tutorial on paint another ship made way.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoLeavesTheTutorialOnSkinsSailsOnAsBefore(bool isInterrupted)
    {
        using var journey = Begin(0);
        var ship = BeginTutorial(journey, 10, 200006);
        // The ship that made way has to be remembered across a restart too, not just within one
        // run of the client.
        if (isInterrupted)
            StartAnew(journey);
        TutorialController.Instance!.Leave();
        AssertSails(journey, ship);
    }

    /// <summary>The first ship is only there to be painted: whoever goes to battle meanwhile takes their own, and the tutorial goes on afterwards.</summary>
    [Fact]
    public void NobodyFightsInTheShipOfTheTutorialOnSkins()
    {
        using var journey = Begin(0);
        var ship = BeginTutorial(journey, 10, 200006);
        CloseDialogs(journey);
        var hand = new Hand(journey);
        hand.Click(Tutorial.FindTransform("Hub/Harbour/BottomRight/BattleButton")!);
        journey.Loop.Run(1);
        hand.Click(Scenes.FindOne<BattleMenuEntryRanked>()!.Object);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 90);
        // The tutorial had put ship 0 in place, yet the battle must be fought in the ship from
        // before.
        Assert.Equal(ship, journey.Server.Account.Get<InventoryState>().ActiveShip);
        PlayedMap.Exit();
        // The hub alone isn't enough: the tutorial must have taken up again before a new pupil can
        // follow it.
        journey.Until(() => PlayedMap.IsHub && !LoadingScreen.Instance.IsAlive() && Account.Current.IsInTutorial, "The tutorial again", 60);
        MakePupil(journey, false).LearnUntil(() => !Account.Current.IsInTutorial, "The tutorial's end");
        // Single also demands that there is exactly one skin in the account, and its score must
        // mark it as the one put on.
        Assert.Equal(Skins.EquippedPowerScore, journey.Server.Account.Get<InventoryState>().ItemsIn(PlayerInventory.Skins).Single().PowerScore);
        Assert.Empty(journey.Errors);
    }
}
