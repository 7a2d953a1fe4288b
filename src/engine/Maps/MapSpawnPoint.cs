/*
 * Pairs a place on the plane with a heading.
 */
using System.Numerics;

namespace Zorth.Engine;

public readonly record struct MapSpawnPoint(Vector2 Place, float Heading);
