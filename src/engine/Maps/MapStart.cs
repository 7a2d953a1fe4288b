using System.Numerics;

namespace Zorth.Engine;

/// <summary>Where a team starts: five places side by side, of which the third one is at <c>Place</c>.</summary>
public readonly record struct MapStart(Vector2 Place, float Heading, float Gap)
{
    public Vector2 SpawnPoint(int number)
    {
        var (sin, cos) = MathF.SinCos(Heading * MathF.PI / 180);
        return Place + new Vector2(cos, -sin) * ((number - 2) * Gap);
    }
}
