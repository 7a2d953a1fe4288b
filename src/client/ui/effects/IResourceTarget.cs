using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A counter that takes in what was gained.</summary>
public interface IResourceTarget
{
    ResourceType.Type Kind { get; }

    /// <summary>Where gains fly to, and what they hit there.</summary>
    (Transform? Plane, ParticleAttractor? Attractor) Target { get; }
}
