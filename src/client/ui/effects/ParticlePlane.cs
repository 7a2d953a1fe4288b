using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets a counter's icon bounce when particles reach it.</summary>
public sealed class ParticlePlane : Behaviour, IParticlesHit
{
    [Bound] private Animator? m_iconAnimator;

    public void OnParticleHit(Particles particles, Vector3 point) => m_iconAnimator?.SetTrigger("Animate");
}
