using System.Numerics;

namespace Zorth.Client.Battle.Hud;

/// <summary>A circle in the local space of the <see cref="Minimap"/>.</summary>
public readonly record struct ChartCircle(Vector2 Middle, float Radius);
