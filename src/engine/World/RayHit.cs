/*
 * Carries one ray's contact with a collider as an immutable value.
 */
using System.Numerics;

namespace Zorth.Engine;

public readonly record struct RayHit(Vector3 Point, Vector3 Normal, float Distance, Collider Collider);
