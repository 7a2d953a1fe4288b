using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Turns its object at a constant speed. The angle follows from the time since the scene was loaded: objects with the same speed always show the same angle.</summary>
public sealed class Rotate : Behaviour
{
    /// <summary>Degrees a second about x, y and z.</summary>
    [Bound] public Vector3 AngleSpeed;

    protected override void OnUpdate() => Transform.WorldAngles = -AngleSpeed * GameTime.SinceSceneLoad;
}
