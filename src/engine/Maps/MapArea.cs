/*
 * Describes a circle on the map by its middle and radius.
 */
using System.Numerics;

namespace Zorth.Engine;

public readonly record struct MapArea(Vector2 Place, float Radius);
