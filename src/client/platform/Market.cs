namespace Zorth.Client.Platform;

/// <summary>Where this build is sold.</summary>
public static class Market
{
    public static bool IsChina => false;
}
