/*
 * Lists the particles below its object once, on enabling, and checks that list in each late
 * update; particles added later are not waited for.
 */
namespace Zorth.Engine;

/// <summary>Destroys its object after some seconds, when all particles below it have ended.</summary>
public sealed class EndsWithParticles : Behaviour
{
    [Bound] private float m_seconds;
    private double m_start;
    private List<Particles> m_particles = [];

    protected internal override void OnEnable()
    {
        m_start = GameTime.Time;
        m_particles = GetAllInChildren<Particles>(true);
    }

    protected internal override void OnLateUpdate()
    {
        // This is a minimum wait; with no particles the object goes as soon as it is over.
        if (GameTime.Time - m_start < m_seconds)
            return;
        foreach (var particles in m_particles)
        {
            if (particles.IsAlive() && particles.IsAlive)
                return;
        }
        Object.Destroy();
    }
}
