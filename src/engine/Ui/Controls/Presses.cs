namespace Zorth.Engine;

/// <summary>Ties what a button asks for to the button: until that is answered it takes no other press.</summary>
public static class Presses
{
    /// <summary>The button whose press is being handled.</summary>
    internal static Button? Current { get; set; }

    /// <summary>Said by whoever sends a question on: it concerns the button that was pressed for it, if one was.</summary>
    public static void Await(Func<bool> isAnswered) => Current?.Await(isAnswered);
}
