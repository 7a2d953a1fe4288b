using Zorth.Engine;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A way for a commanded ship through the map's nodes of one name, in their order.</summary>
public sealed class AIPath : Behaviour
{
    [Bound] private string m_nodes = "";

    /// <summary>After the last point comes the first.</summary>
    [Bound] private bool m_loop;

    /// <summary>The phases in which the ship takes this way.</summary>
    [Bound] private AIPathFollower.AIState[] m_states = [];

    public IReadOnlyList<PlaneVector> Positions { get; private set; } = [];

    public bool Loops => m_loop;

    public bool IsFor(AIPathFollower.AIState state) => m_states.Contains(state);

    protected override void OnCreate() => Positions = [.. MapPlace.Nodes(m_nodes).Select(node => node.Place.ToPlane())];
}
