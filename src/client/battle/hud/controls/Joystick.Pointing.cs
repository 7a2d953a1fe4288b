using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Hud;

// The mode in which the stick points to where the ship should go, relative to the camera.
public sealed partial class Joystick
{
    /// <summary>The rudder is turned fully if the direction differs from the ship's by at least so many degrees.</summary>
    private const float FullRudderAngle = 20;

    private bool m_dragging, m_reversingEnabled;

    /// <summary>Whether the stick is steering the ship. An idle stick doesn't override others, such as the co-pilot.</summary>
    private bool m_steers;

    /// <summary>The size in degrees of the sector behind the ship in which the stick makes it go backwards.</summary>
    private float m_reversingAngle;
    private Direction m_direction, m_oldDirection;
    private Vector2 m_oldJoystickDirection;
    private Vector3 m_oldCameraForward = Vector3.UnitZ;

    private static Vector3 CameraForward => VectorMath.Flat(SimpleCamera.Instance?.Camera?.Transform.Forward ?? Vector3.UnitZ);

    private float RestDistance => m_deadZoneSR.X * m_maxDistance;

    /// <summary>The direction in the world to which the stick points.</summary>
    private Vector3 PointedDirection => VectorMath.Rotate(CameraForward, MathF.Atan2(m_position.X, m_position.Y) * 180 / MathF.PI, Vector3.UnitY);

    private void Point(Vector2 point)
    {
        SetPosition(Limit(point, m_maxDistance), false);
        if (point.Length() < RestDistance)
        {
            m_direction = Direction.NONE;
            return;
        }
        if (m_direction == Direction.NONE)
        {
            m_dragging = true;
            m_direction = ChooseDirection();
        }
        m_oldJoystickDirection = m_position;
    }

    private Direction ChooseDirection()
    {
        if (m_oldJoystickDirection == Vector2.Zero)
        {
            var off = Ship is { } ship ? VectorMath.AngleBetween(VectorMath.Flat(ship.Transform.Forward), PointedDirection) : 0;
            return off >= 180 - m_reversingAngle / 2 ? Direction.BACKWARD : Direction.FORWARD;
        }
        var turned = VectorMath.AngleBetween(new Vector3(m_oldJoystickDirection, 0), new Vector3(m_position, 0));
        if (turned <= (360 - m_reversingAngle) / 2)
            return m_oldDirection;
        return m_oldDirection == Direction.FORWARD ? Direction.BACKWARD : Direction.FORWARD;
    }

    private void ReleasePointing(Vector2 point)
    {
        m_dragging = false;
        SetPosition(m_sticky && point.Length() >= RestDistance ? Limit(point, m_maxDistance) : Vector2.Zero, false);
        if (m_position != Vector2.Zero)
            return;
        m_direction = m_oldDirection = Direction.NONE;
        m_oldJoystickDirection = Vector2.Zero;
    }

    private void SteerToPointedDirection(PlayerBoat ship)
    {
        var camera = CameraForward;
        var turned = VectorMath.AngleBetween(m_oldCameraForward, camera);
        if (!m_dragging && turned > 0)
        {
            // The stick keeps pointing in the same direction of the world while the camera turns.
            var (sin, cos) = MathF.SinCos((camera.X * m_oldCameraForward.Z - camera.Z * m_oldCameraForward.X >= 0 ? turned : -turned) * MathF.PI / 180);
            SetPosition(new Vector2(m_position.X * cos - m_position.Y * sin, m_position.X * sin + m_position.Y * cos), Vector2.Distance(Shown, m_position) > 0.01f);
        }
        m_oldCameraForward = camera;

        var sector = VectorMath.Yaw(camera) - VectorMath.Yaw(ship.Transform.Forward) + m_reversingAngle / 2;
        Turn(m_reversingSector.Object, sector);
        if (!m_reversingEnabled)
            Turn(m_arrows, -sector);

        var isIdle = m_position.Length() < RestDistance;
        if (!IsManual || isIdle && !m_dragging && !m_steers)
            return;
        m_steers = !isIdle;
        var (throttle, turning) = isIdle ? default : ThrottleAndTurning(ship);
        if (throttle != 0)
            m_oldDirection = throttle > 0 ? Direction.FORWARD : Direction.BACKWARD;
        Steer(throttle, MathF.Abs(turning) < 0.05f ? 0 : turning, m_dragging);
    }

    private (float Throttle, float Turning) ThrottleAndTurning(PlayerBoat ship)
    {
        if (m_direction == Direction.NONE)
            return default;
        var to = PointedDirection;
        var bow = (ship.MeshRoot ?? ship.Object).Transform.Forward;
        var side = bow.X * to.Z - bow.Z * to.X < 0 ? -1 : 1;
        var ahead = m_direction == Direction.FORWARD ? 1 : -1;
        var off = VectorMath.AngleBetween(VectorMath.Flat(ship.Transform.Forward) * ahead, to);
        var past = (off - 90) / 90 - 0.1f;
        var power = past < 0 ? 1 : 1 - MathF.Min(past, 1);
        return (ahead * power * m_position.Length() / m_maxDistance, -ahead * side * Math.Clamp(off / FullRudderAngle, 0, 1));
    }
}
