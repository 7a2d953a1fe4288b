using System.Numerics;

namespace Zorth.Engine;

/// <summary>An island: overlapping coasts with their common outline. Enclosed water is a hole.</summary>
public sealed record MapIsland(Vector2[] Outline, Vector2[][] Holes, MapCoast[] Coasts);
