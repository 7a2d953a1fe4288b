using System.Numerics;

namespace Zorth.Engine;

/// <summary>A coast line of a map file: a closed anticlockwise line. Coasts that overlap make one island.</summary>
public sealed record MapCoast(CoastKind Kind, Vector2[] Points, float Height, int Seed, float Palms, float Bushes, float Trees);
