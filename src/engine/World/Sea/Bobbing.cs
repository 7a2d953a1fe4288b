using System.Numerics;

namespace Zorth.Engine;

/// <summary>Moves and tilts an object with the waves, such as a buoy or a moored boat.</summary>
public sealed class Bobbing : Behaviour
{
    [Bound] private float m_lean = 0.6f;
    [Bound] private float m_height;
    private Quaternion m_turn;

    protected internal override void OnEnable() => m_turn = Transform.LocalRotation;

    protected internal override void OnLateUpdate()
    {
        if (SeaSurface.Current is not { } sea)
            return;
        var at = Transform.Position;
        var wave = sea.Heights.At(at.X, at.Z);
        Transform.Position = at with { Y = wave.W + m_height };
        var axis = new Vector3(wave.Z, 0, -wave.X) * m_lean;
        var angle = axis.Length();
        Transform.LocalRotation = angle > 1e-5f ? Quaternion.CreateFromAxisAngle(axis / angle, angle) * m_turn : m_turn;
    }
}
