namespace Orvex;

/// <summary>A desktop has no store prompt for ratings.</summary>
public static class Ratings
{
    public static bool IsRatingsPromptSupported() => false;

    public static void RequestRatingsPrompt() { }
}
