namespace Zorth.Client.Platform;

/// <summary>The link that the program was started with, if the command line has one.</summary>
public static class LaunchURL
{
    public static string? URL { get; set; }

    public static void Clear() => URL = null;
}
