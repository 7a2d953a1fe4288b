using System.Numerics;

namespace Zorth.Engine;

/// <summary>An upright prism that stops shells and sight.</summary>
public sealed record MapPrism(Vector2[] Points, float Height);
