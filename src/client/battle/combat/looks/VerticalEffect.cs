using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Stands upright, whatever way the effect was turned.</summary>
public sealed class VerticalEffect : Behaviour
{
    protected override void OnCreate() => Transform.Rotation = Quaternion.Identity;
}
