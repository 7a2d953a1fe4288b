/*
 * Sails a simulated ship by autopilot over the maps in the content folder, and checks when a route
 * counts as finished. For each of two kinds of ship, the voyage test plans a route when none is
 * active, lets the steersman choose the turn and steps the physics at full throttle, frame by
 * frame. Ship state, steersman and frame counter carry over from leg to leg, so a leg begins with
 * the speed and heading the last one ended with.
 */
using System.Numerics;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;

namespace Zorth.Client.Tests;

public class HelmTests
{
    /// <summary>
    /// WallTests sails this list too, so a map file added to the folder joins both tests.
    /// </summary>
    public static TheoryData<string> Arenas =>
        [.. Directory.GetFiles(Path.Combine(Content.Root, "maps"), "*.txt").Select(file => Path.GetFileNameWithoutExtension(file)!).Where(name => name != "harbour").Order()];

    /// <summary>From place to place over the whole map, and once round each island, by the assistant alone.</summary>
    [Theory]
    [MemberData(nameof(Arenas))]
    public void TheSteersmanFindsRoundEveryIsland(string name)
    {
        var map = MapFiles.Load(name)!;
        var simulation = MapSimulation.Create(map);
        var water = new NavigationMesh(map.Routes);
        var places = map.Safe.Concat(map.Rings.Select(r => r.Place)).Concat(map.Starts.OfType<MapStart>().Select(s => s.Place)).Concat(map.FreeForAllStarts.Select(a => a.Place))
            .Select(p => new PlaneVector(p.X, p.Y)).ToArray();
        new Random(3).Shuffle(places);
        // The laps go in after the shuffle, because their corners make a circuit only in the order
        // in which Round yields them.
        places = [.. places, .. map.Coasts.SelectMany(coast => Round(coast, map, water))];
        foreach (var (speed, agility, radius) in ((float, float, float)[])[(2.65f, 1.45f, 0.75f), (1.4f, 0.75f, 1)])
        {
            var stats = new ShipStats
            {
                Speed = speed,
                Agility = agility,
                AccelerationForce = speed * 0.75f,
                DecelerationForce = speed * 0.5f,
                SlideFactor = 0.3f,
                UphillEffect = 0.5f,
                DownhillEffect = 0.35f,
                WaterVelocityFactor = 0.2f
            };
            var state = new PhysicsState { Position = places[0].ToWorld(0), Time = SyncedTime.FromRemoteClock(1) };
            var steersman = new Steersman(simulation.Collider);
            var frame = 30u;
            foreach (var to in places.Skip(1))
            {
                var began = frame;
                var turning = 0f;
                for (; (state.Position.ToPlane() - to).magnitude > 4; frame++)
                {
                    simulation.Waves!.Cover(ShipSimulation.WaveTime(frame), 600);
                    // A leg ends within 4 units of its target; if the route goes inactive before
                    // that, a new one is planned from where she is now.
                    if (!steersman.Path.IsActive)
                        Assert.True(steersman.Path.CalculateNavMeshPath(frame, state.Position.ToPlane(), to, water), $"no way to {to}");
                    steersman.FollowPath(frame, state, radius);
                    // Without a new decision the last turn stays in force, and a decision without
                    // a turn means straight on.
                    if (steersman.Steer(frame, state))
                        turning = steersman.Turning ?? 0;
                    simulation.Step(ref state, frame, state.Time.PlusFrames(1), new PlayerInput(turning, 1), stats, radius);
                    // The limit grows as the ship gets slower: 3164 frames at speed 2.65, 5185 at
                    // 1.4.
                    Assert.True(frame - began < 30 * (30 + 200 / speed), $"{speed}: still at {state.Position} on the way to {to} from frame {began}");
                }
            }
        }
    }

    /// <summary>The four corners of a lap, as far as there is water.</summary>
    private static IEnumerable<PlaneVector> Round(MapCoast coast, MapFile map, NavigationMesh water)
    {
        const float room = 2.6f;
        var corners = new List<Vector2>();
        foreach (var way in (Vector2[])[new(0, 1), new(1, 0), new(0, -1), new(-1, 0)])
        {
            // If (10, 20) is the topmost point of the coast, the upper corner is (10, 22.6).
            var at = coast.Points.MaxBy(p => Vector2.Dot(p, way)) + way * room;
            // A corner on land or off the map is left out, as the route has to end within 0.1 of
            // it.
            if (water.FindRoute(map.Safe[0], at, corners) && Vector2.Distance(corners[^1], at) < 0.1f)
                yield return new PlaneVector(at.X, at.Y);
        }
    }

    [Fact]
    public void ARouteDropsWhatLiesBehind()
    {
        var path = new AutoPilotPath();
        // A point one unit from the ship is skipped: alone it makes no route, and in the next call
        // (0, 5) becomes the current point.
        Assert.False(path.SetPath(0, new(0, 0), [new(1, 0)]));
        Assert.True(path.SetPath(0, new(0, 0), [new(1, 0), new(0, 5), new(0, 10)]));
        Assert.Equal(new PlaneVector(0, 5), path.Current);
        // Reached, and the next one lies behind.
        Assert.False(path.UpdatePath(1, new(0, 3.5f), new(0, -1)));
        Assert.True(path.SetPath(0, new(0, 0), [new(0, 5)]));
        // The point still lies ahead, but 301 frames after the route was set it is given up.
        Assert.False(path.UpdatePath(301, new(0, 0), new(0, 1)));
    }
}
