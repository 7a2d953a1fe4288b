using System.Collections;
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// Lets the camera watch a ship. Every ship has one, and that of the watched ship is enabled. Drags turn the camera round the ship, and a double tap
/// moves it back behind the ship.
/// </summary>
[UpdateOrder(UpdateOrders.ShipCameras)]
public sealed class ObserverCameraController : CameraController
{
    private const float DoubleClickTimeThreshold = 0.5f;
    private const float SwitchSeconds = 3;
    private const float ToDegrees = 180 / MathF.PI;

    [Bound] private float m_distance = 3;
    [Bound] private float m_angle = 25;
    [Bound] private float m_lookAtHeight = 0.75f;
    [Bound] private float m_verticalMovementMultiplier = 0.2f;
    [Bound] private float m_horizontalMovementMultiplier = 0.2f;
    private Boat? m_boat;
    private SceneObject? m_backplane;
    private BackplaneTurner? m_turner;

    // The camera's turn in degrees: by the current drag, and by all drags before.
    private float m_rotationOffset, m_rotationOffsetInitial;
    private float m_fovVelocity, m_previousYawAngle;
    private bool m_userControlledCamera, m_firstRun = true;
    private double m_lastDownTime = double.NegativeInfinity;
    private float m_dragDistance;
    private Vector2 m_lastPosition;
    private float m_minimumDragDistance = 5;

    /// <summary>Raised when another ship is watched.</summary>
    public static ZorthEvent<ObserverCameraController> OnSwitched = new();

    /// <summary>The controller of the watched ship; null if none is watched.</summary>
    public static ObserverCameraController? Current { get; private set; }

    public Boat? Boat => m_boat;

    /// <summary>Sits on the screen's background and passes its pointer events on to the controller.</summary>
    private sealed class BackplaneTurner : Behaviour, IPointerPress, IBeginDrag, IDrag, IPointerClick
    {
        public ObserverCameraController Owner = null!;

        public void OnPointerPress(PointerEvent e) => Owner.OnDown(e);

        // A drag that began on a ship isn't preceded by a press here.
        public void OnBeginDrag(PointerEvent e) => Owner.OnDown(e);

        public void OnDrag(PointerEvent e) => Owner.OnDragged(e);

        public void OnPointerClick(PointerEvent e) => Owner.OnClicked(e);
    }

    /// <summary>The transform from whose heading the camera's turn is counted: the turret, or the ship if it has none.</summary>
    private Transform Reference(bool ship) => ship || m_boat!.CurrentTurret is not { } turret || !turret.IsAlive() ? m_boat!.Transform : turret.Transform;

    private Transform Hull => m_boat!.MeshRoot is { } hull && hull.IsAlive() ? hull.Transform : m_boat.Transform;

    private static float Yaw(Vector3 way) => MathF.Atan2(way.X, way.Z) * ToDegrees;

    // When the player's own ship is sunk, they watch it first, and then others.
    protected override void OnCreate()
    {
        if (Get<PlayerBoat>() is { } own)
            this.Listen(own.OnSunk, () => Enabled = true);
    }

    protected override void OnEnable()
    {
        m_boat = Require<Boat>();
        m_boat.EnableLODForcing(0);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen<Proto.ArenaState>(OnArenaState);
        Current = this;
        InstanceController.ObservedBoat = m_boat;
        base.OnEnable();
        OnSwitched.Invoke(this);

        m_minimumDragDistance = Math.Max(DragThresholdManager.Multiplier, 1) * 5;
        var isOwn = m_boat.Player.ID == PlayedMap.PlayerID;
        var reference = Reference(m_firstRun && isOwn);
        var heading = Yaw(reference.Forward);
        if (m_firstRun)
        {
            m_rotationOffset = m_rotationOffsetInitial = 0;
            if (isOwn && SimpleCamera.Instance is { } rig)
            {
                // The camera starts with the heading that it had while the player steered.
                m_rotationOffsetInitial = Maths.WrapAngle((heading - Yaw(rig.LookAtCurrent - rig.PositionCurrent)) / ToDegrees) * ToDegrees;
                m_userControlledCamera = true;
            }
            m_firstRun = false;
        }
        else if (m_userControlledCamera)
        {
            m_rotationOffsetInitial += heading - m_previousYawAngle;
        }
        m_previousYawAngle = heading;
        Place(reference);
        // The camera jumps to another ship; it moves smoothly only from steering to watching the player's own.
        if (!isOwn)
            Reset();
        m_backplane = Scenes.FindTagged("Backplane");
        m_turner = m_backplane?.AddComponent<BackplaneTurner>(turner => turner.Owner = this);
    }

    protected override void OnDisable()
    {
        m_boat?.DisableLODForcing();
        base.OnDisable();
        if (Current == this)
            (Current, InstanceController.ObservedBoat) = (null, null);
        if (m_turner.IsAlive())
            m_turner.Destroy();
        m_turner = null;
    }

    /// <summary>Moves the camera back behind the ship.</summary>
    public void ResetDirection()
    {
        m_userControlledCamera = false;
        m_rotationOffset = m_rotationOffsetInitial = 0;
    }

    protected override void OnUpdate()
    {
        if (!m_boat.IsAlive())
            return;
        var reference = Reference(false);
        var heading = Yaw(reference.Forward);
        if (m_userControlledCamera)
            m_rotationOffsetInitial += Maths.WrapAngle((heading - m_previousYawAngle) / ToDegrees) * ToDegrees;
        m_previousYawAngle = heading;
        Place(reference);
        if (SimpleCamera.Instance is { Camera: { } camera } rig && camera.FieldOfView != rig.DefaultCameraFov)
            camera.FieldOfView = SmoothDamp.Step(camera.FieldOfView, rig.DefaultCameraFov, ref m_fovVelocity, 0.2f, GameTime.Delta);
    }

    private void Place(Transform reference)
    {
        var hull = Hull;
        CameraUp = Vector3.Normalize(Vector3.UnitY + (hull.Up - Vector3.UnitY) * m_horizontalMovementMultiplier);
        var yaw = Quaternion.CreateFromAxisAngle(Vector3.UnitY, -(m_rotationOffset + m_rotationOffsetInitial) / ToDegrees);
        var pitch = Quaternion.CreateFromAxisAngle(Vector3.Normalize(Vector3.Transform(reference.Right, yaw)), m_angle / ToDegrees);
        var back = new Vector3(-reference.Forward.X, -hull.Forward.Y * m_verticalMovementMultiplier, -reference.Forward.Z);
        PositionTarget = hull.Position + Vector3.Transform(Vector3.Transform(back, yaw), pitch) * m_distance;
        LookAtTarget = hull.Position + CameraUp * m_lookAtHeight;
        KeepVisible(hull);
    }

    private void OnDown(PointerEvent e)
    {
        m_rotationOffsetInitial += m_rotationOffset;
        m_rotationOffset = 0;
        m_userControlledCamera = true;
        m_dragDistance = 0;
        m_lastPosition = e.Position;
    }

    private void OnDragged(PointerEvent e)
    {
        m_rotationOffset = (e.Position.X - e.PressPosition.X) / Device.ScreenWidth * -360;
        m_dragDistance += Vector2.Distance(e.Position, m_lastPosition);
        m_lastPosition = e.Position;
    }

    private void OnClicked(PointerEvent e)
    {
        if (m_boat is { Dead: false } && GameTime.Time - m_lastDownTime <= DoubleClickTimeThreshold && m_dragDistance < m_minimumDragDistance)
        {
            ResetDirection();
            m_lastDownTime = double.NegativeInfinity;
        }
        else
        {
            m_lastDownTime = GameTime.Time;
        }
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player != m_boat?.Player)
            return;
        if (ArenaController.Instance is { IsBattleState: true } && !PlayedMap.ArenaRules.Respawns())
            StartRoutine(SwitchLater());
        if (player.ID == PlayedMap.PlayerID || m_boat.CurrentTurret == null)
            return;
        // The turret is gone. The turn is counted from the hull now, and is adjusted so that the view doesn't jump.
        var heading = Yaw(m_boat.Transform.Forward);
        m_userControlledCamera = true;
        m_rotationOffsetInitial -= m_previousYawAngle - heading;
        m_previousYawAngle = heading;
    }

    private static IEnumerator SwitchLater()
    {
        yield return Wait.Seconds(SwitchSeconds);
        ObservedShips.Change(ObservedShips.Direction.Next, ObservedShips.AllowsEnemies);
    }

    private void OnArenaState(Proto.ArenaState message)
    {
        if (message.state is Phase.BATTLE_END or Phase.POST_BATTLE)
            StopAllRoutines();
    }
}
