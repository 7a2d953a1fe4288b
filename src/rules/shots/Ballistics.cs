using System.Numerics;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Shots;

/// <summary>Computes how shots fly. Shooter, other players and server must get the same curve.</summary>
public static class Ballistics
{
    /// <summary>The gravity of shots for which none can be computed.</summary>
    private const float DefaultGravity = -10;

    private const float Epsilon = 1e-5f;

    /// <summary>
    /// Computes the velocity and gravity that take a shot from one point to another. Returns false if the target is out of reach: then
    /// the velocity is that of the nearest possible shot, or zero if none is possible.
    /// </summary>
    /// <param name="gravity">In units/s², negative is down. Unchanged for weapons without projectiles.</param>
    public static bool Aim(SkillRow row, float speed, float range, float flightTime, Vector3 from, Vector3 to, out Vector3 velocity, ref float gravity)
    {
        velocity = Vector3.Zero;
        var way = to - from;
        var distance = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
        float across, up;
        bool reached;
        switch (row.Aiming)
        {
            case SkillAiming.Type.LINE:
                gravity = 0;
                velocity = way.Length() > Epsilon ? Vector3.Normalize(way) * speed : Vector3.Zero;
                return true;
            case SkillAiming.Type.LOW_ARC or SkillAiming.Type.CONE:
                reached = LowArc(Height(row), speed, range, distance, way.Y, out across, out up, out gravity);
                break;
            case SkillAiming.Type.HIGH_ARC:
                reached = HighArc(Height(row), row.MinRange!.Value, flightTime, range, distance, way.Y, out across, out up, out gravity);
                break;
            default:
                return true;
        }
        if (way.Length() <= Epsilon || !float.IsFinite(across) || !float.IsFinite(up))
        {
            if (!float.IsFinite(gravity) || gravity >= 0)
                gravity = DefaultGravity;
            return false;
        }
        var heading = distance > Epsilon ? new Vector2(way.X, way.Z) / distance : Vector2.Zero;
        velocity = new Vector3(heading.X * across, up, heading.Y * across);
        return reached;
    }

    private static float Height(SkillRow row) => row.ArcHeight ?? throw new InvalidDataException($"Skill {row.ID} has no arc height");

    private static bool LowArc(float height, float speed, float range, float distance, float rise, out float across, out float up, out float gravity)
    {
        across = speed;
        var longest = range / speed;
        gravity = -8 * height / (longest * longest);
        var time = distance / speed;
        up = rise / time - gravity * time / 2;
        var steepest = 4 * height / longest;
        if (up > steepest)
        {
            up = steepest;
            return false;
        }
        up = MathF.Max(up, -steepest);
        return true;
    }

    private static bool HighArc(float height, float nearest, float flightTime, float range, float distance, float rise, out float across, out float up, out float gravity)
    {
        up = 4 * height / flightTime;
        gravity = -8 * height / (flightTime * flightTime);
        var root = up * up + 2 * gravity * rise;
        var time = gravity == 0 ? flightTime : (-MathF.Sqrt(MathF.Max(root, 0)) - up) / gravity;
        across = MathF.Max(distance, nearest) / time;
        var fastest = range / flightTime;
        if (across > fastest)
        {
            across = fastest;
            return false;
        }
        up = MathF.Max(up, -fastest);
        return root >= 0;
    }

    /// <summary>Seconds after which a shot that flies straight has reached its range and ends; null for shots that fall.</summary>
    public static float? StraightFlight(SkillRow row, float speed, float range) => row.Aiming == SkillAiming.Type.LINE && speed > 0 ? range / speed : null;

    public static Vector3 Position(float time, Vector3 from, Vector3 velocity, float gravity) =>
        from + velocity * time + new Vector3(0, gravity * time * time / 2, 0);

    public static Vector3 Velocity(float time, Vector3 velocity, float gravity) => velocity + new Vector3(0, gravity * time, 0);

    /// <summary>The angle in degrees between one of several simultaneous shots and the direction of fire: a random one, or with 3 shots minus, 0 and plus half the spread.</summary>
    public static float SpreadAngle(SkillRow row, int shot, Random random)
    {
        var spread = row.AimingSpread ?? throw new InvalidDataException($"Skill {row.ID} has no spread");
        return row.ProjectileSpread == "RANDOM" ? (random.NextSingle() - 0.5f) * spread : (shot - 1) * spread / 2;
    }

    /// <summary>Turns a velocity about the vertical axis by an angle in radians; positive turns from +z towards +x.</summary>
    public static Vector3 Turn(Vector3 velocity, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new Vector3(velocity.X * cos + velocity.Z * sin, velocity.Y, velocity.Z * cos - velocity.X * sin);
    }
}
