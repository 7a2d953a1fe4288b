using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Turns an effect by 90 degrees, so that one that was made to point up points forward, as from a barrel.</summary>
public sealed class ForwardEffect : Behaviour
{
    protected override void OnCreate() => Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);
}
