namespace Zorth.Game;

/// <summary>Something to press, by its name and as many of those above it as tell it from others, and what is pressed once it has opened.</summary>
public sealed record Stop(string Button, params Stop[] Then)
{
    /// <summary>Does something and need not open anything.</summary>
    public bool IsDeed { get; init; }

    /// <summary>Is there for some captains only.</summary>
    public bool IsOptional { get; init; }

    /// <summary>For the picture.</summary>
    public string Name { get; init; } = Button[(Button.LastIndexOf('/') + 1)..];

    public static implicit operator Stop(string button) => new(button);
}
