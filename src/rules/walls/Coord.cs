namespace Zorth.Rules.Walls;

/// <summary>A cell of a grid.</summary>
public readonly record struct Coord(int X, int Y)
{
    public override string ToString() => $"{{{X},{Y}}}";
}
