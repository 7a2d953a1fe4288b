using System.Numerics;

namespace Zorth.Engine;

/// <summary>A model on the map, which stops neither ships nor shots. Colours are written as in models ("roof=red wall=cream").</summary>
public sealed record MapModel(string Model, Vector2 Place, float Turn, Vector3 Scale, string Colours);
