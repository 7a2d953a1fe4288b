using System.Numerics;

namespace Zorth.Engine;

/// <summary>An island, or a group of things on the water, built for near by and for far off, with shade and sun baked in.</summary>
public sealed record MapPiece(ModelMesh Near, ModelMesh Far, bool IsTown = false)
{
    public Vector3 Middle => (Near.Min + Near.Max) / 2;
    public float Radius => Vector3.Distance(Near.Min, Near.Max) / 2;
}
