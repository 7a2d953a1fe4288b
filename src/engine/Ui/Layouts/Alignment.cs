namespace Zorth.Engine;

/// <summary>The alignment in a larger rectangle. The value is the column plus three times the row.</summary>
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
