using System.Numerics;

namespace Zorth.Engine;

/// <summary>The meshes of an island or a group of buildings, one for near and one for far, with precomputed shading and sunlight.</summary>
public sealed record MapPiece(ModelMesh Near, ModelMesh Far, bool IsTown = false)
{
    public Vector3 Middle => (Near.Min + Near.Max) / 2;
    public float Radius => Vector3.Distance(Near.Min, Near.Max) / 2;
}
