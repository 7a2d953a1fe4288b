using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Turns what was made to stand up so that it points ahead, as from a barrel: forward goes where up was.</summary>
public sealed class ForwardEffect : Behaviour
{
    protected override void OnCreate() => Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);
}
