using System.Numerics;

namespace Zorth.Engine;

/// <summary>A named position on a model that code needs, such as the mount of a weapon, its muzzle or a funnel.</summary>
public readonly record struct ModelNode(string Name, Matrix4x4 Place)
{
    public Vector3 Position => Place.Translation;
}
