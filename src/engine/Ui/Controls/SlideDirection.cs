namespace Zorth.Engine;

/// <summary>Towards where a value grows.</summary>
public enum SlideDirection
{
    Right,
    Left,
    Up,
    Down,
}
