/*
 * Moves the safe circle around a ship that stays where she is, and checks which warnings the
 * screen shows. The free for all rules make each of the ten ships a side of its own. Play tells
 * circles through TellCircle, first around the ship, then away from her and back, and IsShown
 * reads the matching parts of the display between them.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The storm of a free for all closes in at sunset: calm, edge and storm, and what screen and chart say of it.</summary>
public class StormLook : SampleBattle
{
    protected override string Map => "crown";

    protected override ArenaRules Rules => new() { match_type = Data.MatchType.Type.FFA, time_limit = 9000, capture = false };

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    /// <summary>A circle whose middle lies ahead of the own ship.</summary>
    private void TellCircle(float ahead, float radius, float inSeconds = 0)
    {
        // The middle is worked out from where the ship lies now and doesn't follow her. She is
        // inside while the distance ahead, without its sign, is less than the radius.
        var ship = InstanceController.Instance!.CurrentPlayerBoat!.Transform;
        var middle = ship.Position + ship.Forward * ahead;
        // The circle's y is the world's z. With inSeconds above 0 the circle is announced as the
        // next one, stamped that many seconds ahead: 16 seconds are 480 frames.
        Tell(new Proto.SafeArea { timestamp = FrameIn(inSeconds), origin = new Proto.Vector2 { x = middle.X, y = middle.Z }, radius = radius, is_next = inSeconds > 0 });
    }

    private static bool IsShown(string part) => Hud.Find("SafeZone/" + part)!.ActiveInScene;

    protected override void Play()
    {
        ThenItBegins(200);
        Then("calm", () => TellCircle(10, 90), 1);
        Then("nobody is warned", () => Assert.False(IsShown("Soon") || IsShown("Flee")), 0);
        Then("it closes in", () =>
        {
            TellCircle(10, 30);
            TellCircle(10, 18, 16);
        }, 1);
        Then("what is counted is said", () => Assert.True(IsShown("Soon") && !IsShown("Flee")), 0);
        // Still inside: the middle lies 9 astern and the radius is 18, which leaves 9 to the edge.
        Then("the edge", () => TellCircle(-9, 18), 1.5f);
        Then("in the storm", () =>
        {
            // The middle lies 24 ahead and the radius is 16, so the ship is 8 outside the circle.
            TellCircle(24, 16);
            TellCircle(24, 9, 18);
        }, 1.5f);
        // 736 is 4 percent of the 18400 hit points. The message names no player as its source.
        Then("it takes its toll", () => Tell(new HealthChange { object_id = Own, amount = -736 }), 0.4f);
        Then("the way out is shown", () => Assert.True(IsShown("Flee")), 0);
        Then("deep in it", () => TellCircle(60, 9), 1.5f);
        Then("calm lies behind", () => TellCircle(-50, 20), 1.5f);
        Then("out of it", () => TellCircle(0, 20), 1.5f);
        Then("no more rain", () => Assert.True(!IsShown("Flee") && Engine.Scenes.FindNamed("Spindrift") == null), 0);
    }
}

/// <summary>The same in full light.</summary>
public sealed class StormAtNoon : StormLook
{
    /// <summary>
    /// Rules and steps are inherited. The name changes the map file, the scenery and the ships'
    /// start together.
    /// </summary>
    protected override string Map => "two-mouths";
}
