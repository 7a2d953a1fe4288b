namespace Zorth.Engine;

/// <summary>Where things lie in a larger rectangle: the column plus three times the row.</summary>
public enum Alignment
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Centre,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}
