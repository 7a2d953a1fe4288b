using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>Aims at the locked or offered target, or ahead of the camera, and adds the offset that the player makes with the fire button or the mouse.</summary>
public sealed partial class OffsetAiming : Aiming
{
    private const float ReticleSeconds = 0.05f;

    /// <summary>Shots are aimed at this share of a hull's height.</summary>
    private const float HeightShare = 0.6f;

    /// <summary>A full drag of the fire button changes a mortar's distance by this share of its range; with the mouse it takes so many degrees.</summary>
    private const float PullShare = 0.33f, DegreesAlongRange = 14;

    /// <summary>Units a second.</summary>
    private const float MaxShipSpeed = 3;

    /// <summary>After a shot the view stays still until it has landed, but at most for the first number of seconds, and then for the second one.</summary>
    private const float MaxWaitSeconds = 2, LookSeconds = 0.4f;

    /// <summary>Degrees, at no zoom.</summary>
    [Bound] private float m_maxManualAimingAngle = 10;

    // From the configuration: degrees a second, degrees a frame, degrees, seconds.
    private float m_manualAimingSpeed, m_manualAimingMaxSpeed, m_targetSpottedAngleThreshold, m_turretTargetTurningDamping;

    private Vector3 m_oldBoatDirection = Vector3.UnitZ;
    private float m_boatRotationAngle;

    /// <summary>The player's offset to the point aimed at: degrees around the ship, and units away from it.</summary>
    private float m_manualAimingOffsetAngle, m_manualAimingOffsetDistance;
    private float m_aimingRange = 10;
    private float m_angleToTargetChange, m_totalManualAimingAngleChange;
    private bool m_allowNewTarget = true, m_firstSkillSet;

    /// <summary>Whether the turret is still turning to a new target.</summary>
    private bool m_targetChanged;
    private Vector3 m_reticlePositionVelocity, m_turrentAutoTargetTurningVelocity;

    /// <summary>Degrees by which the mouse has turned the aim since the last frame.</summary>
    private Vector2 m_turn;
    private bool m_isTurned;

    /// <summary>The time until which the view stays still for the last shot.</summary>
    private double m_viewHeldUntil;

    /// <summary>An offered target that is locked only while the fire button is held.</summary>
    private Boat? m_currentSoftTarget;

    protected override void OnCreate()
    {
        base.OnCreate();
        m_turretTargetTurningDamping = StaticData.GetConfigFloatOrDefault("CONTROLS_TURRET_TARGET_TURNING_DAMPING", 0.1f);
        m_targetSpottedAngleThreshold = StaticData.GetConfigFloatOrDefault("CONTROLS_TURRET_TARGET_TURNING_DAMPING_THRESHOLD_ANGLE", 2);
        m_manualAimingSpeed = StaticData.GetConfigFloatOrDefault("CONTROLS_MANUAL_AIMING_SPEED", 50);
        m_manualAimingMaxSpeed = StaticData.GetConfigFloatOrDefault("CONTROLS_MANUAL_AIMING_MAX_SPEED", 90);
    }

    public override bool ManualAimingActive
    {
        get => base.ManualAimingActive;
        set
        {
            base.ManualAimingActive = value;
            m_sailCamera?.LockWorldOrientation = value;
            m_turn = Vector2.Zero;
            m_isTurned = false;
            if (value)
            {
                ZoomEnableTimer = ZoomInDelay;
                return;
            }
            // Otherwise the view would turn with the ship, away from the shot's hit.
            m_sailCamera?.KeepHeading((float)(m_viewHeldUntil - GameTime.Time));
            ResetAimingPos();
            m_allowNewTarget = true;
            if (m_currentSoftTarget == null)
                return;
            m_targeting.CurrentTarget = null;
            m_currentSoftTarget = null;
        }
    }

    public override bool IsMoved => base.IsMoved || m_isTurned;

    public override void Turn(Vector2 degrees)
    {
        m_turn += degrees / ZoomLevel;
        m_isTurned |= degrees != Vector2.Zero;
    }

    public override bool KeepTarget()
    {
        var keeps = m_currentSoftTarget != null;
        m_currentSoftTarget = null;
        return keeps;
    }

    public override void ResetAimingPos() => m_manualAimingOffsetDistance = m_manualAimingOffsetAngle = 0;

    /// <summary>The player's offset in world space: to the side, and for flat shots up or down too. Its angle is limited.</summary>
    public override Vector3 GetOffsetInWorld()
    {
        if (!m_turret.IsAlive() || SimpleCamera.Instance?.Camera is not { } camera)
            return Vector3.Zero;
        var way = m_aimingPosCurrent - m_turret!.Transform.Position;
        var right = VectorMath.Flat(camera.Transform.Right);
        var most = m_maxManualAimingAngle / ZoomLevel;
        var isFlat = m_selectedSkill?.Static.Aiming is SkillAiming.Type.LOW_ARC or SkillAiming.Type.CONE or SkillAiming.Type.LINE;
        var across = Math.Clamp(Offset.X * m_maxManualAimingAngle, -most, most);
        var up = isFlat ? Math.Clamp(Offset.Y * m_maxManualAimingAngle, -most, most) : 0;
        return Chord(way, across, Vector3.UnitY) * right + Chord(way, up, right) * Vector3.UnitY;
    }

    private static float Chord(Vector3 way, float angle, Vector3 axis) => (VectorMath.Rotate(way, angle, axis) - way).Length() * (angle < 0 ? -1 : 1);

    public override Vector3 GetTargetAimingPositionWithOffset()
    {
        var ship = m_pb.Transform.Position;
        var way = VectorMath.Rotate(m_aimingPosTarget - ship, m_manualAimingOffsetAngle, Vector3.UnitY);
        return OnWaterForMortars(ship + way + VectorMath.NormalizeOrZero(way) * m_manualAimingOffsetDistance);
    }

    protected override void TargetChanged(Boat? boat)
    {
        m_targetChanged = true;
        // A target that was taken automatically keeps the player's offset.
        if (boat != null && boat == m_currentSoftTarget)
            return;
        ResetAimingPos();
        m_currentSoftTarget = null;
    }

    protected override void OfferedTargetChanged() => m_targetChanged = true;

    public override bool Fire()
    {
        var fired = base.Fire();
        if (fired)
            m_viewHeldUntil = GameTime.Time + MathF.Min(Frame.FramesToSeconds((uint)m_trajectory.Count) + LookSeconds, MaxWaitSeconds);
        TurnViewToTarget();
        return fired;
    }

    public override void CancelFire() => TurnViewToTarget();

    /// <summary>Turns the view back to the locked target.</summary>
    private void TurnViewToTarget()
    {
        if (m_targeting.CurrentTarget != null && m_currentSoftTarget == null)
            m_sailCamera?.UserControlledOffsetTarget = 0;
    }

    protected override void OnUpdate()
    {
        if (ArenaController.Instance is { IsBattleState: false })
        {
            HideAimingVisuals();
            UpdateZoom(Vector3.Zero, true);
            return;
        }
        m_turret = m_pb.CurrentTurret;
        var ship = m_pb.Transform;
        if (m_selectedSkill is not { } skill)
        {
            m_aimingPosCurrent = ship.Position + ship.Forward * 5;
            if (m_turret != null)
                UpdateTurretAngles(m_turret.Transform.Position, Vector3.UnitX);
            return;
        }
        if (m_turret == null)
            return;
        if (!m_firstSkillSet)
            StartAiming(skill);
        Reticle?.Active = true;
        MeasureShipTurn(ship.Forward);
        var (cannon, muzzle) = (m_turret.Transform.Position, m_turret.ShootingPos.Transform.Position);
        m_trackingSpeedAngle = m_pb.Player.TurretAngularVelocity * 180 / MathF.PI;
        // There is no zoom with a cliff behind the ship, since the camera would be too close to it.
        var isHemmedIn = m_sailCamera is { HasRoom: false } && skill.Static.Aiming != SkillAiming.Type.HIGH_ARC;
        if (isHemmedIn)
            ZoomDisableTimer = 0;
        UpdateZoom(cannon, isHemmedIn);

        var target = ChooseTarget(skill, cannon);
        var (height, ahead) = AimAt(target, skill);
        ManualAimingRotating = false;
        if (ManualAimingActive)
        {
            UpdateManualAiming(target);
            if (target != null)
                KeepHit(target, skill, muzzle);
        }
        var wanted = GetTargetAimingPositionWithOffset();
        var shown = GetCurrentAimingPositionWithOffset();
        TurnCamera(shown - cannon);

        var way = RotateTowards(ship.ToWorld(m_aimingPosLocal) - cannon, wanted - cannon, m_trackingSpeedAngle * GameTime.Delta);
        m_aimingPosCurrent = cannon + way;
        if (m_targetChanged && target != null && VectorMath.AngleBetween(VectorMath.Flat(way), VectorMath.Flat(PositionOf(target) - cannon)) < m_targetSpottedAngleThreshold)
            m_targetChanged = false;
        if (SubdivisionWater.Instance is { } water)
        {
            var (x, z) = (m_aimingPosCurrent.X, m_aimingPosCurrent.Z);
            m_aimingPosCurrent.Y = height + (PredictiveVerticalAiming ? water.Height(x, z, (SyncedTime.FrameFixedNow + ahead).SecondsWrapped) : water.Height(x, z));
        }
        m_aimingPosLocal = ship.ToLocal(m_aimingPosCurrent);
        m_reticlePosition = SmoothDamp.Step(m_reticlePosition, shown, ref m_reticlePositionVelocity, ReticleSeconds, GameTime.Delta);

        // The preview shows a shot that is fired now, not one at the reticle, which lags behind.
        skill.CalculateProjectileFiringVector(muzzle, GetCurrentAimingPositionWithOffset(), out var velocity);
        m_canHit = Projectile.GetTrajectory(skill, m_pb.Player, muzzle, velocity, BattleClock.Frame, m_trajectory, out m_trajectoryHitPosition, out m_collisionType);
        ShowReach(target, skill);
        UpdateTurretAngles(cannon, velocity);
    }

    private static Vector3 PositionOf(Boat boat) => (boat.MeshRoot ?? boat.Object).Transform.Position;

    private void StartAiming(Skill skill)
    {
        m_firstSkillSet = true;
        var ship = m_pb.Transform;
        m_aimingPosCurrent = ship.Position + VectorMath.NormalizeOrZero(VectorMath.Flat(ship.Forward)) * (skill.Static.AimingRange ?? m_aimingRange);
        m_aimingPosTarget = m_reticlePosition = m_aimingPosCurrent;
        m_aimingPosLocal = ship.ToLocal(m_aimingPosCurrent);
    }

    private void MeasureShipTurn(Vector3 forward)
    {
        var angle = VectorMath.AngleBetween(m_oldBoatDirection, forward);
        m_boatRotationAngle = m_oldBoatDirection.Z * forward.X - m_oldBoatDirection.X * forward.Z >= 0 ? angle : -angle;
        m_oldBoatDirection = forward;
    }

    /// <summary>Sets the point aimed at: the target, or a point ahead of the camera. Returns its height above the water and the shot's seconds of flight.</summary>
    private (float Height, float Seconds) AimAt(Boat? target, Skill skill)
    {
        var ship = m_pb.Transform.Position;
        if (target == null)
        {
            if (!ManualAimingActive)
                m_aimingRange = skill.Static.AimingRange ?? m_aimingRange;
            var ahead = VectorMath.NormalizeOrZero(VectorMath.Flat(SimpleCamera.Instance?.Camera?.Transform.Forward ?? m_pb.Transform.Forward));
            m_aimingPosTarget = ship + ahead * m_aimingRange;
            m_aimingPosTarget.Y = SubdivisionWater.Instance?.Height(m_aimingPosTarget.X, m_aimingPosTarget.Z) ?? 0;
            return (0, 0);
        }
        m_aimingPosTarget = m_targetChanged
            ? SmoothDamp.Step(m_aimingPosTarget, PositionOf(target), ref m_turrentAutoTargetTurningVelocity, m_turretTargetTurningDamping, GameTime.Delta)
            : PositionOf(target);
        m_aimingRange = VectorMath.Flat(m_aimingPosTarget - ship).Length();
        var height = HeightShare * target.Height;
        m_aimingPosTarget.Y += height;
        var flies = PredictiveVerticalAiming && skill.Static.Aiming is SkillAiming.Type.LINE or SkillAiming.Type.LOW_ARC && skill.Dynamic.projectile_speed > 0;
        return (height, flies ? m_aimingRange / skill.Dynamic.projectile_speed : 0);
    }

    private Boat? ChooseTarget(Skill skill, Vector3 cannon)
    {
        var locked = m_targeting.CurrentTarget;
        if (!AutoTarget || skill.Static.AutoAim == (uint)AutoAimMode.NO_AUTO_AIM || locked != null && m_currentSoftTarget == null)
            return locked;
        var offered = m_targeting.OfferedTarget;
        if (!ManualAimingActive)
            return offered;
        if (IsByMouse && m_currentSoftTarget is { } currentTarget && MathF.Abs(m_manualAimingOffsetAngle) < MaxLead(currentTarget, skill))
            return currentTarget;
        if (offered != null && m_currentSoftTarget == null && !ManualAimingRotating && m_allowNewTarget)
        {
            m_currentSoftTarget = offered;
            m_targeting.CurrentTarget = offered;
            m_allowNewTarget = false;
        }
        else if (offered != null && offered != m_currentSoftTarget && ManualAimingRotating)
        {
            if (!TurnsToward(m_currentSoftTarget, cannon))
                SwitchTarget(offered);
        }
        else if (offered == null && m_currentSoftTarget != null && ManualAimingRotating)
        {
            m_currentSoftTarget = null;
            m_targeting.CurrentTarget = null;
            if (ZoomEnabled)
            {
                ZoomEnabled = false;
                ZoomDisableTimer = 0;
            }
        }
        else
        {
            m_allowNewTarget = false;
        }
        return m_currentSoftTarget;
    }

    /// <summary>The greatest lead in degrees that a ship can need. An aim within it still means that ship, even if others are behind it.</summary>
    private float MaxLead(Boat target, Skill skill)
    {
        var distance = MathF.Max(VectorMath.Flat(target.Transform.Position - m_pb.Transform.Position).Length(), 1);
        var flight = skill.Dynamic.flight_time > 0 ? skill.Dynamic.flight_time : distance / MathF.Max(skill.Dynamic.projectile_speed, 1);
        return MathF.Atan(MaxShipSpeed * flight / distance) * 180 / MathF.PI;
    }

    private bool TurnsToward(Boat? target, Vector3 cannon)
    {
        if (!target.IsAlive())
            return false;
        var to = target!.Transform.Position - m_pb.Transform.Position;
        var aim = m_pb.Transform.ToWorld(m_aimingPosLocal) - cannon;
        return (to.X * aim.Z - to.Z * aim.X) * m_angleToTargetChange >= 0;
    }

    /// <summary>Takes another ship as the target because the player has turned the aim to it, without moving the view.</summary>
    private void SwitchTarget(Boat target)
    {
        var ship = m_pb.Transform.Position;
        var aim = GetTargetAimingPositionWithOffset() - ship;
        m_currentSoftTarget = target;
        m_targeting.TurnCameraToTarget = false;
        m_targeting.CurrentTarget = target;
        m_targeting.TurnCameraToTarget = true;
        m_manualAimingOffsetAngle = IsByMouse ? MathF.IEEERemainder(VectorMath.Yaw(aim) - VectorMath.Yaw(target.Transform.Position - ship), 360) : -(m_sailCamera?.UserControlledOffset ?? 0);
    }

    protected override void UpdateManualAiming(Boat? target)
    {
        m_angleToTargetChange = 0;
        if (m_selectedSkill is not { } skill)
            return;
        var isMortar = skill.Static.Aiming == SkillAiming.Type.HIGH_ARC;
        var (nearest, farthest) = (skill.Static.MinRange ?? 0, skill.Dynamic.max_range);
        var distance = VectorMath.Flat(m_aimingPosTarget - m_pb.Transform.Position).Length();
        var (pull, still) = (MathF.Abs(Offset.X), MinThreshold / ZoomLevel);
        if (IsByMouse)
        {
            var most = 1 / ZoomLevel;
            var (down, up) = isMortar ? MortarPulls(distance, nearest, farthest) : (-most, most);
            Offset = Offset with { Y = Math.Clamp(Offset.Y + m_turn.Y / (isMortar ? DegreesAlongRange : m_maxManualAimingAngle), down, up) };
            Rotate(m_turn.X, 0, target);
            m_turn = Vector2.Zero;
        }
        else if (pull > still)
        {
            var strength = MathF.Min((pull - still) / (MaxThreshold / ZoomLevel / FireButtonScale - still), 1);
            Rotate(MathF.Min(m_manualAimingMaxSpeed, strength * m_manualAimingSpeed * GameTime.Delta / ZoomLevel) * (Offset.X < 0 ? -1 : 1), strength * m_boatRotationAngle / ZoomLevel, target);
        }
        if (isMortar)
            m_manualAimingOffsetDistance = MortarOffset(distance, Offset.Y, nearest, farthest);
    }

    /// <param name="with">Degrees to add for the ship's own turn.</param>
    private void Rotate(float step, float with, Boat? target)
    {
        if (step == 0)
            return;
        m_totalManualAimingAngleChange = step + with;
        if (target != null)
        {
            m_angleToTargetChange = step;
            m_manualAimingOffsetAngle += m_totalManualAimingAngleChange;
        }
        ManualAimingRotating = true;
    }

    /// <summary>The values of <see cref="Aiming.Offset"/> that bring a mortar's aim to the nearest and the farthest end of its range.</summary>
    private static (float Nearest, float Farthest) MortarPulls(float distance, float nearest, float farthest)
    {
        var kept = Math.Clamp(distance, nearest, farthest);
        return ((nearest - kept) / (PullShare * (farthest - nearest)), (farthest - kept) / (PullShare * (farthest - nearest)));
    }

    /// <summary>By how much a mortar's distance changes: by up to a third of its range through the player's drag, and always so far that it is within the range.</summary>
    internal static float MortarOffset(float distance, float pull, float nearest, float farthest)
    {
        var kept = distance < nearest ? nearest : MathF.Min(distance, farthest);
        var moved = pull * PullShare * (farthest - nearest);
        moved = kept + moved > farthest ? farthest - kept : kept + moved < nearest ? nearest - kept : moved;
        return moved - (distance - kept);
    }

    /// <summary>Turns the camera together with the aim. With the fire button it waits while the turret lags behind.</summary>
    private void TurnCamera(Vector3 aim)
    {
        if (m_totalManualAimingAngleChange == 0)
            return;
        if (IsByMouse || SimpleCamera.Instance?.Camera?.Transform.Forward is { } forward && (aim.X * forward.Z - aim.Z * forward.X) * m_totalManualAimingAngleChange >= 0)
            m_sailCamera?.RotateYaw(m_totalManualAimingAngleChange);
        m_totalManualAimingAngleChange = 0;
    }

    internal static Vector3 RotateTowards(Vector3 from, Vector3 to, float maxDegrees)
    {
        var angle = VectorMath.AngleBetween(from, to);
        if (maxDegrees >= angle)
            return to;
        var turned = VectorMath.NormalizeOrZero(VectorMath.Rotate(from, maxDegrees, Vector3.Cross(from, to)));
        return turned * (from.Length() + (to.Length() - from.Length()) * Math.Clamp(maxDegrees / angle, 0, 1));
    }

    private void ShowReach(Boat? target, Skill skill)
    {
        if (ReticleView is not { } view)
            return;
        (view.DistanceToReach, view.DamagePercentage) = (0, 100);
        if (target == null)
            return;
        var ship = m_pb.Transform.Position;
        var distance = VectorMath.Flat(target.Transform.Position - ship).Length();
        if (!m_canHit && VectorMath.AngleBetween(m_reticlePosition - ship, target.Transform.Position - ship) < m_maxManualAimingAngle)
            view.DistanceToReach = distance < skill.Static.MinRange ? distance - skill.Static.MinRange.Value : skill.Dynamic.max_range > 0 ? MathF.Max(distance - skill.Dynamic.max_range, 0) : 0;
        view.DamagePercentage = DamageAt(distance, skill.Static);
    }

    /// <summary>The percentage of its damage that a weapon does at a distance: some do less at close range.</summary>
    internal static int DamageAt(float distance, SkillRow row)
    {
        if (row.FullDamageRange is not { } full)
            return 100;
        var (near, least) = (row.MinDamageRange ?? 0, row.MinRangeDamage ?? 0);
        var share = full > near ? Math.Clamp((distance - near) / (full - near), 0, 1) : distance >= full ? 1 : 0;
        return (int)((least + share * (1 - least)) * 100);
    }
}
