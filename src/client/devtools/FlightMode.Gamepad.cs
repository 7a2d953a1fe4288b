using System.Numerics;
using Zorth.Battle;
using Zorth.Engine;

namespace Zorth.DevTools;

// A gamepad flies it as well: its sticks do what the halves of the screen do, its triggers lower and lift it.
public sealed partial class FlightMode
{
    private const float PadDeadZone = 0.01f, SlowestPad = 0.5f, FastestPad = 10, SmoothStep = 0.1f;

    /// <summary>The share of a wave's slope that a leaning camera takes on in a second.</summary>
    private const float Lean = 0.2f;

    /// <summary>As the engine numbers them.</summary>
    private enum Pad
    {
        Y = 5,
        B = 6,
        A = 7,
        X = 8,
        BumperLeft = 9,
        TriggerLeft = 10,
        BumperRight = 11,
        TriggerRight = 12,
        Back = 13,
        Forward = 15,
        StickRight = 17,
    }

    private bool m_usesPad, m_isInverted, m_leans, m_staysLevel = true;
    private float m_padSpeed = 3;

    private static bool WasPressed(Pad button) => Input.PadWasPressed((int)button);

    private static float Step(Pad less, Pad more, float by) => (WasPressed(more) ? by : 0) - (WasPressed(less) ? by : 0);

    private void ReadPad()
    {
        (m_movePos, m_rotatePos) = (Input.LeftStick, Input.RightStick);
        var height = (Input.PadButton((int)Pad.TriggerRight) ? 1 : 0) - (Input.PadButton((int)Pad.TriggerLeft) ? 1 : 0);
        var rise = new Vector3(0, height * GameTime.Delta * m_padSpeed, 0);
        PositionTarget += rise;
        LookAtTarget += rise;
        if (WasPressed(Pad.A))
            FollowNext();
        if (WasPressed(Pad.B))
            LetGo();
        m_leans ^= WasPressed(Pad.Y);
        m_staysLevel ^= WasPressed(Pad.X);
        m_isInverted ^= WasPressed(Pad.StickRight);
        m_padSpeed = Math.Clamp(m_padSpeed + Step(Pad.Back, Pad.Forward, 0.5f), SlowestPad, FastestPad);
        var smoother = Step(Pad.BumperLeft, Pad.BumperRight, SmoothStep);
        if (smoother == 0 || SimpleCamera.Instance is not { } rig)
            return;
        rig.PositionSmoothTime = m_positionSmoothTime = Math.Clamp(m_positionSmoothTime + smoother, 0, 1);
        rig.LookAtSmoothTime = m_lookAtSmoothTime = Math.Clamp(m_lookAtSmoothTime + smoother, 0, 1);
    }

    /// <summary>The view rolls and pitches a little with the wave below.</summary>
    private Vector3 LeanWithWave(Vector3 way, Vector3 forward, Vector3 right)
    {
        if (!m_leans || SubdivisionWater.Instance is not { } water)
        {
            CameraUp = Vector3.UnitY;
            return way;
        }
        var slope = water.NormalAndHeight(PositionTarget.X, PositionTarget.Z);
        var normal = new Vector3(slope.X, slope.Y, slope.Z);
        var angle = Turns.Between(normal - right * Vector3.Dot(normal, right), Vector3.UnitY) * Lean * GameTime.Delta;
        CameraUp = Turns.Direction(normal with { Y = 5 * normal.Y });
        return Turns.About(way, Vector3.Dot(normal, forward) < 0 ? -angle : angle, right);
    }
}
