namespace Zorth.Engine;

/// <summary>What a text does that doesn't fit its rectangle.</summary>
public enum TextOverflow
{
    /// <summary>Shrinks to its least size, then is cut.</summary>
    Shrink,

    /// <summary>Ends in an ellipsis.</summary>
    Cut,

    /// <summary>Runs over the edges.</summary>
    Show,
}
