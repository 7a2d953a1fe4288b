namespace Zorth.Engine;

/// <summary>What happens to a text that doesn't fit its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>It shrinks down to its minimum size, then it is cut.</summary>
    Shrink,

    /// <summary>It is cut and ends in an ellipsis.</summary>
    Cut,

    /// <summary>It runs over the edges.</summary>
    Show,
}
