using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

// Keeps an aim that would hit on the moving target, until the player has released the fire button.
public sealed partial class OffsetAiming
{
    /// <summary>An aim at the edge of a hull is moved inwards by so many degrees a second, until it is within this share of the hull's half width.</summary>
    private const float InwardSpeed = 4, InnerShare = 0.7f;

    /// <summary>For so many seconds after the aim has lost the hull it is still corrected.</summary>
    private const float CorrectionSeconds = 0.3f;

    /// <summary>The turret has reached its target direction if it is at most so many degrees off.</summary>
    private const float MaxTurretError = 0.5f;

    private double m_lastHitTime = double.NegativeInfinity;

    /// <summary>
    /// Corrects the lead for a moving target. Once the player has found an aim that hits and holds it still, it stays on the same spot of the hull
    /// for as long as the ship keeps its speed and turn; the player has to follow any change of course.
    /// </summary>
    private void KeepHit(Boat target, Skill skill, Vector3 muzzle)
    {
        var meets = MeetingPoint(target, skill, muzzle, 0);
        // Flat shots drop on their way, so they must be aimed for the distance at which they meet the ship.
        if (PredictiveVerticalAiming && skill.Static.Aiming is SkillAiming.Type.LINE or SkillAiming.Type.LOW_ARC)
            m_manualAimingOffsetDistance = VectorMath.Flat(meets - muzzle).Length() - VectorMath.Flat(target.Transform.Position - muzzle).Length();
        // There is no correction while the player moves the aim, or while the turret is still turning and only passes the ship.
        if (ManualAimingRotating || VectorMath.AngleBetween(VectorMath.Flat(GetTargetAimingPositionWithOffset() - muzzle), VectorMath.Flat(m_aimingPosCurrent - muzzle)) > MaxTurretError)
            m_lastHitTime = double.NegativeInfinity;
        else if (m_canHit)
            m_lastHitTime = GameTime.Time;
        if (GameTime.Time - m_lastHitTime > CorrectionSeconds)
            return;
        var off = MathF.IEEERemainder(VectorMath.Yaw(meets - muzzle) - VectorMath.Yaw(GetCurrentAimingPositionWithOffset() - muzzle), 360);
        var half = HalfWidthAngle(target, meets - muzzle);
        // The shot may hit another ship on its way.
        if (MathF.Abs(off) > 2 * half)
            return;
        var (step, most) = (GameTime.Delta, InwardSpeed * GameTime.Delta);
        var inwards = MathF.Abs(off) > InnerShare * half ? Math.Clamp(off, -most, most) : 0;
        m_manualAimingOffsetAngle += MathF.IEEERemainder(Lead(target, skill, muzzle, step) - Lead(target, skill, muzzle, 0), 360) + inwards;
    }

    /// <summary>Half the angle that a ship covers, in degrees, as seen from the gun.</summary>
    private static float HalfWidthAngle(Boat target, Vector3 way)
    {
        var (sin, cos) = MathF.SinCos((VectorMath.Yaw(target.Transform.Forward) - VectorMath.Yaw(way)) * MathF.PI / 180);
        var half = MathF.Abs(sin) * target.HitBox.Extents.Z + MathF.Abs(cos) * target.HitBox.Extents.X;
        return MathF.Atan2(half, VectorMath.Flat(way).Length()) * 180 / MathF.PI;
    }

    /// <summary>The lead in degrees for a shot that is fired in so many seconds: the angle between the target's position then and the point where the shot meets it.</summary>
    private float Lead(Boat target, Skill skill, Vector3 muzzle, float seconds)
    {
        var sailed = seconds * m_pb.Predicted.Velocity;
        var (meets, now) = (MeetingPoint(target, skill, muzzle + sailed, seconds), target.GetState(SyncedTime.FrameFixedNow + seconds).Position);
        return VectorMath.Yaw(meets - muzzle - sailed) - VectorMath.Yaw(now - m_pb.Transform.Position - sailed);
    }

    private static Vector3 MeetingPoint(Boat target, Skill skill, Vector3 muzzle, float seconds)
    {
        var place = target.GetState(SyncedTime.FrameFixedNow + seconds).Position;
        // Two steps are accurate enough, since shells are much faster than ships.
        for (var i = 0; i < 2; i++)
        {
            var flight = skill.Dynamic.flight_time > 0 ? skill.Dynamic.flight_time : VectorMath.Flat(place - muzzle).Length() / MathF.Max(skill.Dynamic.projectile_speed, 1);
            place = target.GetState(SyncedTime.FrameFixedNow + (seconds + flight)).Position;
        }
        return place;
    }
}
