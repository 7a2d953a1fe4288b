using System.Numerics;

namespace Zorth.Rules.Walls;

/// <summary>Stops ships at coasts, with ships as circles. Client and server test the same edges in the same order, so they get the same result.</summary>
public sealed class ShipCollider
{
    public enum CollisionResult
    {
        NO_COLLISION,
        NO_DATA,
        COLLISION,
    }

    private const int Buckets = 128;
    private const float CollideMaxTime = 10;

    /// <summary>Distance that a ship keeps from the wall that stopped it.</summary>
    private const float Gap = 0.001f;

    private readonly NavMeshData m_navMeshData;

    public ShipCollider(Vector3[] vertices, ReadOnlySpan<int> indices) =>
        m_navMeshData = NavMeshData.CreateFromTriangulation(vertices, indices, Buckets);

    public NavMeshData Data => m_navMeshData;

    public static bool Validate(PlaneVector point) => float.IsFinite(point.x) && float.IsFinite(point.y);

    public Coord GetBucket(PlaneVector pos)
    {
        var cell = m_navMeshData.CellOf(pos);
        return new Coord(Math.Max(cell.X, 0), Math.Max(cell.Y, 0));
    }

    /// <summary>If a ship would pass a coast between two states, changes the second one: the ship stops there and slides along.</summary>
    public CollisionResult CollideNavMesh(float radius, in PhysicsState from, ref PhysicsState to) => CollideNavMesh(radius, from, ref to, out _, false);

    public CollisionResult CollideNavMesh(float radius, in PhysicsState from, ref PhysicsState to, out Sweeper.SweepResult result, bool recursive)
    {
        result = default;
        if (m_navMeshData.Occupied == 0)
            return CollisionResult.NO_DATA;
        var p0 = from.Position.ToPlane();
        var p1 = to.Position.ToPlane();
        var seconds = to.Time - from.Time;
        if (!Validate(p0) || !Validate(p1) || seconds <= 0 || seconds >= CollideMaxTime)
            return CollisionResult.NO_COLLISION;
        var move = (to.Position - from.Position).ToPlane();
        if (!FirstContact(new Circle(p0, move, radius), p1, false, out result, out _))
            return CollisionResult.NO_COLLISION;
        if (result.ImpactVector != PlaneVector.zero)
        {
            var wall = result.ImpactVector.normalized;
            var along = new PlaneVector(wall.y, -wall.x);
            var velocity = from.Velocity.ToPlane();
            if (velocity.Dot(along) < 0)
                along = -along;
            var slide = along * velocity.Dot(along);
            if (!Validate(wall) || !Validate(slide))
                return CollisionResult.NO_COLLISION;

            var way = (move * result.Begin).ToWorld(0);
            var stop = way.Length() < Gap ? from.Position : from.Position + way - Gap * Vector3.Normalize(way);
            if (result.ImpactVector.magnitude - radius < Gap)
                stop = recursive ? from.Position : PushOut(radius, from, to, stop, wall, radius - (result.PointOfContact - stop.ToPlane()).magnitude);

            var left = MathF.Min((to.Position - stop).Length(), from.Velocity.Length());
            to.Velocity = slide.ToWorld(0);
            to.Contact = (along * left).ToWorld(0);
            to.Position = stop;
            if (Validate(stop.ToPlane()) && Validate(to.Velocity.ToPlane()))
                return CollisionResult.COLLISION;
        }
        to.Position = from.Position;
        to.Velocity = from.Velocity;
        return CollisionResult.NO_COLLISION;
    }

    private Vector3 PushOut(float radius, in PhysicsState from, in PhysicsState to, Vector3 stop, PlaneVector wall, float depth)
    {
        var pushed = to;
        pushed.Position = stop - (wall * (Gap + MathF.Max(depth, 0))).ToWorld(0);
        var target = pushed.Position;
        return CollideNavMesh(radius, from, ref pushed, out _, true) == CollisionResult.COLLISION ? from.Position : target;
    }

    /// <summary>The first coast that a ship would touch if it kept its course for a number of frames; null if there is none.</summary>
    public Sweeper.SweepResult? Sweep(float radius, in PhysicsState from, int frames, out CollisionEdge edge)
    {
        edge = default;
        if (m_navMeshData.Occupied == 0)
            return null;
        var p0 = from.Position.ToPlane();
        var p1 = (from.Position + from.Velocity * (frames / (float)Frames.PerSecond)).ToPlane();
        if (!Validate(p0) || !Validate(p1))
            return null;
        return FirstContact(new Circle(p0, p1 - p0, radius), p1, true, out var result, out edge) ? result : null;
    }

    /// <summary>Finds the first edge that a moving circle touches.</summary>
    /// <param name="includesLasting">Whether an edge counts that the circle touches all the time. It stops no ship, and must not hide the next edge in a corner.</param>
    private bool FirstContact(in Circle circle, PlaneVector end, bool includesLasting, out Sweeper.SweepResult first, out CollisionEdge edge)
    {
        first = default;
        edge = default;
        var reach = new PlaneVector(circle.R, circle.R);
        var low = GetBucket(PlaneVector.Min(circle.X, end) - reach);
        var high = GetBucket(PlaneVector.Max(circle.X, end) + reach);
        var found = false;
        for (var x = low.X; x <= high.X && x < m_navMeshData.GridWidth; x++)
        {
            for (var y = low.Y; y <= high.Y && y < m_navMeshData.GridWidth; y++)
            {
                foreach (ref readonly var candidate in m_navMeshData.Bucket(x, y))
                {
                    if (Sweeper.SweepCircleLineSegment(circle, candidate.Start, candidate.End) is not { } hit || hit.End < 0 || hit.Begin > 1)
                        continue;
                    if (float.IsPositiveInfinity(hit.End) && !includesLasting)
                        continue;
                    if (hit.Begin < 0 && !float.IsPositiveInfinity(hit.End) && !MovesFurtherIn(circle, candidate, ref hit))
                        continue;
                    if (found && hit.Begin >= first.Begin)
                        continue;
                    (first, edge, found) = (hit, candidate, true);
                }
            }
        }
        return found;
    }

    /// <summary>
    /// A position from a message is rounded and can overlap a wall a little. Such a ship may leave and slide along,
    /// but going further in is a contact at the very start.
    /// </summary>
    private static bool MovesFurtherIn(in Circle circle, in CollisionEdge edge, ref Sweeper.SweepResult hit)
    {
        var along = edge.Vector;
        var length = along.sqrMagnitude;
        var at = length > 0 ? Math.Clamp((circle.X - edge.Start).Dot(along) / length, 0, 1) : 0;
        var nearest = edge.Start + along * at;
        var toWall = nearest - circle.X;
        var distance = toWall.magnitude;
        if (distance >= circle.R || distance == 0 || circle.V.Dot(toWall) <= 0)
            return false;
        hit = new Sweeper.SweepResult(0, hit.End, nearest, toWall * (circle.R / distance));
        return true;
    }
}
