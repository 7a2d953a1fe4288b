using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Motion;

namespace Zorth.Journeys;

// What moves: the view, the own turret, the aim's line.
public sealed partial class Lookout
{
    /// <summary>Degrees a second; no hand and no swing turns the view faster.</summary>
    private const float FastestView = 240;

    /// <summary>Seconds in which the turret comes round, and the others hear of it.</summary>
    private const double Turning = 1.5;

    /// <summary>World units a second; one that goes further was put right after a hitch, and for so many seconds the view comes after.</summary>
    private const float FastestShip = 10, ComesAfter = 3;

    private (Boat Ship, Vector3 Place, float Yaw)? m_view;
    private double m_follows;

    private void FollowMoves()
    {
        if (Camera.Main is not { } camera || InstanceController.Instance?.CurrentPlayerBoat is not { Dead: false } ship)
        {
            m_view = null;
            return;
        }
        var yaw = VectorMath.Yaw(camera.Transform.Forward);
        var (place, seconds) = (ship.Transform.Position, Journey.Loop.FrameSeconds);
        if (m_view is not { } last || last.Ship != ship || Vector3.Distance(last.Place, place) > FastestShip * seconds)
            m_follows = Now + ComesAfter;
        else if (Now > m_follows)
            CompareNearly("the view's leap, in degrees a second,", Math.Abs(MathF.IEEERemainder(yaw - last.Yaw, 360)) / seconds, 0, FastestView, -1);
        m_view = (ship, place, yaw);
        if (Aiming.Instance is not { Enabled: true } aiming || aiming.GetSelectedSkill() == null)
            return;
        // The own turret points there, for everybody.
        var aim = aiming.AimingPosCurrent - ship.Transform.Position;
        var heading = MathF.Atan2(aim.X, aim.Z);
        float Off(float turret) => Math.Abs(Maths.WrapAngle(turret - heading)) * 180 / MathF.PI;
        CompareNearly("the own turret, off by degrees", Off(ship.Predicted.TurretOrientation), 0, 15, Turning);
        CompareNearly("the own turret as others see it, off by degrees", Off(Me.Ship!.State.TurretOrientation), 0, 25, Turning);
        if (aiming.Trajectory is { Count: > 2 } line)
            CompareNearly("the aim's line below the water, by", Math.Min(0, line.Take(line.Count - 1).Min(point => point.Y)), 0, 0.3, 0.3);
    }
}
