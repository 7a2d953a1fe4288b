using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Two points of a hull: how high it may ride and how deep it may sink.</summary>
public sealed class BoatPivots : Component
{
    [Bound] private Transform? m_high;
    [Bound] private Transform? m_low;

    public Transform? High => m_high;

    public Transform? Low => m_low;
}
