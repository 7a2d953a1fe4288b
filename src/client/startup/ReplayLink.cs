using Zorth.Battle;
using Zorth.Platform;
using Zorth.Tables;

namespace Zorth.Startup;

/// <summary>A link to a recorded battle: players send it to each other, and the program starts with it.</summary>
public static class ReplayLink
{
    private const string Start = "com.quorb.gullwake://replay/";

    /// <summary>A page on the web that leads here, where the server has one; else the link is for the game itself.</summary>
    public static string Make(string battleTag, string? playerTag) =>
        StaticData.GetConfigStringOrDefault("REPLAY_URL", Start) + battleTag + (string.IsNullOrEmpty(playerTag) ? "" : "#" + playerTag);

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
