using System.Numerics;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Motion;

namespace Zorth.Client.Battle.Sim;

/// <summary>Steers the player's ship automatically, or helps the player to steer it. Any steering by the player pauses it for a second.</summary>
public sealed class AutoPilot
{
    public enum Mode
    {
        Disabled,

        /// <summary>Avoids walls while the player steers.</summary>
        AutoPilot,

        /// <summary>Steers the ship to the enemy, the capture point or a safe position.</summary>
        CoPilot,
    }

    public enum FollowTarget
    {
        Enemies,
        Friendlies,
    }

    private const int DisturbedFrames = Frames.PerSecond;
    private const float CloseEnough = 9;

    private readonly PlayerBoat m_boat;
    private readonly Steersman m_steersman;
    private readonly NavigationMesh? m_water;
    private readonly MapFile? m_map;
    private readonly Random m_random = Chance.Dice;
    private uint? m_lastDisturbance;
    private bool m_suppressed;
    private Boat? m_currentTarget;

    public AutoPilot(PlayerBoat boat)
    {
        m_boat = boat;
        m_map = InstanceController.Instance?.MapFile;
        m_steersman = new Steersman(InstanceController.Instance?.ShipCollider);
        if (m_map != null && !PlayedMap.IsHub)
            m_water = new NavigationMesh(m_map.Routes);
    }

    /// <summary>Raised with whether the co-pilot steers, also if that hasn't changed.</summary>
    public static ZorthEvent<bool> SteeringChanged = new();

    public Mode CurrentMode { get; private set; }

    /// <summary>Whether the player has hidden the co-pilot's button. The co-pilot is off then, since the player couldn't switch it off.</summary>
    public static bool IsCoPilotButtonHidden => ZorthPrefs.GetBool("controls.layout.copilotbutton.disabled");

    /// <summary>Whether the player's options switch the co-pilot on.</summary>
    public static bool IsCoPilotEnabledInOptions => ZorthOptions.GetBool("controls.copilot") && !IsCoPilotButtonHidden;

    /// <summary>The mode that the player's options select. Help with walls is available only with a throttle that keeps its position.</summary>
    public static Mode ModeFromOptions =>
        IsCoPilotEnabledInOptions ? Mode.CoPilot
        : ZorthOptions.GetBool("controls.autopilot") && ZorthOptions.GetBool("controls.sticky_throttle") ? Mode.AutoPilot
        : Mode.Disabled;

    public FollowTarget Follows { get; set; }

    private static uint Now => RealtimeConnection.Instance?.Frame.Id ?? 0;

    public bool IsDisturbed => m_suppressed || Now - m_lastDisturbance < DisturbedFrames;

    /// <summary>Sets the ship that the player has locked, to which the co-pilot sails. The current route is dropped.</summary>
    public void SetTarget(Boat? target)
    {
        m_currentTarget = target;
        m_steersman.Path.Reset();
    }

    public void SetMode(Mode mode)
    {
        if (mode == Mode.AutoPilot && !ZorthOptions.GetBool("controls.sticky_throttle"))
            mode = Mode.Disabled;
        CurrentMode = mode;
        if (mode != Mode.AutoPilot)
            m_steersman.CancelWallAvoidance();
        if (mode == Mode.CoPilot)
            return;
        InstanceController.ActiveJoystick?.SetTargetDirection(0, 0, Vector3.Zero);
        m_boat.SetThrottle(0, disturbAutoPilot: false);
        m_boat.SetTurning(0, disturbAutoPilot: false);
        m_steersman.CancelAction();
        m_steersman.Path.Reset();
    }

    /// <summary>Pauses the automatic steering while the player holds the stick. After the release it stays paused for a second.</summary>
    public void SetSuppressed(bool suppress)
    {
        m_suppressed = suppress;
        ApplyManualMode(true);
        m_lastDisturbance = Now;
    }

    public void DisturbAutoPilot()
    {
        ApplyManualMode(true);
        m_steersman.CancelAction();
        m_lastDisturbance = Now;
    }

    /// <summary>Sets a route to follow. Returns false if the ship is close to all of its points already.</summary>
    public bool SetPath(ReadOnlySpan<PlaneVector> points) => m_steersman.Path.SetPath(Now, m_boat.Canonical.Position.ToPlane(), points);

    /// <summary>Finds a route to a position and follows it. Returns false if there is none, or if the ship is close to it already.</summary>
    public bool SailTo(PlaneVector place) => m_steersman.Path.CalculateNavMeshPath(Now, m_boat.Canonical.Position.ToPlane(), place, m_water);

    private static void ApplyManualMode(bool manual)
    {
        if (InstanceController.ActiveJoystick is { } stick)
            stick.IsManual = manual;
        SteeringChanged.Invoke(!manual);
    }

    public void Update()
    {
        if (IsDisturbed)
        {
            m_steersman.CancelAction();
            return;
        }
        var now = Now;
        var ship = m_boat.Canonical;
        if (m_steersman.Path.IsActive)
        {
            m_boat.SetThrottle(1, disturbAutoPilot: false);
            m_steersman.FollowPath(now, ship, m_boat.Radius);
        }
        ApplyManualMode(CurrentMode != Mode.CoPilot);
        if (CurrentMode == Mode.AutoPilot)
        {
            m_steersman.AvoidWalls(now, ship, m_boat.Radius);
        }
        else if (CurrentMode == Mode.CoPilot && !m_steersman.Path.IsActive)
        {
            FindNextPath(ship.Position.ToPlane());
            if (!m_steersman.Path.IsActive)
            {
                m_boat.SetThrottle(1, disturbAutoPilot: false);
                m_steersman.AvoidWalls(now, ship, m_boat.Radius);
            }
        }
        if (m_steersman.Steer(now, ship))
        {
            m_boat.SetTurning(m_steersman.Turning ?? 0, disturbAutoPilot: false);
            var direction = m_steersman.Action?.targetDir.ToWorld(0) ?? ship.MovementVector;
            InstanceController.ActiveJoystick?.SetTargetDirection(m_steersman.Turning ?? 0, 1, direction);
        }
        else if (CurrentMode == Mode.CoPilot)
        {
            InstanceController.ActiveJoystick?.SetTargetDirection(0, 1, ship.MovementVector);
        }
    }

    private void FindNextPath(PlaneVector position)
    {
        if (m_currentTarget.IsAlive())
        {
            var target = m_currentTarget.Canonical.Position.ToPlane();
            if ((target - position).magnitude < CloseEnough || SailTo(target))
                return;
        }
        Boat? nearest = null;
        var minDistance = float.MaxValue;
        foreach (var boat in InstanceController.Instance?.Boats.Values ?? Enumerable.Empty<Boat>())
        {
            if (boat == m_boat || boat.Player.Team == m_boat.Player.Team != (Follows == FollowTarget.Friendlies) || !boat.Visible || boat.HP == 0)
                continue;
            var distance = (boat.Canonical.Position.ToPlane() - position).magnitude;
            if (distance < CloseEnough)
                return;
            if (distance < minDistance)
                (nearest, minDistance) = (boat, distance);
        }
        if (nearest != null && SailTo(nearest.Canonical.Position.ToPlane()))
            return;
        if (m_map == null)
            return;
        if (m_map.Rings is [var ring, ..] && PlayedMap.ArenaRules is { captureSpecified: true, capture: true } && SailTo(new(ring.Place.X, ring.Place.Y)))
            return;
        // The last position is never chosen.
        if (m_map.Safe.Length > 0)
        {
            var safe = m_map.Safe[m_random.Next(0, Math.Max(m_map.Safe.Length - 1, 1))];
            SailTo(new PlaneVector(safe.X, safe.Y));
        }
    }
}
