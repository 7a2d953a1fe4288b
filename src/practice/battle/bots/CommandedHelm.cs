using Zorth.Rules.Motion;

namespace Zorth.Practice;

/// <summary>Sails a ship to the places that the client names; between two orders it lies where it is.</summary>
public sealed class CommandedHelm(Match match, Fighter me)
{
    /// <summary>Distance at which the ship has arrived. The client counts an arrival itself, from farther away; this is for one that it has missed.</summary>
    private const float ArrivalDistance = 0.9f;

    /// <summary>Speed below which a ship without orders is held in its place, or the waves would carry it off in time.</summary>
    private const float RestSpeed = 0.25f;

    private readonly Steersman m_steersman = new(match.Sea.Collider);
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
        var way = target - ship.State.Position.ToPlane();
        if (way.magnitude < ArrivalDistance)
        {
            m_target = null;
            Arrived?.Invoke();
        }
        var off = Maths.DeltaAngle(ship.State.Orientation, MathF.Atan2(way.x, way.y));
        if (match.Frame % 4 == 0)
            m_steersman.AvoidWalls(match.Frame, ship.State, ship.Radius);
        var turning = m_steersman.Action != null && m_steersman.Steer(match.Frame, ship.State) ? m_steersman.Turning ?? 0 : Math.Clamp(off * 2.5f, -1, 1);
        // At full speed it would go round and round a place that lies beside it.
        Sail(turning, MathF.Abs(off) > 1 && way.magnitude < 6 ? 0.4f : 1);
    }

    private void Sail(float turning, float throttle)
    {
        me.Ship!.Steer(match.Frame, new PlayerInput(turning, throttle));
        me.Ship.Step(match.Sea);
    }
}
