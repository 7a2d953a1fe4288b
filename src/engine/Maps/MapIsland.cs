using System.Numerics;

namespace Zorth.Engine;

/// <summary>Coasts that overlap, with their common outline; water that they enclose is a hole.</summary>
public sealed record MapIsland(Vector2[] Outline, Vector2[][] Holes, MapCoast[] Coasts);
