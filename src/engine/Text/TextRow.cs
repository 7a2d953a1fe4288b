namespace Zorth.Engine;

/// <summary>Where a text stands in a higher rectangle.</summary>
public enum TextRow
{
    Top,
    Middle,
    Bottom,
}
