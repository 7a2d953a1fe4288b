using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Moves its object in a circle, eight seconds a round, to test the wake that it leaves.</summary>
public sealed class WakeTestMover : Behaviour
{
    private Vector3 m_base;

    protected override void OnStart() => m_base = Transform.LocalPosition;

    protected override void OnUpdate()
    {
        var angle = (float)(GameTime.Time * MathF.PI / 4 % MathF.Tau);
        Transform.LocalAngles = Transform.LocalAngles with { Y = (MathF.Tau - angle) * 180 / MathF.PI };
        Transform.LocalPosition = m_base + new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle));
    }
}
