/*
 * Picks a field of view for the aimed weapon on each update and eases the camera towards it. One
 * timer must run out before the zoom starts; the other is refilled while zooming and, once aiming
 * ends, holds the view until it has run down. Both count by frame time, so the update belongs in
 * each frame once.
 */
using System.Numerics;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

// The zoom while the player aims.
public sealed partial class OffsetAiming
{
    private const float ZoomOutDelay = 0.85f;

    /// <summary>Seconds until the zoom starts. With a mouse only so many that a mere click doesn't zoom.</summary>
    private float ZoomInDelay => IsByMouse ? 0.1f : 0.65f;

    private float m_fovTarget = 60, m_fovVelocity;

    private void UpdateZoom(Vector3 cannon, bool forceZoomOff)
    {
        if (SimpleCamera.Instance is not { Camera: { } camera } rig)
            return;
        var normal = rig.DefaultCameraFov;
        if (ManualAimingActive && ZoomAllowed && !forceZoomOff)
        {
            var aiming = m_selectedSkill?.Static.Aiming;
            if (aiming is SkillAiming.Type.LOW_ARC or SkillAiming.Type.LINE && m_targeting.CurrentTarget is { } target)
            {
                if (IsDue())
                {
                    var range = (m_selectedSkill!.Static.AimingRange ?? 0) * 1.5f;
                    if (range > 0)
                    {
                        m_fovTarget = FieldOfView(normal, range, Vector3.Distance(cannon, target.Transform.Position));
                        m_sailCamera?.AutoRotatePitch = m_fovTarget < normal;
                    }
                    ZoomDisableTimer = ZoomOutDelay;
                }
            }
            else if (aiming == SkillAiming.Type.HIGH_ARC && IsDue())
            {
                if (m_selectedSkill!.Static.MaxRange >= 14 && m_sailCamera is { } view)
                {
                    // At 30 units the angle drops by 0.4 * 20 = 8 degrees; up to 10 units it
                    // doesn't drop, and from 35 on it stays at 10.
                    var far = MathF.Min(Vector3.Distance(m_pb.Transform.Position, m_aimingPosCurrent), 35) - 10;
                    view.SetCameraValues(view.HighArcCameraHeight, view.HighArcLookAtHeight, 2 * view.HighArcDistance,
                        view.HighArcAngle * 1.35f - MathF.Max(0.4f * far, 0));
                }
                ZoomDisableTimer = ZoomOutDelay;
            }
        }
        else
        {
            ZoomEnabled = false;
            ZoomEnableTimer = ZoomInDelay;
            if (ZoomDisableTimer > 0)
            {
                ZoomDisableTimer -= GameTime.Delta;
            }
            else
            {
                m_fovTarget = normal;
                m_sailCamera?.AutoRotatePitch = false;
                // Restores the camera values that the high-arc zoom has replaced.
                m_sailCamera?.SetSkill(m_selectedSkill);
            }
        }
        (ZoomLevel, ZoomTarget) = (normal / camera.FieldOfView, normal / m_fovTarget);
        camera.FieldOfView = SmoothDamp.Step(camera.FieldOfView, m_fovTarget, ref m_fovVelocity, 0.2f, GameTime.Delta);
    }

    /// <summary>
    /// Asking also advances the timer, so ask at most once a frame. The frame in which it runs out
    /// still returns false.
    /// </summary>
    private bool IsDue()
    {
        if (ZoomEnableTimer > 0)
        {
            ZoomEnableTimer -= GameTime.Delta;
            return false;
        }
        return ZoomEnabled = true;
    }

    /// <summary>The field of view while aiming: the farther the weapon's range and the target, the narrower it is.</summary>
    internal static float FieldOfView(float normal, float range, float distance)
    {
        // Up to 7 units nothing narrows, from 14 on the effect is full. With a normal view of 60,
        // range 15 and distance 10.5, share is 0.5 and narrow 15, which gives 60 + 0.5 * (45 - 60)
        // = 52.5.
        var share = Math.Clamp(distance / 7, 1, 2) - 1;
        var narrow = range < 10 ? 20 : 30 - MathF.Min(range, 20);
        return normal + share * (narrow * normal / 20 - normal);
    }
}
