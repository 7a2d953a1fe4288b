using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>The ribbon behind a shell. Each point of it ages by itself; what is there when the shell has gone fades where it lies.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class CannonTrail : Behaviour
{
    /// <summary>After so many more seconds a point has this colour.</summary>
    public readonly record struct Falloff(float Time, Colour Colour)
    {
        /// <summary>"0.3 #FFFFFF80"</summary>
        public static Falloff Parse(string text)
        {
            var key = ColourKey.Parse(text);
            return new Falloff(key.At, key.Colour);
        }
    }

    [Bound] private Projectile m_projectile = null!;

    /// <summary>Full width of a new point.</summary>
    [Bound] private float m_stripWidth = 1;
    [Bound] private Colour m_initialColour = Colour.White;

    /// <summary>The share of its width that a point has at its end.</summary>
    [Bound] private float m_taper = 1;
    [Bound] private List<Falloff> m_falloffs = [];
    private CannonTrailData m_data = null!;
    private float m_falloffTotal;
    private bool m_deleting;

    internal IReadOnlyList<(float Width, Colour Colour)> Drawn => m_data.Looks;

    protected override void OnCreate()
    {
        m_data = CannonTrailPool.Alloc();
        m_falloffTotal = m_falloffs.Sum(f => f.Time);
        var line = Require<LineRenderer>();
        (line.Points, line.Looks) = (m_data.Points, m_data.Looks);
    }

    protected override void OnDestroy() => CannonTrailPool.Release(m_data);

    protected override void OnLateUpdate()
    {
        if (!m_projectile.HasBeenRemoved)
        {
            m_data.Samples.Add(new Vector4(m_projectile.Visible.Transform.Position, m_projectile.Time));
        }
        else if (!m_deleting)
        {
            m_deleting = true;
            Object.Destroy(m_falloffTotal);
        }
        Lay(m_projectile.Time);
    }

    /// <summary>From the newest point to the first that has ended.</summary>
    private void Lay(float now)
    {
        m_data.ClearGeometry();
        var samples = m_data.Samples;
        var (stage, begun, before) = (0, 0f, m_initialColour);
        for (var i = samples.Count - 1; i >= 0 && samples.Count > 1; i--)
        {
            // The clock may be set back while it flies.
            var age = MathF.Max(now - samples[i].W, 0);
            while (stage < m_falloffs.Count - 1 && begun + m_falloffs[stage].Time < age)
            {
                begun += m_falloffs[stage].Time;
                before = m_falloffs[stage++].Colour;
            }
            var colour = Colour.Mix(before, m_falloffs[stage].Colour, Math.Clamp((age - begun) / m_falloffs[stage].Time, 0, 1));
            // Nothing at the muzzle, so that the shell doesn't hang on it.
            if (i == 0)
                colour = colour with { A = 0 };
            m_data.Points.Add(new Vector3(samples[i].X, samples[i].Y, samples[i].Z));
            m_data.Looks.Add((m_stripWidth * MathF.Max(1 - age / m_falloffTotal * (1 - m_taper), 0), colour));
            if (age >= m_falloffTotal)
                break;
        }
    }
}
