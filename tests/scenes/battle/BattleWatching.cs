/*
 * Sinks the own ship in a match without respawns and follows what her captain gets to watch. The
 * view first rests on the own wreck, goes on to a mate by itself, and then changes by tap or by
 * direct calls. The waits add up to the times at which Play expects these changes.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>One life each: who is sunk watches the others.</summary>
public sealed class BattleWatching : SampleBattle
{
    protected override ArenaRules Rules => new() { match_type = Data.MatchType.Type.CASUAL, time_limit = 9000 };

    private static string? Watched => ObserverCameraController.Current?.Boat?.Player.Name;

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    protected override void Play()
    {
        ThenItBegins(100);
        Then("sunk", () =>
        {
            TellDeath(9, 3, "MORTAR_R3_E1");
            TellDeath(Own, 7, "MORTAR_R3_E1");
        }, 0.1f);
        Then("who was clicking there already", () =>
        {
            // A tenth of a second after the sinking, a click lands where the Exit button is; such
            // a click must not open the question whether to leave.
            Input.TellMouse(Pointers.MiddleOf(Hud.Find("Exit")!));
            Input.TellButton(MouseButton.Left, true);
            Input.TellButton(MouseButton.Left, false);
        }, 0.9f);
        Then("doesn't leave unasked", () => Assert.False(Hud.Find("Leave")!.Active), 0);
        Then("own wreck", () => Assert.True(Watched == "Marlow" && Hud.Find("Exit")!.Active && Hud.Find("Observer")!.Active), 0);
        // The wreck is still watched 1 second after the sinking; by 3.6 the view must have passed
        // to Fenwick.
        Then("after a while the next one", () => { }, 2.6f);
        Then("watching", () => Assert.Equal("Fenwick", Watched), 0);
        Then("tap on", () => Tap(Hud.Find("Observer/Bar/Next")!), 1);
        Then("watching another", () => Assert.Equal("Nook", Watched), 0);
        Then("never the other side, and at once", () =>
        {
            for (var i = 0; i < 9; i++)
            {
                ObservedShips.Change(ObservedShips.Direction.Previous, ObservedShips.AllowsEnemies);
                var ship = ObserverCameraController.Current!.Boat!;
                Assert.Equal(PlayedMap.PlayerTeam, ship.Player.Team);
                // No frame passes between the change and this check, so the camera has to jump to
                // the ship and not glide there.
                Assert.InRange(Vector3.Distance(ship.Transform.Position, SimpleCamera.Instance!.LookAtCurrent), 0, 2);
            }
        }, 0);
        ThenItEnds();
    }
}
