using System.Numerics;

namespace Zorth.Engine;

/// <summary>Triangles on the plane that share their corners, three indices each; they look up.</summary>
public sealed record MapTriangles(Vector2[] Points, int[] Indices);
