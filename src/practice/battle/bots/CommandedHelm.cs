using Zorth.Rules.Motion;

namespace Zorth.Practice;

/// <summary>Sails a ship to the places that the client orders, and holds it where it is between two orders.</summary>
public sealed class CommandedHelm(Match match, Fighter me)
{
    /// <summary>Distance from the target at which the ship has arrived. The client notices most arrivals itself, from farther away.</summary>
    private const float ArrivalDistance = 0.9f;

    /// <summary>Speed below which a ship without orders is held in its place: else the waves would slowly carry it away.</summary>
    private const float RestSpeed = 0.25f;

    private readonly Steersman m_steersman = new(match.Simulation.Collider);
    private PlaneVector? m_target;
    private bool m_isPaused;

    /// <summary>Raised when the ship is where it was sent.</summary>
    public event Action? Arrived;

    public void GoTo(PlaneVector target) => m_target = target;

    /// <summary>Stops the ship, or lets it go on to its target.</summary>
    public void SetPaused(bool isPaused) => m_isPaused = isPaused;

    public void Step()
    {
        var ship = me.Ship!;
        var speed = ship.State.Velocity.ToPlane().magnitude;
        if (m_target is not { } target || m_isPaused)
        {
            if (speed < RestSpeed)
            {
                ship.Place(ship.State.Position, ship.State.Orientation, match.Frame + 1);
                return;
            }
            Sail(0, 0);
            return;
        }
        var direction = target - ship.State.Position.ToPlane();
        if (direction.magnitude < ArrivalDistance)
        {
            m_target = null;
            Arrived?.Invoke();
        }
        var angle = Maths.DeltaAngle(ship.State.Orientation, MathF.Atan2(direction.x, direction.y));
        if (match.Frame % 4 == 0)
            m_steersman.AvoidWalls(match.Frame, ship.State, ship.Radius);
        var turning = m_steersman.Action != null && m_steersman.Steer(match.Frame, ship.State) ? m_steersman.Turning ?? 0 : Math.Clamp(angle * 2.5f, -1, 1);
        // At full speed the ship would circle around a place that lies beside it, and never arrive.
        Sail(turning, MathF.Abs(angle) > 1 && direction.magnitude < 6 ? 0.4f : 1);
    }

    private void Sail(float turning, float throttle)
    {
        me.Ship!.Steer(match.Frame, new PlayerInput(turning, throttle));
        me.Ship.Step(match.Simulation);
    }
}
