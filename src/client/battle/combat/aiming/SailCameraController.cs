using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// The camera behind the player's ship. Its heading is the sum of two offsets: one turns it to the locked target, the other is the
/// player's. Both count from the ship's heading if the camera follows the ship, and from north otherwise. All angles are in degrees.
/// </summary>
[UpdateOrder(UpdateOrders.ShipCameras)]
public sealed class SailCameraController : CameraController
{
    private const float PitchSeconds = 0.5f;

    /// <summary>While the view zooms in, the camera moves back, so that the ship still fits into the picture: by this share of its distance at a zoom of 2.</summary>
    private const float BackWhenAiming = 1;

    /// <summary>How near the camera may come to land, and to the ship, which would fill the picture otherwise.</summary>
    private const float Clearance = 0.5f, Nearest = 3.2f;

    /// <summary>The radius round the target in which nothing may hide it.</summary>
    private const float FarRadius = 1.2f;

    /// <summary>The height at which the lowest line of sight starts, and its pitch while the view is zoomed in.</summary>
    private const float LowestSight = 0.5f, LowestPitch = 5;

    [Bound] private float m_lowArcCameraHeight = 0.75f;
    [Bound] private float m_lowArcLookAtHeight = 0.75f;
    [Bound] private float m_lowArcDistance = 2;
    [Bound] private float m_lowArcAngle = 15;
    [Bound] public float HighArcCameraHeight = 1.75f;
    [Bound] public float HighArcLookAtHeight = 1.75f;
    [Bound] public float HighArcDistance = 2.5f;
    [Bound] public float HighArcAngle = 25;
    [Bound] private float m_minPitchAngle = -15;
    [Bound] private float m_maxPitchAngle = 65;
    [Bound] private float m_cameraBaseHeight;
    [Bound] private float m_lookAtHeight = 0.75f;
    [Bound] private float m_distance = 3;
    [Bound] private float m_angle = 25;
    [Bound] private float m_horizontalMovementMultiplier = 0.2f;
    [Bound] private float m_maxLeading = 0.75f;

    private float m_currentHorizontalMovementMultiplier, m_targetHorizontalMovementMultiplier, m_hmmSpeed;
    private float m_cameraTargetTurningDamping = 0.5f;
    private float m_pitchTimer, m_previousYawAngle, m_lastWaveAngle;
    private bool m_lockWorldOrientation, m_followBoatOrientation, m_followBoatOverride;
    private float m_toTargetOffset, m_toTargetOffsetTarget, m_toTargetOffsetVelocity;
    private float m_userControlledOffsetVelocity;
    private float m_keepHeadingSeconds;
    private float m_roomShare = 1, m_roomVelocity;
    private PlayerBoat m_pb = null!;
    private SimpleCamera m_camera = null!;
    private Targeting? m_targeting;

    /// <summary>The player's offset to the camera's heading, and the value that it changes to smoothly.</summary>
    public float UserControlledOffset { get; private set; }

    public float UserControlledOffsetTarget { get; set; }

    public float PitchOffset { get; set; }

    /// <summary>Whether the camera also turns up or down to the locked target.</summary>
    public bool AutoRotatePitch { get; set; }

    /// <summary>Whether the player has turned the camera in this frame.</summary>
    public bool UserRotating { get; set; }

    public bool FollowBoatOrientation => m_followBoatOrientation || m_followBoatOverride;

    public override bool ForceFollowBoatOrientation
    {
        get => m_followBoatOverride;
        set => Follow(m_followBoatOrientation, value);
    }

    /// <summary>Sets whether the camera follows the ship's heading. The offsets are adjusted, so that the view doesn't jump.</summary>
    private void Follow(bool byOption, bool byAssistant)
    {
        var followed = FollowBoatOrientation;
        (m_followBoatOrientation, m_followBoatOverride) = (byOption, byAssistant);
        if (FollowBoatOrientation == followed)
            return;
        var turned = followed ? -Yaw(Hull) : Yaw(Hull);
        if (m_targeting?.CurrentTarget != null)
        {
            m_toTargetOffset += turned;
            m_toTargetOffsetTarget += turned;
        }
        else
        {
            UserControlledOffset += turned;
            UserControlledOffsetTarget += turned;
        }
    }

    private static bool IsToFollow => ZorthOptions.GetBool("controls.follow_camera") && !ZorthOptions.GetBool("controls.camera_relative_steering");

    /// <summary>Whether the camera keeps its heading in the world while the ship turns.</summary>
    public bool LockWorldOrientation
    {
        get => m_lockWorldOrientation;
        set
        {
            m_lockWorldOrientation = value;
            if (!value)
                return;
            PitchOffset = 0;
            m_previousYawAngle = Yaw(Hull);
        }
    }

    /// <summary>Lets the camera keep its heading in the world for some more seconds, or until the player turns it.</summary>
    public void KeepHeading(float seconds) => m_keepHeadingSeconds = seconds;

    /// <summary>Whether there is room behind the ship for the camera to move back when it zooms in.</summary>
    public bool HasRoom { get; private set; } = true;

    private Transform Hull => (m_pb.MeshRoot ?? m_pb.Object).Transform;

    /// <summary>Whether the camera looks ahead of the ship, or is turning there.</summary>
    public bool LooksAhead => FollowBoatOrientation && MathF.Abs(MathF.IEEERemainder(m_toTargetOffsetTarget + UserControlledOffsetTarget, 360)) < 1;

    public float GetPitch() => m_angle + PitchOffset;

    protected override void OnCreate()
    {
        m_pb = Require<PlayerBoat>();
        // This camera replaces that of a spectator, until the ship is sunk and the player becomes one again.
        ObserverCameraController.Current?.Enabled = false;
        this.Listen(m_pb.OnSunk, () => Enabled = false);
    }

    protected override void OnStart()
    {
        if (SimpleCamera.Instance is not { } camera)
        {
            Enabled = false;
            return;
        }
        m_camera = camera;
        m_cameraTargetTurningDamping = StaticData.GetConfigFloatOrDefault("CAMERA_TARGET_TURNING_DAMPING", 0.5f);
        m_toTargetOffset = m_toTargetOffsetTarget = m_toTargetOffsetVelocity = 0;
        UserControlledOffset = UserControlledOffsetTarget = m_userControlledOffsetVelocity = 0;
        m_followBoatOrientation = IsToFollow;
        this.Listen(ZorthOptions.Changed, () => Follow(IsToFollow, m_followBoatOverride));
        ResetDirection();
        UserControlledOffset = UserControlledOffsetTarget;
        var ship = m_pb.Transform;
        var behind = Turned(-ship.Forward, m_angle, ship.Right);
        var lookAt = ship.Position + new Vector3(0, m_lookAtHeight, 0);
        camera.Reset(lookAt, ship.Position + behind * m_distance + new Vector3(0, m_cameraBaseHeight, 0));
        (LookAtTarget, PositionTarget) = (camera.LookAtTarget, camera.PositionTarget);
        camera.LookAtSmoothTime = camera.PositionSmoothTime = 0.2f;
    }

    /// <summary>Turns the camera smoothly until it is behind the ship.</summary>
    public void ResetDirection()
    {
        if (FollowBoatOrientation)
        {
            UserControlledOffsetTarget = 0;
        }
        else
        {
            UserControlledOffset += m_toTargetOffset;
            m_toTargetOffset = 0;
            UserControlledOffsetTarget = -Yaw(m_pb.Transform);
        }
        m_userControlledOffsetVelocity = m_toTargetOffsetTarget = m_toTargetOffsetVelocity = PitchOffset = m_keepHeadingSeconds = 0;
    }

    public void RotateYaw(float angle)
    {
        UserControlledOffset -= angle;
        UserControlledOffsetTarget -= angle;
        m_userControlledOffsetVelocity = m_keepHeadingSeconds = 0;
        DirectRotate(angle, GetBoatUp(m_currentHorizontalMovementMultiplier));
        UserRotating = true;
    }

    public void RotatePitch(float angle)
    {
        angle = TestPitchChange(angle);
        if (m_camera.Camera is { } camera)
            DirectRotate(angle, camera.Transform.Right);
        m_pitchTimer = PitchSeconds;
        PitchOffset += angle;
    }

    /// <summary>Limits a turn up or down to what the camera's range allows.</summary>
    public float TestPitchChange(float angle) =>
        Math.Clamp(GetPitch() + angle, m_minPitchAngle, m_maxPitchAngle) - GetPitch();

    public void DirectRotate(float angle, Vector3 axis) => m_camera.DirectRotate(angle, axis, Hull.Position);

    /// <summary>Follows a target from now on without changing the current view.</summary>
    public void FollowTargetBoat(Boat target)
    {
        var angle = AngleTo((target.MeshRoot ?? target.Object).Transform.Position - Hull.Position);
        UserControlledOffset = UserControlledOffsetTarget = UserControlledOffset - (angle - m_toTargetOffset);
        m_toTargetOffset = m_toTargetOffsetTarget = angle;
    }

    /// <summary>Turns the camera smoothly to a target and follows it.</summary>
    public void LookAtTargetBoat(Boat target)
    {
        FollowTargetBoat(target);
        UserControlledOffsetTarget = m_userControlledOffsetVelocity = PitchOffset = 0;
    }

    public void LookAtDirection(Vector3 direction)
    {
        UserControlledOffsetTarget = m_userControlledOffsetVelocity = PitchOffset = 0;
        m_toTargetOffset += UserControlledOffset;
        UserControlledOffset = 0;
        m_toTargetOffsetTarget = AngleTo(direction);
    }

    public void SetSkill(Skill? skill)
    {
        switch (skill?.Static.Aiming)
        {
            case SkillAiming.Type.LOW_ARC or SkillAiming.Type.CONE or SkillAiming.Type.LINE:
                SetCameraValues(m_lowArcCameraHeight, m_lowArcLookAtHeight, m_lowArcDistance, m_lowArcAngle);
                break;
            case SkillAiming.Type.HIGH_ARC:
                SetCameraValues(HighArcCameraHeight, HighArcLookAtHeight, HighArcDistance, HighArcAngle);
                break;
            default:
                return;
        }
        m_targetHorizontalMovementMultiplier = m_horizontalMovementMultiplier;
    }

    public void SetCameraValues(float baseHeight, float lookAtHeight, float distance, float angle) =>
        (m_cameraBaseHeight, m_lookAtHeight, m_distance, m_angle) = (baseHeight, lookAtHeight, distance, angle);

    /// <summary>The point where the aiming ray starts.</summary>
    public Vector3 GetAimingPoint() => Aiming.Instance?.GetAimingRay().Origin ?? Transform.Position;

    public float GetAimingRayAngleOffset() =>
        m_camera.Camera is { } camera && Aiming.Instance is { } aiming ? VectorMath.AngleBetween(camera.Transform.Forward, aiming.GetAimingRay().Direction) : 0;

    /// <summary>The up direction between the vertical (0) and that of the rolling hull (1).</summary>
    public Vector3 GetBoatUp(float share) => VectorMath.NormalizeOrZero(Vector3.Lerp(Vector3.UnitY, Hull.Up, share));

    private static float Yaw(Transform ship) => VectorMath.Yaw(ship.Forward);

    private static Vector3 Turned(Vector3 v, float angle, Vector3 axis) => VectorMath.Rotate(v, angle, axis);

    /// <summary>The offset that turns the camera to a direction. It is positive to the left, unlike headings.</summary>
    private float AngleTo(Vector3 direction)
    {
        var from = FollowBoatOrientation ? VectorMath.Flat(m_pb.Transform.Forward) : Vector3.UnitZ;
        var to = VectorMath.Flat(direction);
        var angle = VectorMath.AngleBetween(from, to);
        return from.X * to.Z - from.Z * to.X >= 0 ? angle : -angle;
    }

    protected override void OnUpdate()
    {
        if (m_pb.MeshRoot == null)
            return;
        var hull = Hull;
        var yaw = Yaw(m_pb.Transform);
        var turned = yaw - m_previousYawAngle;
        m_previousYawAngle = yaw;
        UserRotating = false;
        m_targeting ??= m_pb.Get<Targeting>();

        float follows;
        if (m_targeting?.CurrentTarget is { } target && target.IsAlive())
        {
            FollowLocked(target, hull.Position);
            follows = 0;
        }
        else
        {
            follows = Aiming.Instance is { ManualAimingActive: true } ? 0 : m_targetHorizontalMovementMultiplier;
            if ((m_lockWorldOrientation || m_keepHeadingSeconds > 0) && FollowBoatOrientation)
            {
                UserControlledOffset = UserControlledOffsetTarget += turned;
                m_userControlledOffsetVelocity = 0;
            }
        }
        m_keepHeadingSeconds -= GameTime.Delta;
        if (m_pitchTimer > 0)
        {
            m_pitchTimer -= GameTime.Delta;
            if (m_pitchTimer <= 0)
                PitchOffset = 0;
        }
        var lean = m_currentHorizontalMovementMultiplier = SmoothDamp.Step(m_currentHorizontalMovementMultiplier, follows, ref m_hmmSpeed, 0.3f, GameTime.Delta);
        var up = GetBoatUp(lean);
        m_toTargetOffset = SmoothDamp.StepAngle(m_toTargetOffset, m_toTargetOffsetTarget, ref m_toTargetOffsetVelocity, m_cameraTargetTurningDamping, GameTime.Delta);
        UserControlledOffset = SmoothDamp.StepAngle(UserControlledOffset, UserControlledOffsetTarget, ref m_userControlledOffsetVelocity, m_cameraTargetTurningDamping, GameTime.Delta);

        var (forward, right) = (Vector3.UnitZ, Vector3.UnitX);
        if (FollowBoatOrientation)
        {
            forward = VectorMath.NormalizeOrZero(Vector3.Lerp(m_pb.Transform.Forward, hull.Forward, lean));
            right = VectorMath.NormalizeOrZero(Vector3.Lerp(m_pb.Transform.Right, hull.Right, lean));
        }
        var tilt = VectorMath.AngleBetween(forward, VectorMath.Flat(forward)) * (forward.Y < 0 ? -1 : 1);
        var pitch = GetPitch();
        var waves = m_lastWaveAngle = Math.Clamp(tilt + pitch, m_minPitchAngle, m_maxPitchAngle) - pitch;
        var heading = -(m_toTargetOffset + UserControlledOffset);
        var (flat, side) = (Turned(-forward, heading, up), Turned(right, heading, up));
        var behind = Turned(flat, pitch - (tilt - waves), side);
        // Zoom and distance must start to change at the same time, otherwise the ship would look larger meanwhile.
        var distance = m_distance * (1 + BackWhenAiming * (Math.Clamp(Aiming.Instance?.ZoomTarget ?? 1, 1, 2) - 1));

        LookAtTarget = hull.Position + Lead() + up * m_lookAtHeight;
        var low = hull.Position + LowestSight * Vector3.UnitY;
        HasRoom = MapWorld.Current?.Land?.FindHit(low, Turned(flat, LowestPitch, side), 2 * m_distance) == null;
        // In front of a cliff the camera comes nearer instead of rising: from above no enemies would be in view.
        var free = MapWorld.Current?.Land?.FindHit(LookAtTarget, behind, distance + Clearance) is { } rock ? MathF.Max(rock - Clearance, Nearest) : distance;
        m_roomShare = SmoothDamp.Step(m_roomShare, MathF.Min(free / distance, 1), ref m_roomVelocity, 0.35f, GameTime.Delta);
        PositionTarget = LookAtTarget + behind * (distance * m_roomShare);
        CameraUp = up;
        KeepVisible(hull);
        if ((m_targeting?.CurrentTarget ?? m_targeting?.OfferedTarget) is { } aimedAt && aimedAt.IsAlive())
            ClearView.KeepFar(aimedAt.Transform.Position + 0.5f * aimedAt.Height * Vector3.UnitY, FarRadius);
    }

    private void FollowLocked(Boat target, Vector3 from)
    {
        var mark = (target.MeshRoot ?? target.Object).Transform;
        var angle = AngleTo(mark.Position - from);
        m_toTargetOffsetTarget = angle;
        if (FollowBoatOrientation)
        {
            m_toTargetOffset = angle;
            m_toTargetOffsetVelocity = 0;
        }
        if (!AutoRotatePitch)
            return;
        var way = mark.Position + mark.Up * (0.5f * target.Height) - GetAimingPoint();
        var down = VectorMath.AngleBetween(way, VectorMath.Flat(way)) * (way.Y <= 0 ? 1 : -1) + GetAimingRayAngleOffset();
        var others = PitchOffset + m_lastWaveAngle;
        m_angle = Math.Clamp(down, m_minPitchAngle - others, m_maxPitchAngle - others);
    }

    /// <summary>How far ahead of the ship the camera looks: farther if the ship crosses the view.</summary>
    private Vector3 Lead()
    {
        var velocity = m_pb.Predicted.Velocity;
        var way = VectorMath.NormalizeOrZero(velocity);
        var across = 1 - Vector3.Dot(way, m_camera.Camera?.Transform.Forward ?? Vector3.UnitZ);
        return way * (across * MathF.Min(velocity.Length(), m_maxLeading));
    }
}
