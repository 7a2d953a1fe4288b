/*
 * Checks how a ship, taken as a circle, meets the walls that ShipCollider derives from a mesh of
 * water triangles. The small tests build a mesh by hand or from rows of characters, move a state
 * with Moved as if nothing were in the way, and let the collider correct it. The long test steers
 * at random through the whole simulation, on a drawn sea and on the maps of HelmTests, and
 * measures the distance to the coast after each frame.
 */
using System.Numerics;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Walls;

namespace Zorth.Client.Tests;

public class WallTests
{
    private const float Radius = 0.9f;

    /// <summary>
    /// The heading follows the velocity; at rest Atan2(0, 0) makes it 0.
    /// </summary>
    private static PhysicsState At(float x, float z, float vx = 0, float vz = 0) =>
        new() { Position = new(x, 0, z), Velocity = new(vx, 0, vz), Orientation = MathF.Atan2(vx, vz), Time = SyncedTime.FromRemoteClock(1_000_000) };

    /// <summary>
    /// Gives the place she would reach without walls, which CollideNavMesh then corrects by
    /// comparing it with the start.
    /// </summary>
    private static PhysicsState Moved(PhysicsState from, float seconds)
    {
        from.Position += from.Velocity * seconds;
        from.Time += seconds;
        return from;
    }

    /// <summary>Water of square cells, "." is water, one unit wide, its lower left corner at -8.3.</summary>
    private static ShipCollider Map(params string[] rows)
    {
        var vertices = new List<Vector3>();
        var indices = new List<int>();
        // The first string is the row with the lowest Z, so a drawn map appears upside down
        // compared with one that has Z upwards.
        for (var j = 0; j < rows.Length; j++)
        {
            for (var i = 0; i < rows[j].Length; i++)
            {
                if (rows[j][i] != '.')
                    continue;
                // Each cell brings its own four corners. The collider joins corners at the same
                // place, and that is why the border between two water cells is no wall.
                var first = vertices.Count;
                vertices.AddRange([Corner(i, j), Corner(i + 1, j), Corner(i + 1, j + 1), Corner(i, j + 1)]);
                indices.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            }
        }
        return new ShipCollider([.. vertices], indices.ToArray());

        static Vector3 Corner(int i, int j) => new(i - 8.3f, 0, j - 8.3f);
    }

    /// <summary>
    /// Sixteen cells from -8.3 put the far walls at 7.7.
    /// </summary>
    private static ShipCollider Pool() => Map([.. Enumerable.Repeat(new string('.', 16), 16)]);

    [Fact]
    public void OnlyEdgesOfOneTriangleAreWalls()
    {
        Vector3[] square = [new(0.3f, 0, 0.3f), new(2, 0, 0.3f), new(2, 0, 2), new(0.3f, 0, 2)];
        Assert.Equal(3, new ShipCollider([.. square], [0, 1, 2]).Data.Edges.Count);
        // The second triangle shares the diagonal, which thereby stops being a wall: 3 + 3 - 2 =
        // 4.
        Assert.Equal(4, new ShipCollider([.. square], [0, 1, 2, 0, 2, 3]).Data.Edges.Count);
        // Corners 0.0005 apart are one, 0.002 apart are two.
        Vector3[] near = [.. square, new(0.3005f, 0, 0.3f), new(2.0004f, 0, 2)];
        // Corners 4 and 5 stand in for 0 and 2 in the second triangle. Joined with them they give
        // the shared diagonal and 4 walls; too far away, as below, both triangles keep their 3.
        Assert.Equal(4, new ShipCollider(near, [0, 1, 2, 4, 5, 3]).Data.Edges.Count);
        Vector3[] far = [.. square, new(0.302f, 0, 0.3f), new(2.002f, 0, 2)];
        Assert.Equal(6, new ShipCollider(far, [0, 1, 2, 4, 5, 3]).Data.Edges.Count);
    }

    [Fact]
    public void TileBordersAreNoWalls()
    {
        // Two rectangles meet at x = 7.68 without sharing corners.
        Vector3[] corners = [new(1, 0, 1), new(7.68f, 0, 1), new(7.68f, 0, 5), new(1, 0, 5), new(7.68f, 0, 2), new(12, 0, 2), new(12, 0, 6), new(7.68f, 0, 6)];
        var data = new ShipCollider(corners, [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]).Data;
        Assert.DoesNotContain(data.Edges, e => e.Start.x == 7.68f && e.End.x == 7.68f);
        // Each rectangle keeps three of its four edges. The one at 7.68 drops out whole, although
        // the two touch only from 2 to 5.
        Assert.Equal(6, data.Edges.Count);
    }

    [Fact]
    public void NothingStopsAShipWhereNoDataIs()
    {
        var (from, to) = (At(0, 0, 3), At(1, 0, 3));
        // Without triangles the wanted position stands as it was.
        Assert.Equal(ShipCollider.CollisionResult.NO_DATA, new ShipCollider([], []).CollideNavMesh(Radius, from, ref to));
        Assert.Equal(new Vector3(1, 0, 0), to.Position);
    }

    [Fact]
    public void AShipStopsAtTheWallAndSlides()
    {
        // The pool's right wall stands at x = 7.7.
        var from = At(6.5f, 0, 2, 2);
        // She wants to reach (7.5, 1), but the hull touches when its middle is at 7.7 - 0.9 = 6.8.
        // That is 0.3 along X, and so 0.3 along Z as well.
        var to = Moved(from, 0.5f);
        Assert.Equal(ShipCollider.CollisionResult.COLLISION, Pool().CollideNavMesh(Radius, from, ref to));
        Assert.InRange(to.Position.X, 6.797f, 6.8f);
        Assert.Equal(0.3f, to.Position.Z, 2);
        // The part of the velocity into the wall is lost and the part along it stays. The
        // remaining way along the wall, about 0.7, is left in Contact for the next step.
        Assert.Equal(new Vector3(0, 0, 2), to.Velocity);
        Assert.True(to.Contact is { X: 0, Z: > 0.5f });

        // Straight on she stands still.
        from = At(6.5f, 0, 2);
        to = Moved(from, 0.5f);
        Pool().CollideNavMesh(Radius, from, ref to);
        // Head on, no part of the velocity runs along the wall.
        Assert.Equal(0, to.Velocity.Length());
    }

    [Fact]
    public void OverlappingTheWallALittleSheCanLeaveButNotGoOn()
    {
        var pool = Pool();
        // At 6.803 the hull is 0.003 inside the wall. Treating that as a hit in every direction
        // would hold her there for good, so moving away has to pass.
        var from = At(6.803f, 0, -2, 1);
        var to = Moved(from, 1 / 30f);
        Assert.Equal(ShipCollider.CollisionResult.NO_COLLISION, pool.CollideNavMesh(Radius, from, ref to));

        from = At(6.803f, 0, 2, 1);
        to = Moved(from, 1 / 30f);
        Assert.Equal(ShipCollider.CollisionResult.COLLISION, pool.CollideNavMesh(Radius, from, ref to));
        // Moving on, she is also put back to the near side of 6.8.
        Assert.InRange(to.Position.X, 6.79f, 6.8f);
    }

    [Fact]
    public void TheLookAheadNamesTheWall()
    {
        var pool = Pool();
        // At speed 2, thirty frames cover 2 units and end short of the wall.
        Assert.Null(pool.Sweep(Radius, At(0, 0, 2), 30, out _));
        var hit = pool.Sweep(Radius, At(0, 0, 2), 120, out var edge);
        // In 120 frames she covers 8 units and touches after 6.8, so Begin is the share of the
        // way, 0.85.
        Assert.Equal(6.8f / 8, hit!.Value.Begin, 3);
        Assert.Equal(7.7f, edge.Start.x, 4);
    }

    private static readonly string[] s_islands =
    [
        "................",
        ".......#........",
        ".......##.......",
        "..##............",
        "..#.........#...",
        "............#...",
        "............#...",
        "......#.........",
        ".....###........",
        "......#.........",
        "...........####.",
        "...........#....",
        "..#.............",
        "...#.......#....",
        "....#...........",
        "................",
    ];

    public static TheoryData<string, float> Voyages
    {
        get
        {
            var all = new TheoryData<string, float> { { "", 1 }, { "", 2.65f }, { "", 3.98f } };
            // The maps are sailed at one speed, the drawn sea at three.
            foreach (var map in HelmTests.Arenas)
                all.Add(map.Data, 2.65f);
            return all;
        }
    }

    /// <summary>Whatever she does, with positions rounded by the wire now and then, no part of her hull's middle gets ashore, and turning away frees her.</summary>
    /// <param name="name">Empty for a sea full of sharp corners.</param>
    [Theory]
    [MemberData(nameof(Voyages))]
    public void SheNeverPassesACoastAndAlwaysComesFree(string name, float speed)
    {
        const float radius = 0.45f;
        var map = name == "" ? null : MapFiles.Load(name)!;
        var collider = map == null ? Map(s_islands) : MapSimulation.MakeCollider(map);
        var sim = new ShipSimulation(null, collider, default);
        var stats = new ShipStats { AccelerationForce = speed * 0.75f, DecelerationForce = speed / 2, Speed = speed, Agility = 1.4f, SlideFactor = 0.3f };
        // The seed depends on the case alone, so a failure comes back at the same frame.
        var random = new Random(name.Length + (int)speed);
        var state = map == null ? At(-6.8f, -6.8f) : At(map.Safe[0].X, map.Safe[0].Y);
        var input = new PlayerInput(0, 1);
        var stuckSince = 0;
        var last = state.Position;
        for (var frame = 0u; frame < (map == null ? 25_000 : 6_000); frame++)
        {
            if (random.Next(40) == 0)
                input = new PlayerInput(random.Next(-1, 2), random.Next(5) == 0 ? -1 : 1);
            // 1/256 is the step of packed positions. Rounding can shift her by 1/512 on each axis,
            // towards the coast too, so the collider has to cope with a slight overlap.
            if (random.Next(6) == 0)
                state.Position = new(MathF.Round(state.Position.X * 256) / 256, 0, MathF.Round(state.Position.Z * 256) / 256);
            var before = state.Position;
            sim.Step(ref state, frame, state.Time.PlusFrames(1), input, stats, radius, random.Next(300) == 0 ? speed / 2 : 0);
            // As long as she keeps her distance and makes no leaps, she can't have got to the other side.
            Assert.True(Vector3.Distance(before, state.Position) < radius, $"frame {frame}: from {before} to {state.Position}");
            // The 0.02 leaves room for that rounding and for the collider's own tolerance.
            Assert.True(DistanceToLand(collider, state.Position) > radius - 0.02f, $"frame {frame}: {DistanceToLand(collider, state.Position)} at {state.Position}");
            // She counts as moving once she is more than 0.5 from the last marked place, so
            // trembling on the spot doesn't reset the count.
            if (Vector3.Distance(state.Position, last) > 0.5f)
                (last, stuckSince) = (state.Position, (int)frame);
            if (frame - stuckSince > 150)
            {
                // Against a wall: turn towards open water.
                var away = Enumerable.Range(0, 16).Select(k => k * Maths.Tau / 16)
                    .MaxBy(a => DistanceToLand(collider, state.Position + new Vector3(MathF.Sin(a), 0, MathF.Cos(a)) * 0.3f));
                // This replaces the random orders in each frame until she has moved. The helm is
                // hard over from a third of a radian, and throttle comes only within 0.5 of the
                // wanted heading, so that she turns before she pushes on.
                input = new PlayerInput(Math.Clamp(Maths.DeltaAngle(state.Orientation, away) * 3, -1, 1), MathF.Abs(Maths.DeltaAngle(state.Orientation, away)) < 0.5f ? 1 : 0);
            }
            // Of the 600 frames, the first 150 are left to the random orders and the other 450 to
            // getting free.
            Assert.True(frame - stuckSince < 600, $"stuck at {state.Position} from frame {stuckSince}");
        }
    }

    /// <summary>
    /// Measures to the nearest wall and gives no sign, so a point ashore looks like one afloat; the
    /// check for leaps in the voyage covers that.
    /// </summary>
    private static float DistanceToLand(ShipCollider collider, Vector3 p)
    {
        var (at, least) = (p.ToPlane(), float.MaxValue);
        foreach (var edge in collider.Data.Edges)
        {
            // Clamping to 0 and 1 keeps the nearest point on the wall itself: past an end, the
            // distance is to that corner.
            var t = Math.Clamp((at - edge.Start).Dot(edge.Vector) / edge.Vector.sqrMagnitude, 0, 1);
            least = MathF.Min(least, (edge.Start + edge.Vector * t - at).sqrMagnitude);
        }
        return MathF.Sqrt(least);
    }
}
