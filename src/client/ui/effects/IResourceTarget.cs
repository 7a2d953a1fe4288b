using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A counter to which gained resources of one kind fly.</summary>
public interface IResourceTarget
{
    ResourceType.Type Kind { get; }

    /// <summary>The plane that the particles hit, and what attracts them.</summary>
    (Transform? Plane, ParticleAttractor? Attractor) Target { get; }
}
