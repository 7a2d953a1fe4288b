using System.Numerics;

namespace Zorth.Client.Battle.Hud;

/// <summary>A circle in the chart's own space.</summary>
public readonly record struct ChartCircle(Vector2 Middle, float Radius);
