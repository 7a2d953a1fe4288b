using System.Numerics;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;
using Zorth.Rules.Waves;

namespace Zorth.Rules.Shots;

/// <summary>Finds what a shot hits on its way in one simulation frame, the same on client and server.</summary>
public static class ShotHits
{
    /// <summary>The largest distance between a shot's way and a ship's middle at which the hit box is tested.</summary>
    private const float MaxDistance = 1;

    /// <summary>The largest distance, seen from above, at which the height of the ship on the waves is computed.</summary>
    private const float MaxFlatDistance = 2.5f;

    private const float Epsilon = 1e-5f;

    /// <summary>The share of the way from a to b at which a shot meets a ship; null if it doesn't.</summary>
    /// <param name="ship">Where the ship is at the end of the way.</param>
    /// <param name="time">The time for the waves at the end of the way.</param>
    public static float? FindShipHit(ProjectileRow shot, Vector3 a, Vector3 b, PhysicsState ship, in HitBox box, WaveField? waves, float time)
    {
        var (x, z, radius) = (ship.Position.X - b.X, ship.Position.Z - b.Z, shot.Radius ?? 0);
        if (x * x + z * z > (MaxFlatDistance + radius) * (MaxFlatDistance + radius))
            return null;
        // A shot that runs along the water is as high as the ship, so only the distance counts.
        if (shot.RunsOnWater)
            return DistanceFromHull(b, ship, box) <= radius ? 0 : null;
        ship.Position.Y = waves?.HeightAccurate(ship.Position.X, ship.Position.Z, time) ?? 0;
        return FindShipHit(a, b, radius, ship, box);
    }

    /// <summary>The distance of a point from a ship's hit box, seen from above; 0 inside.</summary>
    public static float DistanceFromHull(Vector3 place, in PhysicsState ship, in HitBox box)
    {
        var at = Vector3.Transform(place - ship.Position, Quaternion.Conjugate(ship.Rotation)) - box.Centre;
        return new Vector2(MathF.Max(MathF.Abs(at.X) - box.Extents.X, 0), MathF.Max(MathF.Abs(at.Z) - box.Extents.Z, 0)).Length();
    }

    /// <summary>The share of the way from a to b at which a shot meets a ship's hit box; null if it doesn't.</summary>
    /// <param name="ship">Where the ship is at the end of the way, with its height on the waves.</param>
    public static float? FindShipHit(Vector3 a, Vector3 b, float radius, in PhysicsState ship, in HitBox box)
    {
        if (!Passes(a, b, ship.Position))
            return null;
        var back = Quaternion.Conjugate(ship.Rotation);
        var from = Vector3.Transform(a - ship.Position, back);
        var to = Vector3.Transform(b - ship.Position, back);
        if (from == to)
            to.Y += 0.01f;
        if (radius > 0)
        {
            var nearest = Vector3.Clamp(from, box.Centre - box.Extents, box.Centre + box.Extents);
            if (Vector3.DistanceSquared(from, nearest) <= radius * radius)
                return 0;
        }
        return FindBoxHit(from, to - from, box);
    }

    /// <summary>Whether the way from a to b passes a ship near enough for a closer test.</summary>
    private static bool Passes(Vector3 a, Vector3 b, Vector3 centre)
    {
        var length = Vector3.Distance(a, b);
        var way = length > Epsilon ? (b - a) / length : Vector3.Zero;
        var m = a - centre;
        var (q, c) = (Vector3.Dot(m, way), Vector3.Dot(m, m) - MaxDistance * MaxDistance);
        if (c > 0 && q > 0)
            return false;
        var root = q * q - c;
        return root >= 0 && -q - MathF.Sqrt(root) < length;
    }

    /// <summary>The share of the way at which it enters a box; 0 if it starts inside, null if it misses.</summary>
    private static float? FindBoxHit(Vector3 from, Vector3 way, in HitBox box)
    {
        var (enter, leave) = (0f, 1f);
        for (var axis = 0; axis < 3; axis++)
        {
            var (start, along, half) = (from[axis] - box.Centre[axis], way[axis], box.Extents[axis]);
            if (MathF.Abs(along) < 1e-9f)
            {
                if (MathF.Abs(start) > half)
                    return null;
                continue;
            }
            var (one, other) = ((-half - start) / along, (half - start) / along);
            enter = MathF.Max(enter, MathF.Min(one, other));
            leave = MathF.Min(leave, MathF.Max(one, other));
        }
        return enter <= leave ? enter : null;
    }

    /// <summary>The share of the way from a to b at which a shot falls into the sea; null if it stays above or was below from the start.</summary>
    /// <param name="frame">The frame in which the way begins.</param>
    public static float? FindWaterHit(WaveField waves, Vector3 a, Vector3 b, uint frame)
    {
        var time = Frame.FramesToSecondsWrapped(frame);
        if (!waves.IsOverWater(a, time))
            return null;
        var samples = (int)MathF.Ceiling(Vector3.Distance(a, b) * 2);
        for (var i = 1; i <= samples; i++)
        {
            var share = i / (float)samples;
            if (!waves.IsOverWater(Vector3.Lerp(a, b, share), time + share / Frames.PerSecond))
                return share;
        }
        return null;
    }
}
