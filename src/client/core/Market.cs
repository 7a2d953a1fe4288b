namespace Zorth;

/// <summary>Where this build is sold.</summary>
public static class Market
{
    /// <summary>A build for the Chinese market, with its rules on language, names and notices. No build is one so far.</summary>
    public static bool IsChina { get; set; }
}
