/*
 * Moves ships in and out of three capture rings and checks the colour of each ring and the wording
 * of the calls sent from there. Put feeds a position in as a packed sighting from the server,
 * Colours turns the drawn lines into words, and AssertCall looks for a call's text. Ships stay
 * where they were put, so each step of Play starts from the places left by the one before.
 */
using System.Numerics;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Motion;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>Three rings to hold: the sea says whose each one is.</summary>
public sealed class BattleRings : SampleBattle
{
    protected override ArenaRules Rules => new()
    {
        match_type = Data.MatchType.Type.EVENT,
        respawns = true,
        respawn_timer = 300,
        capture = true,
        retain_capture = true,
        break_capture = false,
        capture_threshold = 120,
        time_limit = 9000,
    };

    protected override string Map => "three-bells";

    /// <summary>Puts a ship into a ring, a little beside its middle.</summary>
    private void Put(uint ship, int ring, float aside)
    {
        // The ring's place is flat: its Y becomes Z in the world, and the ship lies at height 0.
        var at = CaptureRing.Areas.ElementAt(ring).Place;
        var state = new PhysicsState { Position = new Vector3(at.X + aside, 0, at.Y) };
        var body = new byte[ShipPhysUpdate.LongestLength];
        // The buffer has room for the longest update, but encode returns the length used, and just
        // that part is sent.
        var length = PhysUtil.Pack(state, ship, FrameIn(0), false).encode(body);
        Tell(new VisibilityGained { ship_id = ship, timestamp = FrameIn(0), ship_phys_update = body[..length] });
    }

    /// <summary>
    /// Judges by red against green: (0.9, 0.4) is "other" as 0.9 &gt; 0.56, (0.5, 0.8) is "own" as
    /// 0.8 &gt; 0.6, and equal parts are "free". The words follow the order in which the rings are
    /// found.
    /// </summary>
    private static string Colours => string.Join(" ", Engine.Scenes.FindAll<WaterCircle>().Where(ring => ring.Object.Name == "Ring")
        .Select(ring => ring.Require<LineRenderer>().Colours[0].Colour is var colour && colour.R > 1.4f * colour.G ? "other" : colour.G > 1.2f * colour.R ? "own" : "free"));

    /// <summary>
    /// Looks the text up in the language in use, so the check holds for any of them.
    /// </summary>
    private static void AssertCall(string caller, string text) =>
        Assert.Contains(Hud.Find("Calls")!.GetAllInChildren<Label>(true), call => call.Text == $"{caller}: <color=white>{Localization.Instance.Get(text)}</color>");

    protected override void Play()
    {
        ThenItBegins(200);
        Then("nobody's", () => Assert.Equal("free free free", Colours), 0);
        Then("ships come", () =>
        {
            Put(2, 0, 0);
            Put(6, 1, 0);
            Put(7, 2, 0);
            // Shares ring 2 with ship 7 of the other side, which is why that ring reads "free"
            // below.
            Put(3, 2, 2);
        }, 0.5f);
        Then("ours, theirs, and fought for", () => Assert.Equal("own other free", Colours), 0);
        Then("a call from our ring", () => Tell(new Emote { sender = 2, action = Emote.Action.CAPTURE, sequence = 1 }), 0.3f);
        Then("to take one", () => AssertCall("Fenwick", "FLEET_COMMAND_CAPTURE"), 0);
        // At 12 from the middle she doesn't contest the ring: the last check still expects "other"
        // there.
        Then("one of us comes to theirs", () => Put(4, 1, 12), 0.3f);
        Then("a call from there", () => Tell(new Emote { sender = 4, action = Emote.Action.CAPTURE, sequence = 2 }), 0.3f);
        Then("to defend it", () => AssertCall("Tally", "FLEET_COMMAND_CAPTURE_PROTECT"), 0);
        // At 20 aside she is out of ring 0, and with nobody left in it the ring must lose its
        // colour.
        Then("the last one leaves", () => Put(2, 0, 20), 0.5f);
        Then("free again", () => Assert.Equal("free other free", Colours), 0);
    }
}
