using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Turns its object to where it has just moved.</summary>
public sealed class AlignToMovementDirection : Behaviour
{
    private Vector3 m_oldPosition;

    protected override void OnStart() => m_oldPosition = Transform.Position;

    protected override void OnUpdate()
    {
        var way = Transform.Position - m_oldPosition;
        m_oldPosition = Transform.Position;
        if (way.Length() > 0.00001f)
            Transform.LookAt(Transform.Position + way);
    }
}
