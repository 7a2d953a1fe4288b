namespace Zorth.Game;

/// <summary>One step of <see cref="Tour"/>: a button to press, and the steps that follow on the screen that it opens.</summary>
/// <param name="Button">The name of the button's object, with as many names of parents before it as tell it from others.</param>
public sealed record Stop(string Button, params Stop[] Then)
{
    /// <summary>The button does something and needn't open a screen.</summary>
    public bool IsDeed { get; init; }

    /// <summary>It is no fault if the button is missing.</summary>
    public bool IsOptional { get; init; }

    /// <summary>Names the picture of what has opened.</summary>
    public string Name { get; init; } = Button[(Button.LastIndexOf('/') + 1)..];

    public static implicit operator Stop(string button) => new(button);
}
