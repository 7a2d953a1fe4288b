/*
 * Turns the gamepad's state into the fields that the free camera works with. OnUpdate calls
 * ReadPad first when a gamepad is in use, then scales the sticks through SpeedFor, and in free
 * flight passes the new viewing direction through LeanWithWave before it sets LookAtTarget. Speed,
 * smoothing and switches persist between frames, since button presses change them step by step.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

// Control by a gamepad: its sticks do what the halves of the screen do, its triggers lower and lift the camera.
public sealed partial class FlightMode
{
    private const float PadDeadZone = 0.01f, SlowestPad = 0.5f, FastestPad = 10, SmoothStep = 0.1f;

    /// <summary>The share of a wave's slope that a leaning camera takes on in a second.</summary>
    private const float Lean = 0.2f;

    private bool m_usesPad, m_isInverted, m_leans, m_staysLevel = true;
    /// <summary>
    /// With 3, a stick at 0.51 moves the camera by (0.51 - 0.01) * 3 = 1.5 units a second.
    /// </summary>
    private float m_padSpeed = 3;

    private static float Step(PadButton less, PadButton more, float by) => (Input.PadWasPressed(more) ? by : 0) - (Input.PadWasPressed(less) ? by : 0);

    private void ReadPad()
    {
        (m_movePos, m_rotatePos) = (Input.LeftStick, Input.RightStick);
        var height = (Input.IsDown(PadButton.TriggerRight) ? 1 : 0) - (Input.IsDown(PadButton.TriggerLeft) ? 1 : 0);
        var rise = new Vector3(0, height * GameTime.Delta * m_padSpeed, 0);
        PositionTarget += rise;
        LookAtTarget += rise;
        if (Input.PadWasPressed(PadButton.A))
            FollowNext();
        if (Input.PadWasPressed(PadButton.B))
            StopFollowing();
        m_leans ^= Input.PadWasPressed(PadButton.Y);
        m_staysLevel ^= Input.PadWasPressed(PadButton.X);
        m_isInverted ^= Input.PadWasPressed(PadButton.StickRight);
        m_padSpeed = Math.Clamp(m_padSpeed + Step(PadButton.Back, PadButton.Forward, 0.5f), SlowestPad, FastestPad);
        var smoother = Step(PadButton.BumperLeft, PadButton.BumperRight, SmoothStep);
        if (smoother == 0 || SimpleCamera.Instance is not { } rig)
            return;
        // Written to the rig for now and to the field for the next Enable, which copies the fields
        // to the rig.
        rig.PositionSmoothTime = m_positionSmoothTime = Math.Clamp(m_positionSmoothTime + smoother, 0, 1);
        rig.LookAtSmoothTime = m_lookAtSmoothTime = Math.Clamp(m_lookAtSmoothTime + smoother, 0, 1);
    }

    /// <summary>Tilts the view a little with the wave below the camera.</summary>
    private Vector3 LeanWithWave(Vector3 way, Vector3 forward, Vector3 right)
    {
        if (!m_leans || SubdivisionWater.Instance is not { } water)
        {
            CameraUp = Vector3.UnitY;
            return way;
        }
        var slope = water.NormalAndHeight(PositionTarget.X, PositionTarget.Z);
        var normal = new Vector3(slope.X, slope.Y, slope.Z);
        // Without its part along right, the normal shows just the slope along the view; a slope of
        // 10 degrees turns the view by 2 degrees a second.
        var angle = VectorMath.AngleBetween(normal - right * Vector3.Dot(normal, right), Vector3.UnitY) * Lean * GameTime.Delta;
        // Five times the height flattens the tilt: a normal of (0.5, 1, 0) leans the camera by
        // about 6 degrees instead of 27.
        CameraUp = VectorMath.NormalizeOrZero(normal with { Y = 5 * normal.Y });
        return VectorMath.Rotate(way, Vector3.Dot(normal, forward) < 0 ? -angle : angle, right);
    }
}
