using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Pulls particles to its position, the harder the nearer and the older they are.</summary>
public sealed class ParticleAttractor : Behaviour
{
    /// <summary>The force is given for frames of this length, in seconds.</summary>
    private const float UsualFrame = 1f / 60;

    [Bound] private AnimationCurve m_forceOverLifetime = AnimationCurve.Parse("0:0 1:1 linear");
    [Bound] private float m_forceMultiplier = 3_500_000;
    [Bound] private float m_exponent = 3;
    private readonly List<Particles> m_particleSystems = [];

    public void AddParticleSystem(Particles system) => m_particleSystems.Add(system);

    protected override void OnLateUpdate()
    {
        m_particleSystems.RemoveAll(system => !system.IsAlive() || !system.IsAlive);
        var target = Transform.Position;
        var frames = GameTime.Delta / UsualFrame;
        // On a canvas distances count in its units, so that the pull is the same on every screen.
        var unit = GetInParents<Canvas>()?.PixelsPerUnit ?? 1;
        foreach (var system in m_particleSystems)
        {
            foreach (ref var particle in system.Live)
            {
                var way = (target - particle.Position) / unit;
                var distance = way.Length();
                if (distance <= 0.00001f)
                    continue;
                var force = MathF.Pow(m_forceOverLifetime.At(particle.Age).X, m_exponent) * m_forceMultiplier;
                particle.Velocity += way / distance * (force / (distance * distance) * frames * unit);
            }
        }
    }
}
