namespace Orvex;

/// <summary>How the SDK's own dialogs are shown: the game sets these to its widgets. Without them nothing is asked and the safe answer is given.</summary>
public static class SdkDialogs
{
    /// <summary>Shows the terms of service; the answer tells whether they were accepted.</summary>
    public static Action<string, Action<bool>>? Terms { get; set; }

    /// <summary>Asks whether a practice purchase shall go through: product name, price, answer.</summary>
    public static Action<string, string, Action<bool>>? Purchase { get; set; }
}
