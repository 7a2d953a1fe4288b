namespace Orvex;

/// <summary>The store's own window for rating the game. A desktop has none.</summary>
public static class Ratings
{
    public static bool IsRatingsPromptSupported() => false;

    public static void RequestRatingsPrompt() { }
}
