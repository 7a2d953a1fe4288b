using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Stays where another object is, however that one turns.</summary>
[UpdateOrder(UpdateOrders.Followers + 10)]
public sealed class FollowObject : Behaviour
{
    [Bound] private SceneObject? m_parent;

    protected override void OnLateUpdate()
    {
        if (m_parent.IsAlive())
            Transform.Position = m_parent.Transform.Position;
    }
}
