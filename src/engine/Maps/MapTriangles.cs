using System.Numerics;

namespace Zorth.Engine;

/// <summary>Triangles on the ground that share their vertices, with three indices each; they face upwards.</summary>
public sealed record MapTriangles(Vector2[] Points, int[] Indices);
