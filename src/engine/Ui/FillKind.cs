namespace Zorth.Engine;

/// <summary>How an image shows only a part of itself.</summary>
public enum FillKind
{
    All,
    ToRight,
    ToLeft,
    Up,
    Down,
    Angle,
}
