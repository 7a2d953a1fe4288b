using System.Numerics;

namespace Zorth.Rules.Walls;

/// <summary>A straight piece of coast. Its ends are sorted, so that both triangles that share it give equal edges.</summary>
public readonly record struct CollisionEdge(PlaneVector Start, PlaneVector End)
{
    public PlaneVector Vector => End - Start;

    public static CollisionEdge Between(Vector3 a, Vector3 b) =>
        Less(a, b) ? new CollisionEdge(a.ToPlane(), b.ToPlane()) : new CollisionEdge(b.ToPlane(), a.ToPlane());

    private static bool Less(Vector3 a, Vector3 b) => a.X != b.X ? a.X < b.X : a.Y != b.Y ? a.Y < b.Y : a.Z < b.Z;

    public override string ToString() => $"/{Start} => {End}/";
}
