namespace Zorth.Engine;

/// <summary>In which direction an image is filled when only a part of it is shown.</summary>
public enum FillKind
{
    All,
    ToRight,
    ToLeft,
    Up,
    Down,
    Angle,
}
