/*
 * Checks that the client and the practice server agree on where ships are. A test sails a Voyage
 * to a map, gives orders through the client's own ship or the map's Steer hook, and steps the
 * shared clock by 1/60 s at a time. RealFrame turns the time of a client state into a server
 * frame, and StateAt answers where the server's ship was then. Further asserts make sure that the
 * ship really moved or that enough frames were compared, since a ship at rest would agree with
 * anything.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Journeys;

public class SailingTests
{
    private static readonly NetworkConditions s_badNetwork = new() { Loss = 0.05, Delay = 0.1, Reordering = 0.05, Seed = 4 };

    private static readonly SailingMap.Berth s_start = new(0, 0, 0);

    [Fact]
    public void TheShipAnswersTheHelmAtOnceAndTheServerFollows()
    {
        using var voyage = new Voyage();
        var map = voyage.Sail("glass-reef", SimulationMode.SimMode.HEURISTIC, s_start);
        voyage.Ship.SetThrottle(1, true);
        voyage.Step();
        voyage.Step();
        voyage.Step();
        Assert.True(voyage.Ship.Canonical.Velocity.Length() > 0.01f);
        for (var i = 0; i < 1200; i++)
        {
            voyage.Ship.SetTurning(MathF.Sin(i * 0.02f), true);
            voyage.Step();
            Assert.InRange(Vector3.Distance(voyage.Ship.Canonical.Position, map.Own.StateAt(RealFrame(voyage.Ship.Canonical)).Position), 0, 0.2f);
        }
        Assert.True(voyage.Ship.Canonical.Position.Length() > 3);
        Assert.Equal(0, map.Helm.Corrections);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhereTheServerSailsBothAgreeFrameByFrame(bool bad)
    {
        using var voyage = new Voyage(bad ? s_badNetwork : null);
        var map = voyage.Sail("glass-reef", SimulationMode.SimMode.INPUT_DRIVEN, s_start);
        voyage.Run(3);
        voyage.Ship.SetThrottle(1, true);
        var (frames, apart, worst, jump) = (0, 0, 0f, 0f);
        for (var i = 0; i < 3600; i++)
        {
            // The rudder changes every 40 steps: -1 from step 0, 0 from step 40, 1 from step 80,
            // and -1 again from step 120.
            if (i % 40 == 0)
                voyage.Ship.SetTurning(i / 40 % 3 - 1, true);
            var last = voyage.Ship.Predicted.Position;
            voyage.Step();
            // Corrections aren't seen.
            var shown = voyage.Ship.Predicted;
            // What counts is movement that the speed doesn't explain: at 6 units a second one step
            // should cover 0.1, so a step of 0.13 gives a jump of 0.03.
            jump = MathF.Max(jump, MathF.Abs(Vector3.Distance(shown.Position, last) - shown.Velocity.Length() / 60));
            var here = voyage.Ship.Canonical;
            // The client may be ahead, and a frame that the server hasn't sailed yet has nothing
            // to be compared with.
            if (RealFrame(here) > map.Own.Frame)
                continue;
            frames++;
            var distance = Vector3.Distance(here.Position, map.Own.StateAt(RealFrame(here)).Position);
            worst = MathF.Max(worst, distance);
            if (distance > 0)
                apart++;
        }
        Assert.True(frames > 1000, $"{frames}");
        Assert.True(voyage.Ship.Canonical.Position.Length() > 1);
        Assert.InRange(jump, 0, 0.05f);
        if (bad)
            Assert.InRange(worst, 0, 0.5f);
        else
            Assert.Equal((0, 0f), (apart, worst));
    }

    /// <summary>From safe point to safe point by the co-pilot; whoever sails the ship, both ends have it in the same place.</summary>
    [Theory]
    [InlineData(SimulationMode.SimMode.HEURISTIC, false)]
    [InlineData(SimulationMode.SimMode.HEURISTIC, true)]
    [InlineData(SimulationMode.SimMode.INPUT_DRIVEN, false)]
    [InlineData(SimulationMode.SimMode.INPUT_DRIVEN, true)]
    public void TheCopilotSailsTheIslands(SimulationMode.SimMode mode, bool bad)
    {
        using var voyage = new Voyage(bad ? s_badNetwork : null);
        var map = voyage.Sail("shark-fins", mode, new SailingMap.Berth(-36, 0, MathF.PI / 2));
        voyage.Run(2);
        voyage.Ship.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        var (way, worst, last) = (0f, 0f, voyage.Ship.Canonical.Position);
        var visited = new HashSet<(int, int)>();
        for (var i = 0; i < 5400; i++)
        {
            voyage.Step();
            var here = voyage.Ship.Canonical;
            way += Vector3.Distance(here.Position, last);
            last = here.Position;
            // Cells are 10 units wide, but the cast cuts toward zero, so -9 and 9 share cell 0 and
            // circling near the origin adds few cells.
            visited.Add(((int)(here.Position.X / 10), (int)(here.Position.Z / 10)));
            // States up to 15 frames ahead of the server, half a second, are compared as well.
            if (RealFrame(here) <= map.Own.Frame + 15)
                worst = MathF.Max(worst, Vector3.Distance(here.Position, map.Own.StateAt(RealFrame(here)).Position));
        }
        Assert.True(way > 100, $"{way}");
        Assert.True(visited.Count >= 4, $"{visited.Count}");
        Assert.InRange(worst, 0, mode == SimulationMode.SimMode.HEURISTIC ? 0.8f : 0.3f);
    }

    [Fact]
    public void AShipThatClaimsToBeElsewhereIsSentBack()
    {
        using var voyage = new Voyage();
        var map = voyage.Sail("shark-fins", SimulationMode.SimMode.HEURISTIC, new SailingMap.Berth(-36, 0, MathF.PI / 2));
        voyage.Run(1);
        voyage.Ship.SetThrottle(1, true);
        voyage.Run(1);
        var before = voyage.Ship.Canonical.Position;
        // The ship set out from x = -36, so this claims a leap of some 60 units, stamped with the
        // connection's current frame.
        voyage.Ship.OverridePhysicsState(new PhysUpdate { timestamp = RealtimeConnection.Instance!.Frame.Id, position = new Proto.Vector3 { x = 30 }, orientation = 0 });
        voyage.Run(0.5);
        Assert.InRange(Vector3.Distance(voyage.Ship.Canonical.Position, before), 0, 2);
        Assert.InRange(Vector3.Distance(map.Own.State.Position, before), 0, 2);
        // Counted once the ship is back: three more seconds without a new correction show that
        // both ends agree again, and the last assert that the ship still sails.
        var corrections = map.Helm.Corrections;
        voyage.Run(3);
        Assert.Equal(corrections, map.Helm.Corrections);
        Assert.True(Vector3.Distance(voyage.Ship.Canonical.Position, before) > 2);
    }

    [Fact]
    public void OtherShipsAreShownWhereTheyAre()
    {
        using var voyage = new Voyage(s_badNetwork);
        string[] types = ["SHIP_SPEEDER", "SHIP_SHOOTER", "SHIP_DEFENDER"];
        var map = voyage.Sail("glass-reef", SimulationMode.SimMode.HEURISTIC, s_start, [.. types.Select((type, i) => new SailingMap.Berth(8 * i - 8, 6, i, type))]);
        // Hard turns, straight runs into the coasts, and a boost now and then.
        var settled = new uint[3];
        map.Steer = frame =>
        {
            for (var i = 0; i < 3; i++)
            {
                var ship = map.Others[i];
                // Full rudder until 60 frames after settled. Otherwise stretches of 300 frames
                // take turns: in the even ones the rudder changes every 45 frames, so that ship 1
                // at frame 90 gets (2 + 1) % 3 - 1 = -1, and in the odd ones the ship runs
                // straight.
                ship.Steer(frame, new PlayerInput(frame < settled[i] + 60 ? 1 : frame / 300 % 2 == 0 ? (frame / 45 + i) % 3 - 1f : 0, 1));
                if ((frame + i * 50) % 400 == 0)
                    ship.Boost = 0.4f;
                // A boost or a contact moves settled to 30 frames from now. If the last contact is
                // at frame 500, settled is 530: shown states before 530 aren't compared, and the
                // hard turn lasts until 590.
                if (ship.Boost != 0 || ship.State.Contact != null)
                    settled[i] = frame + 30;
            }
        };
        voyage.Run(3);
        var (worst, calm, jump) = (0f, 0, 0f);
        var last = new Vector3[3];
        for (var i = 0; i < 6000; i++)
        {
            voyage.Step();
            for (var k = 0; k < 3; k++)
            {
                var ship = map.Others[k];
                var shown = InstanceController.Instance!.Boats[ship.Id].Predicted;
                // The first step has no earlier position to measure from. Jumps are taken before
                // the check for calm, so boosts and collisions count here too.
                if (i > 0)
                    jump = MathF.Max(jump, Vector3.Distance(shown.Position, last[k]));
                last[k] = shown.Position;
                if (RealFrame(shown) < settled[k])
                    continue;
                calm++;
                worst = MathF.Max(worst, Vector3.Distance(shown.Position, ship.StateAt(RealFrame(shown)).Position) / ship.HitBox.Extents.Z);
            }
        }
        Assert.True(calm > 6000, $"{calm}");
        Assert.InRange(worst, 0, 1);
        Assert.InRange(jump, 0, 0.15f);
    }

    /// <summary>
    /// The server counts 30 frames a second, so 2.5 s is frame 75. Rounding matters, as a float
    /// that comes out at 74.9999 would otherwise be cut to 74 and compared with the wrong state.
    /// </summary>
    private static uint RealFrame(PhysicsState state) => (uint)MathF.Round(state.Time.SecondsWrapped * 30);
}
