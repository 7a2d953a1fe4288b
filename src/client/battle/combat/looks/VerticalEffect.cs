using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Keeps its object upright, however the effect was rotated when it was created.</summary>
public sealed class VerticalEffect : Behaviour
{
    protected override void OnCreate() => Transform.Rotation = Quaternion.Identity;
}
