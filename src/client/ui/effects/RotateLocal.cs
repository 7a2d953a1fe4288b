using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Turns its object at a constant speed, starting from its current rotation.</summary>
public sealed class RotateLocal : Behaviour
{
    /// <summary>Degrees a second about x, y and z.</summary>
    [Bound] public Vector3 AngleSpeed;

    protected override void OnUpdate()
    {
        var turn = -AngleSpeed * GameTime.Delta * (MathF.PI / 180);
        Transform.LocalRotation = Quaternion.Normalize(Transform.LocalRotation * Quaternion.CreateFromYawPitchRoll(turn.Y, turn.X, turn.Z));
    }
}
