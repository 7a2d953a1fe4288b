using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Turns its object to face the way it moved since the last frame.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class AlignToMovementDirection : Behaviour
{
    private const float Nothing = 0.00001f;

    private Vector3 m_oldPosition;

    protected override void OnStart() => m_oldPosition = Transform.Position;

    protected override void OnUpdate()
    {
        var way = Transform.Position - m_oldPosition;
        m_oldPosition = Transform.Position;
        if (way.Length() > Nothing)
            Transform.LookAt(Transform.Position + Vector3.Normalize(way));
    }
}
