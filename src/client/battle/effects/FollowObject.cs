using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Keeps its object at the position of another one, but not its rotation.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class FollowObject : Behaviour
{
    [Bound] private SceneObject m_parent = null!;

    protected override void OnLateUpdate()
    {
        if (m_parent.IsAlive())
            Transform.Position = m_parent.Transform.Position;
    }
}
