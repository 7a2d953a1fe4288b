using System.Numerics;

namespace Zorth.Engine;

/// <summary>A place that code asks for by name.</summary>
public readonly record struct MapNode(string Name, Vector3 Place, float Heading);
