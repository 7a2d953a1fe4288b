namespace Zorth.Engine;

/// <summary>The direction in which a value increases.</summary>
public enum SlideDirection
{
    Right,
    Left,
    Up,
    Down,
}
