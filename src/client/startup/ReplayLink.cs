using Zorth.Battle;
using Zorth.Platform;

namespace Zorth.Startup;

/// <summary>A link to a recorded battle, with which the program was started.</summary>
public static class ReplayLink
{
    private const string Start = "com.quorb.gullwake://replay/";

    /// <summary>The battle's tag; it is taken once. The player to watch may follow it.</summary>
    public static string? GetReplayTag()
    {
        var url = LaunchURL.URL;
        if (string.IsNullOrEmpty(url))
            return null;
        LaunchURL.Clear();
        if (!url.StartsWith(Start, StringComparison.Ordinal))
            return null;
        var parts = url[Start.Length..].Split('#');
        Observing.Current.ObservePlayerTag = parts.ElementAtOrDefault(1);
        return parts[0];
    }
}
