using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Lets a ship's hull float on the waves: it moves up and down, rises a little at speed, and tilts. The ship's own position stays at height 0.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class WaterSurfaceFollower : Behaviour
{
    private const float MaxStep = 1 / 30f;

    /// <summary>The share of the hull's depth that is used to compute its buoyancy.</summary>
    private const float HullFraction = 0.75f;

    [Bound] private float m_gravity = -4;
    [Bound] private float m_buoyancy = 4;

    private Boat m_boat = null!;
    private BoatPivots? m_pivots;
    private SceneObject? m_hull;
    private Vector3 m_normal = Vector3.UnitY, m_normalTarget = Vector3.UnitY, m_normalVelocity;
    private float m_speed, m_oldWaterHeight;

    /// <summary>Another object that is moved to the hull's position.</summary>
    public SceneObject? ExtraTarget;

    /// <summary>Whether to compute the exact height of the waves instead of interpolating it in a grid.</summary>
    [Bound] public bool UseAccurateWater;

    /// <summary>The water's normal under the hull, not smoothed.</summary>
    public Vector3 Normal => m_normalTarget;

    protected override void OnCreate() => m_boat = Require<Boat>();

    protected override void OnEnable() => m_hull = null;

    /// <summary>Puts a hull that is new or was hidden onto the water at once.</summary>
    private void Settle(SceneObject hull, SubdivisionWater water)
    {
        m_hull = hull;
        m_pivots = hull.GetInChildren<BoatPivots>(true);
        var place = hull.Transform.Position;
        var under = water.NormalAndHeight(place.X, place.Z);
        m_normal = m_normalTarget = new Vector3(under.X, under.Y, under.Z);
        m_normalVelocity = Vector3.Zero;
        m_oldWaterHeight = under.W;
        m_speed = 0;
        hull.Transform.Position = place with { Y = under.W };
    }

    protected override void OnUpdate()
    {
        if (m_boat.MeshRoot is not { } hull || SubdivisionWater.Instance is not { } water || GameTime.Delta <= 0)
            return;
        if (hull != m_hull)
            Settle(hull, water);
        var place = hull.Transform.Position;
        var under = UseAccurateWater ? water.NormalAndHeightAccurate(place.X, place.Z) : water.NormalAndHeight(place.X, place.Z);
        var height = under.W;
        m_normalTarget = new Vector3(under.X, under.Y, under.Z);
        var waveSpeed = (height - m_oldWaterHeight) / GameTime.Delta;
        m_oldWaterHeight = height;

        var depth = MathF.Max(HullFraction * m_boat.Bottom, 0.01f);
        var (ride, deepest) = m_pivots?.High is { } high ? (high.LocalPosition.Y + depth, high.LocalPosition.Y) : (depth, 0.1f * depth);
        ride *= MathF.Min(m_boat.Canonical.Velocity.Length() / 2, 0.1f);

        var immersion = 0f;
        var y = place.Y;
        for (var left = GameTime.Delta; left > 0; left -= MaxStep)
        {
            var step = MathF.Min(left, MaxStep);
            immersion = MathF.Max((height - (y - depth) + ride) / depth, 0);
            if (m_speed < 0)
                m_speed *= MathF.Pow(1 - MathF.Min(-m_speed * immersion, 0.99995f), 50 * step * immersion);
            m_speed += step * (immersion * m_buoyancy + m_gravity);
            y += step * (m_speed + 0.75f * waveSpeed);
            if (height - y > deepest)
            {
                y = height - deepest;
                m_speed = MathF.Max(m_speed, m_gravity / 2);
            }
        }
        hull.Transform.Position = place with { Y = y };
        if (ExtraTarget != null)
            ExtraTarget.Transform.Position = place with { Y = y };

        // A hull in the air keeps its tilt.
        var smoothTime = immersion < 0.02f ? 5 : 0.1f / MathF.Min(immersion, 1);
        m_normal = Approach(m_normal, m_normalTarget, ref m_normalVelocity, smoothTime, GameTime.Delta);
        var up = hull.Parent == null ? m_normal : hull.Parent.Transform.DirectionToLocal(m_normal);
        hull.Transform.LocalRotation = SceneExtensions.TurnUpTo(Vector3.Normalize(up));
    }

    /// <summary>Moves a vector smoothly towards another one, without overshooting.</summary>
    private static Vector3 Approach(Vector3 from, Vector3 to, ref Vector3 velocity, float smoothTime, float seconds)
    {
        var omega = 2 / smoothTime;
        var x = omega * seconds;
        var decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        var change = from - to;
        var push = (velocity + omega * change) * seconds;
        velocity = (velocity - omega * push) * decay;
        return to + (change + push) * decay;
    }
}
