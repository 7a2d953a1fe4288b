using System.Numerics;

namespace Zorth.Engine;

/// <summary>A named place of a model that the game asks for: a weapon's mount, its muzzle, a flag's pole, a funnel's mouth.</summary>
public readonly record struct ModelNode(string Name, Matrix4x4 Place)
{
    public Vector3 Position => Place.Translation;
}
