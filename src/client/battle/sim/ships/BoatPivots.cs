using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Two points of a hull's model, which limit how high it rises from the water and how deep it sinks.</summary>
public sealed class BoatPivots : Component
{
    [Bound] private Transform? m_high;
    [Bound] private Transform? m_low;

    public Transform? High => m_high;

    public Transform? Low => m_low;
}
