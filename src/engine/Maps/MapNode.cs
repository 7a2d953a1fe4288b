using System.Numerics;

namespace Zorth.Engine;

/// <summary>A named place on the map, which code finds by <see cref="MapFile.FindNode"/>.</summary>
public readonly record struct MapNode(string Name, Vector3 Place, float Heading);
