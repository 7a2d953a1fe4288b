using System.Numerics;

namespace Zorth.Engine;

/// <summary>A component that hears of particles that cross a plane: its object's own, or those of others that meet its object.</summary>
public interface IParticlesHit
{
    void OnParticleHit(Particles particles, Vector3 point);
}
