/*
 * Stop ends the emission, then OnUpdate checks the particles and destroys the object when none
 * holds it back.
 */
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Destroys an effect once its particles have ended.</summary>
public sealed class EffectBehaviour : Behaviour
{
    [Bound] private bool m_removeImmediately;
    private List<Particles>? m_particleSystems;
    private bool m_stopped;

    /// <summary>
    /// Collected once, at the first use; particle systems added later aren't noticed.
    /// </summary>
    private List<Particles> ParticleSystems => m_particleSystems ??= GetAllInChildren<Particles>(true);

    /// <summary>Emits no more particles, so that the effect ends when the existing ones have.</summary>
    public void Stop()
    {
        // OnUpdate does the destroying later, so the component must be enabled.
        Enabled = true;
        m_stopped = true;
        if (m_removeImmediately || !Object.ActiveInScene)
        {
            Object.Destroy();
            return;
        }
        foreach (var particles in ParticleSystems)
            particles.Stop();
        foreach (var collider in GetAllInChildren<Collider>(true))
            collider.Enabled = false;
    }

    protected override void OnUpdate()
    {
        foreach (var particles in ParticleSystems)
        {
            if (particles.IsAlive() && particles.IsAlive)
                return;
        }
        // An effect without particle systems gets here at its first update.
        Object.Destroy();
    }

    /// <summary>
    /// Once stopped, an effect that is disabled is destroyed at once; before that, disabling leaves
    /// it alone.
    /// </summary>
    protected override void OnDisable()
    {
        if (m_stopped)
            Object.Destroy();
    }
}
