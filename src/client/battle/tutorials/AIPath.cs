using Zorth.Engine;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A path for an <see cref="AIPathFollower"/>. It leads through all nodes of the map that have a name, in their order.</summary>
public sealed class AIPath : Behaviour
{
    [Bound] private string m_nodes = "";

    /// <summary>Whether the path starts again after its last point.</summary>
    [Bound] private bool m_loop;

    /// <summary>The phases in which the ship follows this path.</summary>
    [Bound] private AIPathFollower.AIState[] m_states = [];

    public IReadOnlyList<PlaneVector> Positions { get; private set; } = [];

    public bool Loops => m_loop;

    public bool IsFor(AIPathFollower.AIState state) => m_states.Contains(state);

    protected override void OnCreate() => Positions = [.. MapPlace.Nodes(m_nodes).Select(node => node.Place.ToPlane())];
}
