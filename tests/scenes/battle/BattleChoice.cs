/*
 * Plays a battle for rings from the choice of a ship to the end, by telling the client messages as
 * a server would and then tapping what the HUD makes of them. Rules and Map set up the battle,
 * Begin offers weapons and four ships, and Play adds the steps. These build on one another: the
 * phase opens the choice, and the scores told last are those the end must show.
 */
using Zorth.Client.Battle.Hud;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>Rings to hold, ships to choose from, the wheel of calls, and watching when no ship is left.</summary>
public sealed class BattleChoice : SampleBattle
{
    /// <summary>
    /// The threshold is what the percentages below are reckoned from: 70 of 200 points are 35%.
    /// </summary>
    protected override ArenaRules Rules => new()
    {
        match_type = Data.MatchType.Type.CASUAL,
        respawns = true,
        respawn_timer = 300,
        ship_select = true,
        capture = true,
        retain_capture = true,
        break_capture = false,
        capture_threshold = 200,
    };

    protected override string Map => "shark-fins";

    protected override void Begin()
    {
        TellSkills("MORTAR_R3_E1", "SCATTER_GUN_R2_E1", "HULL_SCREEN_R4_E1");
        var offer = new AvailableShips { selected_index = 1 };
        var ships = StaticData.Ships.Data.Take(4).ToArray();
        // Levels fall from 12 to 9 and power from 14200 to 11500, while the uses left rise from 0
        // to 3. The first ship therefore has none left and must not be choosable; the second is
        // the one selected.
        for (var i = 0; i < ships.Length; i++)
            offer.ships.Add(new AvailableShipInfo { type_id = ships[i].ID, index = (uint)i, level = (uint)(12 - i), power_score = (uint)(14200 - 900 * i), uses_remaining = (uint)i });
        Tell(offer);
    }

    /// <summary>
    /// Looked up anew at each use, so a step always works on the dialog as it is then.
    /// </summary>
    private static SceneObject Choice => Hud.Find("Choice/Dialog")!;

    protected override void Play()
    {
        Then("choose a ship", () => TellPhase(Phase.PRE_BATTLE, 9), 0.1f);
        Then("who was clicking there already", () =>
        {
            // A real mouse click on the third ship, 0.1 seconds after the phase was told. The next
            // step expects it to be ignored and the second ship to stay chosen.
            Input.TellMouse(Pointers.MiddleOf(Choice.GetAllInChildren<Button>()[2].Object));
            Input.TellButton(MouseButton.Left, true);
            Input.TellButton(MouseButton.Left, false);
        }, 0.4f);
        Then("chooses none unasked", () => Assert.Equal([false, true, false, false], Choice.GetAllInChildren<Button>().Select(b => b.Object.Find("Chosen")!.Active)), 0);
        Then("the used one can't be chosen", () => Assert.Equal([false, true, true, true], Choice.GetAllInChildren<Button>().Select(b => b.Interactable)), 0);
        // By now the dialog has been open for about half a second, and a tap must count.
        Then("tap another", () => Tap(Choice.GetAllInChildren<Button>()[3].Object), 0.4f);
        Then("chosen", () => Assert.True(Choice.GetAllInChildren<Button>()[3].Object.Find("Chosen")!.Active), 0);
        Then("rings", () =>
        {
            TellPhase(Phase.BATTLE, 200);
            Tell(new CaptureState { scores = { new CaptureScore { team_index = 1, score = 70 }, new CaptureScore { team_index = 2, score = 120 } } });
        }, 1);
        Then("points in place of kills", () => Assert.Equal("35%", Hud.Find("Top/Clock/OwnPoints/Value")!.Require<Label>().Text), 0);
        Then("calls", () => Tap(Hud.Find("CallsPlace/Calls/Commands/Button")!), 0.3f);
        Then("not over the sea beside the ship", () =>
        {
            var calls = Hud.Find("CallsPlace/Calls/Commands")!;
            // The middles of the calls must lie between the screen's left edge and the middle of
            // the wheel, so they open only on the side away from the sea.
            Assert.All(calls.GetAllInChildren<FleetCommand>(), call => Assert.InRange(Pointers.MiddleOf(call.Object).X, 0, Pointers.MiddleOf(calls).X));
        }, 0);
        Then("whom to attack", () =>
        {
            var attack = Hud.Find("CallsPlace/Calls/Commands/Wheel/Outer/Attack")!;
            // Held, not tapped: the finger stays down for 0.8 seconds, so that the names are there
            // for the next step to slide to.
            Press(attack);
        }, 0.8f);
        Then("let go over a name", () =>
        {
            // A drag of zero units puts the finger on the middle of P3; letting go there makes the
            // call.
            DragBy(Hud.Find("CallsPlace/Calls/Commands/Wheel/Players/P3")!, default);
            Release();
        }, 0.4f);
        Then("called", () => Assert.NotEmpty(Hud.Find("Calls")!.Children), 0);
        Then("leave?", () => Hud.Find("Leave")!.Active = true, 0.3f);
        Then("stay", () => Tap(Hud.Find("Leave/Panel/Close")!), 0.2f);
        Then("still here", () => Assert.False(Hud.Find("Leave")!.Active), 0);
        // 200 of 200 points are 100%, and the other side keeps its 35%; the last step expects
        // both, in this order.
        Then("a side has all points", () => Tell(new CaptureState { scores = { new CaptureScore { team_index = 1, score = 70 }, new CaptureScore { team_index = 2, score = 200 } } }));
        ThenItEnds();
        Then("and the end says by how much", () =>
            Assert.Equal(["35%", "100%"], Hud.Find("News/Ended")!.GetAllInChildren<StatusBarCaptureProgress>().Select(side => side.GetAllInChildren<Label>().Single().Text)), 0);
    }
}
