using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

// Green stays green while the finger lets go.
public sealed partial class OffsetAiming
{
    /// <summary>Degrees a second by which an aim that just touches a hull comes further in, and the share of her breadth within which it stays.</summary>
    private const float Settling = 4, Inside = 0.7f;

    /// <summary>Seconds for which the aim is still helped back onto a hull that it has lost by a hair.</summary>
    private const float Forgives = 0.3f;

    /// <summary>Degrees from where the turret shall point.</summary>
    private const float Arrived = 0.5f;

    private double m_lastGreen = double.NegativeInfinity;

    /// <summary>
    /// A ship that passes needs another lead at each moment. Once the hand has found it and rests, the aim stays on the place of the hull that it
    /// hits, for as long as she keeps speed and helm; a new course is the hand's to follow.
    /// </summary>
    private void KeepHit(Boat target, Skill skill, Vector3 muzzle)
    {
        var meets = WhereItMeets(target, skill, muzzle, 0);
        // Flat shots fall on their way: they are meant for where she will be, not for as far as she is now.
        if (PredictiveVerticalAiming && skill.Static.Aiming is SkillAiming.Type.LINE or SkillAiming.Type.LOW_ARC)
            m_manualAimingOffsetDistance = Turns.Flat(meets - muzzle).Length() - Turns.Flat(target.Transform.Position - muzzle).Length();
        // Where the hand goes it means to go, and what the turret passes on the way there doesn't count.
        if (ManualAimingRotating || Turns.Between(Turns.Flat(GetTargetAimingPositionWithOffset() - muzzle), Turns.Flat(m_aimingPosCurrent - muzzle)) > Arrived)
            m_lastGreen = double.NegativeInfinity;
        else if (m_canHit)
            m_lastGreen = GameTime.Time;
        if (GameTime.Time - m_lastGreen > Forgives)
            return;
        var off = MathF.IEEERemainder(Turns.Yaw(meets - muzzle) - Turns.Yaw(GetCurrentAimingPositionWithOffset() - muzzle), 360);
        var half = HalfBreadth(target, meets - muzzle);
        // What is hit may be another ship on the way.
        if (MathF.Abs(off) > 2 * half)
            return;
        var (step, most) = (GameTime.Delta, Settling * GameTime.Delta);
        var inwards = MathF.Abs(off) > Inside * half ? Math.Clamp(off, -most, most) : 0;
        m_manualAimingOffsetAngle += MathF.IEEERemainder(Lead(target, skill, muzzle, step) - Lead(target, skill, muzzle, 0), 360) + inwards;
    }

    /// <summary>Degrees from a ship's middle to her edge, as the gun sees her.</summary>
    private static float HalfBreadth(Boat target, Vector3 way)
    {
        var (sin, cos) = MathF.SinCos((Turns.Yaw(target.Transform.Forward) - Turns.Yaw(way)) * MathF.PI / 180);
        var half = MathF.Abs(sin) * target.HitBox.Extents.Z + MathF.Abs(cos) * target.HitBox.Extents.X;
        return MathF.Atan2(half, Turns.Flat(way).Length()) * 180 / MathF.PI;
    }

    /// <summary>Degrees from where she is in so many seconds to where a shot of that moment meets her.</summary>
    private float Lead(Boat target, Skill skill, Vector3 muzzle, float seconds)
    {
        var sailed = seconds * m_pb.Predicted.Velocity;
        var (meets, now) = (WhereItMeets(target, skill, muzzle + sailed, seconds), target.GetState(SyncedTime.FrameFixedNow + seconds).Position);
        return Turns.Yaw(meets - muzzle - sailed) - Turns.Yaw(now - m_pb.Transform.Position - sailed);
    }

    private static Vector3 WhereItMeets(Boat target, Skill skill, Vector3 muzzle, float seconds)
    {
        var place = target.GetState(SyncedTime.FrameFixedNow + seconds).Position;
        // Twice is near enough: ships are slow beside shells.
        for (var i = 0; i < 2; i++)
        {
            var flight = skill.Dynamic.flight_time > 0 ? skill.Dynamic.flight_time : Turns.Flat(place - muzzle).Length() / MathF.Max(skill.Dynamic.projectile_speed, 1);
            place = target.GetState(SyncedTime.FrameFixedNow + (seconds + flight)).Position;
        }
        return place;
    }
}
