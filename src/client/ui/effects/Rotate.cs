using System.Numerics;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Turns with the time since the scene was loaded: all with the same speed show the same angle.</summary>
public sealed class Rotate : Behaviour
{
    /// <summary>Degrees a second about x, y and z.</summary>
    [Bound] public Vector3 m_angleSpeed;

    protected override void OnUpdate() => Transform.WorldAngles = -m_angleSpeed * GameTime.SinceSceneLoad;
}
