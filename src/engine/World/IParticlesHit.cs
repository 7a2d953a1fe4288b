using System.Numerics;

namespace Zorth.Engine;

/// <summary>Implemented by components that are told when particles hit a plane: those of their own object, or those of others that hit their object.</summary>
public interface IParticlesHit
{
    void OnParticleHit(Particles particles, Vector3 point);
}
