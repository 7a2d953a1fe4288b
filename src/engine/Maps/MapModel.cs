using System.Numerics;

namespace Zorth.Engine;

/// <summary>A model on the map that stops nobody; colours as on a recipe's line ("roof=red wall=cream").</summary>
public sealed record MapModel(string Model, Vector2 Place, float Turn, Vector3 Scale, string Colours);
