using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>
/// A spectator's free camera, for pictures of a battle without its controls. Drags on the left half of the screen move it, those on the right half turn it.
/// A press in the lower left corner lets it orbit the next ship, one in the upper left corner fly freely again. A gamepad can do all that too.
/// </summary>
[UpdateOrder(UpdateOrders.ShipCameras)]
public sealed partial class FlightMode : CameraController
{
    private const string Name = "Capture Mode";
    private const float MinHeightAboveWaves = 0.25f;

    [Bound] private float m_sensitivity = 0.02f;
    [Bound] private float m_deadZoneRadius = 5;
    [Bound] private float m_steeringSensitivity = 25;
    [Bound] private float m_positionSmoothTime = 0.3f;
    [Bound] private float m_lookAtSmoothTime = 0.3f;
    [Bound] private float m_collisionSmoothTime;

    private Sticks? m_sticks;
    private Boat? m_currentTarget;
    private Vector3 m_oldPos;
    private Vector2 m_moveStartPos, m_rotateStartPos, m_movePos, m_rotatePos;
    private float m_oldPositionSmoothTime, m_oldLookAtSmoothTime, m_oldCollisionSmoothTime;
    private float m_waveOffsetLookAt, m_waveOffsetPosition;
    private ObserverCameraController? m_observer;

    /// <summary>The ship that is orbited; null in free flight.</summary>
    public Boat? Target => m_currentTarget;

    /// <summary>Sits on the screen's background and passes its pointer events on to the camera.</summary>
    private sealed class Sticks : Behaviour, IPointerPress, IPointerRelease, IDrag
    {
        public FlightMode Owner = null!;

        public void OnPointerPress(PointerEvent e) => Owner.OnPointerDown(e.Position);

        public void OnPointerRelease(PointerEvent e) => Owner.OnPointerUp(e.Position);

        public void OnDrag(PointerEvent e) => Owner.OnDrag(e.Position);
    }

    protected override void OnCreate()
    {
        DebugMenu.AddToggle(this, Name, false, EnableFlightMode);
        Object.Active = false;
    }

    public void EnableFlightMode(bool value)
    {
        Object.Active = value;
        // The mode can also be switched by a key, of which the menu doesn't know.
        DebugMenu.SetToggled(Name, value);
        if (InstanceController.Instance?.CurrentPlayerBoat is { } boat)
        {
            boat.Get<SailCameraController>()?.Enabled = !value;
            boat.GetInChildren<OffsetAiming>(true)?.Enabled = !value;
        }
        CombatHUD.Instance?.Object.Active = !value;
        SimpleCamera.Instance?.EnableWallCollisions = !value;
        SubdivisionWater.Instance?.SetCaptureQuality(value);
    }

    public override void Enable()
    {
        if (ObserverCameraController.Current is { } observer)
        {
            m_observer = observer;
            observer.StopAllRoutines();
            observer.Enabled = false;
        }
        base.Enable();
        if (SimpleCamera.Instance is { } rig)
        {
            (m_oldPositionSmoothTime, m_oldLookAtSmoothTime, m_oldCollisionSmoothTime) = (rig.PositionSmoothTime, rig.LookAtSmoothTime, rig.CollisionSmoothTime);
            (rig.PositionSmoothTime, rig.LookAtSmoothTime, rig.CollisionSmoothTime) = (m_positionSmoothTime, m_lookAtSmoothTime, m_collisionSmoothTime);
            (PositionTarget, LookAtTarget) = (rig.PositionCurrent, rig.LookAtCurrent);
        }
        m_usesPad = Input.HasGamepad;
        m_sticks = Scenes.FindTagged("Backplane")?.AddComponent<Sticks>(sticks => sticks.Owner = this);
    }

    public override void Disable()
    {
        base.Disable();
        if (SimpleCamera.Instance is { } rig)
            (rig.PositionSmoothTime, rig.LookAtSmoothTime, rig.CollisionSmoothTime) = (m_oldPositionSmoothTime, m_oldLookAtSmoothTime, m_oldCollisionSmoothTime);
        if (m_sticks.IsAlive())
            m_sticks.Destroy();
        m_sticks = null;
        if (!m_observer.IsAlive())
            return;
        // The next ship is found from the one that is watched now.
        m_observer.Enabled = true;
        m_observer = null;
        ObservedShips.Change(ObservedShips.Direction.Next, false);
    }

    public void OnPointerDown(Vector2 at)
    {
        var (width, height) = (Device.ScreenWidth, Device.ScreenHeight);
        if (at.X < width / 2f)
            m_moveStartPos = at;
        else
            m_rotateStartPos = at;
        var (cornerWidth, cornerHeight) = ((int)width / 15, (int)height / 10);
        if (at.X >= cornerWidth)
            return;
        if (at.Y < cornerHeight)
        {
            FollowNext();
        }
        else if (at.Y > height - cornerHeight)
        {
            StopFollowing();
        }
    }

    private void StopFollowing()
    {
        m_currentTarget = null;
        ResetDistance();
    }

    public void OnPointerUp(Vector2 at)
    {
        if (at.X < Device.ScreenWidth / 2f)
            m_movePos = Vector2.Zero;
        else
            m_rotatePos = Vector2.Zero;
    }

    public void OnDrag(Vector2 at)
    {
        if (at.X < Device.ScreenWidth / 2f)
            m_movePos = at - m_moveStartPos;
        else
            m_rotatePos = at - m_rotateStartPos;
    }

    private void FollowNext()
    {
        if ((Aiming.Instance is { } aiming
                ? aiming.GetTargeting().FindTarget(Targeting.Direction.Right, m_currentTarget, onlySameTeam: false, visibleInScreen: false)
                : FindNextBoat(m_currentTarget, true)) is not { } next)
            return;
        m_currentTarget = next;
        m_oldPos = next.Transform.Position;
    }

    /// <summary>Moves the point that the camera looks at to two units in front of it, without turning the camera.</summary>
    public void ResetDistance() => LookAtTarget = PositionTarget + VectorMath.NormalizeOrZero(LookAtTarget - PositionTarget) * 2;

    /// <summary>The ship after the current one among those that can be watched, and the first one after the last. Null if the current one isn't among them.</summary>
    public static Boat? FindNextBoat(Boat? current, bool allowEnemies)
    {
        var candidates = (InstanceController.Instance?.Players.Values ?? Enumerable.Empty<InstanceController.Player>())
            .Where(player => player.ActiveBoat != null && (allowEnemies || player.Team == PlayedMap.PlayerTeam))
            .Where(player => player.ID == PlayedMap.PlayerID || !player.ActiveBoat!.Dead || player.ActiveBoat.Get<ObserverCameraController>() == ObserverCameraController.Current)
            .Select(player => player.ActiveBoat!).ToList();
        if (current == null || candidates.Count == 0)
            return candidates.FirstOrDefault();
        var at = candidates.IndexOf(current);
        return at < 0 ? null : candidates[(at + 1) % candidates.Count];
    }

    /// <summary>The speed for a stick's deflection; 0 within the dead zone.</summary>
    private float SpeedFor(float stick)
    {
        var (least, speed) = m_usesPad ? (PadDeadZone, m_padSpeed) : (m_deadZoneRadius, m_sensitivity);
        return MathF.Abs(stick) > least ? MathF.CopySign((MathF.Abs(stick) - least) * speed, stick) : 0;
    }

    protected override void OnUpdate()
    {
        if (SimpleCamera.Instance?.Camera is not { } camera)
            return;
        if (m_usesPad)
            ReadPad();
        var (move, rotate) = (new Vector2(SpeedFor(m_movePos.X), SpeedFor(m_movePos.Y)) * GameTime.Delta,
            new Vector2(SpeedFor(m_rotatePos.X), SpeedFor(m_rotatePos.Y)) * GameTime.Delta * m_steeringSensitivity);
        if (m_isInverted)
            rotate.Y = -rotate.Y;
        var (forward, right) = (camera.Transform.Forward, camera.Transform.Right);
        if (m_currentTarget.IsAlive())
        {
            Orbit(m_currentTarget, move, rotate, forward, right);
        }
        else
        {
            var way = LookAtTarget - PositionTarget;
            PositionTarget += (m_usesPad && m_staysLevel ? VectorMath.NormalizeOrZero(VectorMath.Flat(forward)) : forward) * move.Y + right * move.X;
            way = VectorMath.Rotate(VectorMath.Rotate(way, -rotate.Y, right), rotate.X, Vector3.UnitY);
            LookAtTarget = PositionTarget + LeanWithWave(way, forward, right);
        }
        StayAboveWaves();
    }

    private void Orbit(Boat ship, Vector2 move, Vector2 rotate, Vector3 forward, Vector3 right)
    {
        LookAtTarget = (ship.MeshRoot ?? ship.Object).Transform.Position + new Vector3(0, 0.8f, 0);
        var way = LookAtTarget - PositionTarget - (m_staysLevel ? VectorMath.NormalizeOrZero(VectorMath.Flat(forward)) : forward) * move.Y;
        way = VectorMath.Rotate(way, -m_steeringSensitivity * move.X, Vector3.UnitY);
        way = VectorMath.Rotate(VectorMath.Rotate(way, -rotate.Y, right), -rotate.X, Vector3.UnitY);
        PositionTarget = LookAtTarget - way;
        // The camera follows the ship's movement, but not the jump when the ship comes back elsewhere.
        var place = (m_staysLevel ? ship.Object : ship.MeshRoot ?? ship.Object).Transform.Position;
        if (Vector3.DistanceSquared(place, m_oldPos) < 5 * GameTime.Delta)
            PositionTarget += place - m_oldPos;
        m_oldPos = place;
    }

    private void StayAboveWaves()
    {
        m_waveOffsetLookAt /= 2;
        m_waveOffsetPosition /= 2;
        if (SubdivisionWater.Instance is { } water)
        {
            var low = water.Height(PositionTarget.X, PositionTarget.Z) + MinHeightAboveWaves;
            if (PositionTarget.Y < low)
                m_waveOffsetPosition = low - PositionTarget.Y;
            low = water.Height(LookAtTarget.X, LookAtTarget.Z) + MinHeightAboveWaves;
            if (LookAtTarget.Y < low)
                m_waveOffsetLookAt = low - LookAtTarget.Y;
        }
        LookAtTarget += new Vector3(0, m_waveOffsetLookAt, 0);
        PositionTarget += new Vector3(0, m_waveOffsetLookAt + m_waveOffsetPosition, 0);
    }
}
