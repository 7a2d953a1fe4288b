/*
 * Plays the first battle from the start to the harbour, along the ways a player may take: fighting
 * it through, skipping it, or being thrown out of it. Begin starts a taught Journey and returns
 * once the bay is in view. Scripted players such as Newcomer and Hand then act while the journey's
 * loop runs, and hooks on AfterFrame note what the tutorial shows in between. The ways through
 * meet again at the question for a name and at captain level 2, whether or not the battle was won.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>The first battle and what follows it, played with mouse and keys.</summary>
public sealed class FirstBattleTests
{
    /// <summary>
    /// The preference is written after the journey is made but before the bay is awaited. The wait
    /// asks for three things, as the tutorial may exist while the loading screen still covers it.
    /// </summary>
    private static Journey Begin(float frameSeconds = 1 / 30f, bool hasAimingHelp = true)
    {
        var journey = new Journey(frameSeconds: frameSeconds, isTaught: true);
        ZorthPrefs.SetBool("controls.auto_target", hasAimingHelp);
        journey.Until(() => CombatTutorialFlow.Instance != null && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The bay");
        return journey;
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(4)]
    public void ANewcomerComesFromAnEmptyFolderToTheSecondBattle(float slowness)
    {
        // The tutorial helps with aiming, whatever was chosen in an earlier game.
        using var journey = Begin(hasAimingHelp: slowness < 1);
        var newcomer = new Newcomer(journey, slowness);
        journey.Loop.BeforeFrame += newcomer.Step;
        var promised = new List<int>();
        // While the bubble promises that one more hit will do, the health of the defenders afloat
        // is noted after each frame. Unknown health counts as 0.
        journey.Loop.AfterFrame += () =>
        {
            if (CombatTutorialFlow.Instance?.Object.Find("Lesson/Bubble/Ground/Text")?.Get<TextLocalizer>()?.TextID == "TUTORIAL_SEA_ONCE_MORE")
                promised.AddRange(InstanceController.Instance!.Boats.Values.Where(boat => boat.ShipRow.IDText == "SHIP_DEFENDER").Select(boat => boat.HP ?? 0));
        };
        journey.Until(() => CombatTutorialFlow.Instance is { State: "InputName" }, "The question for a name", 400);
        // One more hit of the deck gun.
        Assert.All(promised, health => Assert.InRange(health, 0, 192));
        // Assert.All passes on an empty list, so the promise must also have been seen.
        Assert.True(promised.Count > 0, "Nobody said \"once more\"");
        // The newcomer stops playing here, so that nothing but the test answers the question for a
        // name.
        journey.Loop.BeforeFrame -= newcomer.Step;
        foreach (var (state, seconds) in newcomer.Times)
            TestContext.Current.TestOutputHelper?.WriteLine($"{seconds,5:0} {state}");
        Assert.InRange(newcomer.Times["EnterDestroyMore"], 0, 120);
        Assert.Equal(0, CombatTutorialFlow.Instance!.EnemiesLeft);

        if (slowness < 1)
        {
            // The game is closed at the question: it is asked at home, and nobody fights for the bay twice.
            AppController.Instance!.Reboot();
            // Right after Reboot the old DONE may still stand. Without waiting for it to go, the
            // wait for the harbour could end on the game that is being closed.
            journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
            journey.ReachHarbour();
            journey.Until(() => DialogManager.Instance?.TopMostDialog is InputNameDialog, "The question at home");
            journey.Loop.Run(0.5);
        }
        newcomer.GiveName("Anna Teal");
        ReachHarbour(journey);
        Assert.Equal("Anna Teal", PlayerName.Name);
        // The first new level has been paid too.
        Assert.Equal((200, 40, 2u), (ZorthResources.Get(Data.ResourceType.Type.SC_ITEM), ZorthResources.Get(Data.ResourceType.Type.SC_CREW), Captain.Level));

        new Pupil(journey).GoToBattle();
        // The list is compared in order: 200003 has to be finished before 200004, and nothing else
        // may be in it.
        Assert.Equal([200003, 200004], journey.Server.Account.Get<Practice.TutorialState>().Completed);
        Assert.Empty(journey.Errors);
    }

    /// <summary>Only who is out of reach is asked to sail nearer: not who has just fired, and hits.</summary>
    [Theory]
    [InlineData(7, "TUTORIAL_SEA_AIM")]
    [InlineData(22, "TUTORIAL_SEA_NEARER")]
    public void WhoTakesLongToFireAndHitsIsNotAskedToSailNearer(float distance, string expected)
    {
        using var journey = Begin();
        var script = CombatTutorialFlow.Instance!;
        var battle = (Practice.FirstBattle)journey.Server.Realtime.Sessions.Single().Map!;
        var (me, prey) = (battle.Player.Ship!, battle.Match.Fighters.Single(fighter => fighter.Name == "TUTORIAL_POWDER_SHIP").Ship!);
        // Orientation 0 points along +Z, so the prey is put straight ahead of the bow: with a
        // distance of 7 and orientation 0 it lies at Z + 7.
        var (sin, cos) = MathF.SinCos(me.State.Orientation);
        prey.Place(me.State.Position + distance * new System.Numerics.Vector3(sin, 0, cos), 0, prey.Frame);
        journey.Loop.Run(3);
        // Jumps straight to this state of the script, so the lessons before it needn't be played.
        script.Require<Animator>().Play("ShootStationary");
        var texts = new List<string>();
        journey.Loop.AfterFrame += () =>
        {
            // Notes a text when it differs from the last one noted, so a text that stays for many
            // frames is listed once, while one that returns after another is listed again.
            if (script.Object.Find("Lesson/Bubble/Ground/Text")?.Get<TextLocalizer>()?.TextID is { } text && texts.LastOrDefault() != text)
                texts.Add(text);
        };
        // The shot falls 9.7 s into the lesson and the watch ends 4 s later. In that time exactly
        // two texts may appear, and the distance alone decides the second.
        journey.Loop.Run(9.7);
        Aiming.Instance!.Fire();
        journey.Loop.Run(4);
        Assert.Equal(["TUTORIAL_SEA_FIRE", expected], texts);
    }

    private static void ReachHarbour(Journey journey)
    {
        journey.Until(() => PlayedMap.IsHub, "The way to the harbour");
        journey.ReachHarbour();
        journey.Loop.Run(1);
    }

    /// <summary>The tutorial begins with options of its own, until the player chooses.</summary>
    [Fact]
    public void WhoKnowsTheGameSkipsIt()
    {
        using var journey = Begin();
        var hand = new Hand(journey);
        // Written through ZorthPrefs but read through ZorthOptions, so this shows that the
        // player's choice wins over the tutorial's value.
        Assert.False(ZorthOptions.GetBool("controls.copilot"));
        ZorthPrefs.SetBool("controls.copilot", true);
        Assert.True(ZorthOptions.GetBool("controls.copilot"));

        hand.Hold(Key.Escape);
        journey.Loop.Step(2);
        // Hold without keys lets go of Escape.
        hand.Hold();
        journey.Until(() => DialogManager.Instance!.IsShowingDialog(), "The way out");
        journey.Loop.Run(0.5);
        hand.Click(DialogManager.Instance!.TopMostDialog!.Object.Find("Foot/Yes")!);
        // And takes the name that is proposed.
        journey.Until(() => DialogManager.Instance?.TopMostDialog is InputNameDialog, "The question for a name");
        journey.Loop.Run(0.5);
        hand.Write(" ");
        var ok = DialogManager.Instance!.TopMostDialog!.Object.Find("Ok")!;
        // The button can't be used at once after typing, and a click before that would be lost.
        journey.Until(() => ok.Get<ControlGroup>()!.Interactable, "The word that the name is free");
        hand.Click(ok);
        ReachHarbour(journey);
        Assert.Equal(PlayerName.SuggestedName, PlayerName.Name);
        Assert.Equal(2u, Captain.Level);
        Assert.Empty(journey.Errors);
    }

    /// <summary>Whoever is thrown out begins again, but isn't sent there for ever.</summary>
    [Fact]
    public void TheBayIsLostTwiceAndThenTheNameIsAskedForAtHome()
    {
        using var journey = Begin();
        // The first round leaves the bay and must find it again at the start of the second. After
        // the second restart the player is in the harbour instead.
        for (var time = 0; time < 2; time++)
        {
            Assert.NotNull(CombatTutorialFlow.Instance);
            journey.Loop.Run(3);
            AppController.Instance!.Reboot();
            journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
            journey.ReachHarbour();
        }
        Assert.True(PlayedMap.IsHub);
        // Searches the whole stack, as another dialog may lie on top of the question.
        journey.Until(() => DialogManager.Instance?.FindDialog(dialog => dialog is InputNameDialog) != null, "The question for a name");
        Assert.Equal(2u, Captain.Level);
        Assert.Empty(journey.Errors);
    }
}
