using System.Numerics;

namespace Zorth.Engine;

/// <summary>One coast line as written, a closed curve in a fixed sense of rotation. Coasts that overlap make one island.</summary>
public sealed record MapCoast(CoastKind Kind, Vector2[] Points, float Height, int Seed, float Palms, float Bushes, float Trees);
