namespace Zorth.Engine;

/// <summary>The vertical alignment of a text in its rectangle.</summary>
public enum TextRow
{
    Top,
    Middle,
    Bottom,
}
