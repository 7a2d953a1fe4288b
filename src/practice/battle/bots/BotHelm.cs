using System.Numerics;
using Zorth.Rules.Motion;

namespace Zorth.Practice;

/// <summary>Sails a bot's ship: along routes to what is far, and in a fight to whatever place near by suits it best.</summary>
public sealed class BotHelm(Match match, Fighter me)
{
    /// <summary>How far beyond the wanted distance a target may be for the ship to fight it. From farther away the ship follows a route to it first.</summary>
    private const float FightReach = 6;

    /// <summary>Number of directions that are rated in a fight.</summary>
    private const int Directions = 12;

    /// <summary>Distance of the rated places from the ship.</summary>
    private const float StepAhead = 4;

    private readonly List<Vector2> m_route = [];
    private readonly Steersman m_steersman = new(match.Simulation.Collider);
    private float m_heading = me.Ship?.State.Orientation ?? 0;
    private float m_throttle = 1;
    private uint m_nextRoute;

    /// <summary>Forgets route and heading, for a new ship.</summary>
    public void Reset()
    {
        m_route.Clear();
        m_steersman.CancelAction();
        m_nextRoute = 0;
        if (me.Ship != null)
            m_heading = me.Ship.State.Orientation;
    }

    private PlaneVector Position => me.Ship!.State.Position.ToPlane();

    /// <summary>Chooses heading and throttle.</summary>
    /// <param name="distance">The distance that the bot wants to keep from the target.</param>
    public void Decide(Fighter? target, float distance, in BotPlan plan)
    {
        var urgent = plan.Weight > 1.5f && (plan.Place - Position).magnitude > plan.Radius;
        if (target == null || urgent || Match.Distance(me, target) > distance + FightReach)
        {
            var to = target == null || urgent ? plan.Place : target.Ship!.State.Position.ToPlane();
            if (target == null && !urgent && (plan.Place - Position).magnitude < plan.Radius)
            {
                // Nobody to fight, and the ship is where it should be: it sails in circles.
                m_heading = Maths.WrapAngle(m_heading + 0.25f);
                m_throttle = 0.6f;
                return;
            }
            FollowRoute(to);
            return;
        }
        m_route.Clear();
        Fight(target, distance, plan);
    }

    private void FollowRoute(PlaneVector to)
    {
        m_throttle = 1;
        if (match.Frame >= m_nextRoute || m_route.Count == 0)
        {
            m_nextRoute = match.Frame + 45;
            if (!match.Routes.FindRoute(new Vector2(Position.x, Position.y), new Vector2(to.x, to.y), m_route))
                m_route.Clear();
        }
        while (m_route.Count > 1 && (new PlaneVector(m_route[0].X, m_route[0].Y) - Position).magnitude < 1.5f)
            m_route.RemoveAt(0);
        var next = m_route.Count > 0 ? new PlaneVector(m_route[0].X, m_route[0].Y) : to;
        m_heading = Angle(next - Position);
    }

    private static float Angle(PlaneVector direction) => MathF.Atan2(direction.x, direction.y);

    /// <summary>Rates the places around the ship, and heads for the best.</summary>
    private void Fight(Fighter target, float distance, in BotPlan plan)
    {
        m_throttle = 1;
        var enemies = match.Enemies(me).Where(other => other.IsAfloat && match.Sees(me.Team, other)).ToList();
        var targetPosition = target.Ship!.State.Position.ToPlane();
        var fear = 1 - me.HealthShare;
        var (best, bestScore) = (m_heading, float.MinValue);
        for (var i = 0; i < Directions; i++)
        {
            var angle = i * MathF.Tau / Directions;
            var (sin, cos) = MathF.SinCos(angle);
            var place = Position + new PlaneVector(sin, cos) * StepAhead;
            var score = -MathF.Abs((place - targetPosition).magnitude - distance) * 0.8f;
            // Better if the ship needn't turn, and if it sails across the target's line of fire, where it is hard to hit.
            score += MathF.Cos(angle - me.Ship!.State.Orientation) * 1.2f;
            score += MathF.Abs(MathF.Sin(angle - Angle(targetPosition - Position))) * 0.8f;
            score -= MathF.Max((place - plan.Place).magnitude - plan.Radius, 0) * plan.Weight * 0.5f;
            if (fear > 0.45f)
                score -= enemies.Count(enemy => IsInFire(enemy, place)) * fear * 2;
            foreach (var mate in match.Fighters)
            {
                if (mate != me && mate.Team == me.Team && mate.IsAfloat && (mate.Ship!.State.Position.ToPlane() - place).magnitude < 2)
                    score -= 1.5f;
            }
            if (score > bestScore && !IsBlocked(sin, cos))
                (best, bestScore) = (angle, score);
        }
        m_heading = best;
    }

    private bool IsInFire(Fighter enemy, PlaneVector place)
    {
        var eye = enemy.Ship!.State.Position;
        return (eye.ToPlane() - place).magnitude < 16 && match.Cover.Hit(eye with { Y = 0.6f }, place.ToWorld(0.6f)) == null;
    }

    private bool IsBlocked(float sin, float cos)
    {
        if (match.Simulation.Collider is not { } walls)
            return false;
        var probe = me.Ship!.State;
        probe.Velocity = new Vector3(sin, 0, cos) * StepAhead;
        return walls.Sweep(me.Ship.Radius, probe, Frames.PerSecond, out _) != null;
    }

    /// <summary>Steers the ship for one frame, away from walls.</summary>
    public void Step()
    {
        var ship = me.Ship!;
        var frame = match.Frame;
        if (frame % 4 == 0)
            m_steersman.AvoidWalls(frame, ship.State, ship.Radius);
        var turning = m_steersman.Action != null && m_steersman.Steer(frame, ship.State)
            ? m_steersman.Turning ?? 0
            : Math.Clamp(Maths.DeltaAngle(ship.State.Orientation, m_heading) * 2.5f, -1, 1);
        ship.Steer(frame, new PlayerInput(turning, m_throttle));
    }
}
