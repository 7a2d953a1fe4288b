/*
 * Pairs a place on the map with the heading kept there.
 */
using System.Numerics;

namespace Zorth.Engine;

public readonly record struct MapBerth(Vector2 Place, float Heading);
