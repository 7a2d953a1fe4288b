/*
 * Checks that the locked target stays visible in an awkward spot, and that news about the ring is
 * explained just once. PlaceOf moves the own ship into a cove with the enemies close ahead, and
 * the rules turn capture on. Play checks the camera's angle, tells a first score, locks a target
 * and compares its place on the screen with the dial's, then sends a hit on the shield and a
 * second score.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>Whom one aims at is seen: with a cliff astern, below the ring's dial, and when a shield takes the hit.</summary>
public sealed class TargetInSight : SampleBattle
{
    /// <summary>
    /// Ahead and aside as in PlaceOf, measured from the map's start and not in world coordinates.
    /// </summary>
    private static Vector2 Cove => new(11, 14.5f);

    protected override Data.ArenaRules Rules => new() { match_type = Data.MatchType.Type.CASUAL, respawns = true, respawn_timer = 300, kill_limit = 10, time_limit = 300 * 30, capture = true };

    /// <summary>The own ship has her stern to a cliff and open water ahead, the enemies before her.</summary>
    protected override (float Ahead, float Aside) PlaceOf(int i)
    {
        var (ahead, aside) = base.PlaceOf(i);
        // The own side is moved 30 back, out of the way. The enemies lie 8 or 11 ahead of the own
        // ship and up to 4.4 to either side: player 6 comes to 22 ahead and 10.1 aside.
        return i == 0 ? (Cove.X, Cove.Y) : i < 5 ? (ahead - 30, aside) : (Cove.X + 8 + i % 2 * 3, Cove.Y + (i - 7) * 2.2f);
    }

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 2);
        // Forward.Y is below 0 when the camera looks down, so its negative arcsine is the angle
        // downwards: -0.5 gives 30 degrees, the steepest allowed.
        Then("the view stays low", () => Assert.InRange(MathF.Asin(-Camera.Main!.Transform.Forward.Y) * 180 / MathF.PI, 0, 30), 0);
        Then("somebody takes the ring", () => Tell(new CaptureState { scores = { new CaptureScore { team_index = 1, score = 30 } } }));
        Then("told once what that is good for", () => Assert.True(Hud.Find("News/RingRule")!.Active), 0);
        ThenAMedalCoversNoneOf("RingRule");
        Then("locked", () => { Input.TellKey(Key.F, true); Input.TellKey(Key.F, false); }, 1.5f);
        Then("she is in sight", () =>
        {
            var seen = Camera.Main!.WorldToViewport(Aiming.Instance!.GetTargeting().CurrentTarget!.TargetPos());
            var dial = Hud.Find("Capture/Ring")!.Rect;
            var middle = dial.ToWorld(Vector3.Zero);
            Assert.InRange(seen.X, 0.2f, 0.8f);
            Assert.InRange(seen.Y, 0.2f, 0.95f);
            // The dial's middle is in pixels and is divided by the width to compare with the
            // viewport's 0 to 1. On a screen 1000 wide the target has to be more than 60 pixels to
            // the side of it.
            Assert.True(MathF.Abs(middle.X / Device.ScreenWidth - seen.X) > 0.06f);
        }, 0);
        // An amount of 0 with a source is a hit that costs no health, which is how the shield's
        // share is shown.
        Then("a hit on her shield", () => TellHit(Aiming.Instance!.GetTargeting().CurrentTarget!.ObjectId, 0, Own), 0.12f);
        Then("it flared up", () => Assert.NotNull(Aiming.Instance!.GetTargeting().CurrentTarget!.Object.GetInChildren<EndsWithParticles>(true)), 4);
        Then("the ring counts on", () => Tell(new CaptureState { scores = { new CaptureScore { team_index = 1, score = 60 } } }));
        Then("without a word", () => Assert.False(Hud.Find("News/RingRule")!.Active), 0);
    }
}
