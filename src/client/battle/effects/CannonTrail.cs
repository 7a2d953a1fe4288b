using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>The trail behind a shell: a ribbon whose points fade by their own age. What is left when the shell is removed fades where it is.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class CannonTrail : Behaviour
{
    /// <summary>A step of a point's fading: the colour that it has reached after some more seconds.</summary>
    public readonly record struct Falloff(float Time, Colour Colour)
    {
        /// <summary>Parses a text such as "0.3 #FFFFFF80".</summary>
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
            m_data.Samples.Add(new Vector4(m_projectile.VisiblePart.Transform.Position, m_projectile.Time));
        }
        else if (!m_deleting)
        {
            m_deleting = true;
            Object.Destroy(m_falloffTotal);
        }
        BuildRibbon(m_projectile.Time);
    }

    /// <summary>Builds the ribbon from the newest point to the first one that has faded.</summary>
    private void BuildRibbon(float now)
    {
        m_data.ClearGeometry();
        var samples = m_data.Samples;
        var (stage, stageStart, previousColour) = (0, 0f, m_initialColour);
        for (var i = samples.Count - 1; i >= 0 && samples.Count > 1; i--)
        {
            // The clock may be set back while it flies.
            var age = MathF.Max(now - samples[i].W, 0);
            while (stage < m_falloffs.Count - 1 && stageStart + m_falloffs[stage].Time < age)
            {
                stageStart += m_falloffs[stage].Time;
                previousColour = m_falloffs[stage++].Colour;
            }
            var colour = Colour.Mix(previousColour, m_falloffs[stage].Colour, Math.Clamp((age - stageStart) / m_falloffs[stage].Time, 0, 1));
            // The first point is transparent, so that the trail doesn't look attached to the muzzle.
            if (i == 0)
                colour = colour with { A = 0 };
            m_data.Points.Add(new Vector3(samples[i].X, samples[i].Y, samples[i].Z));
            m_data.Looks.Add((m_stripWidth * MathF.Max(1 - age / m_falloffTotal * (1 - m_taper), 0), colour));
            if (age >= m_falloffTotal)
                break;
        }
    }
}
