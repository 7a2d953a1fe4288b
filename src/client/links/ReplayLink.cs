using System.Text.RegularExpressions;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>A link to a recorded battle: players send it to each other, and the program starts with it.</summary>
public static class ReplayLink
{
    private const string GamePrefix = "com.quorb.gullwake://replay/";
    private const string Letters = "BCDFGHJKLMNPQRSTVWXYZ";

    /// <summary>The start of links to a web page that opens the game. Null if the server has no such page.</summary>
    private static string? WebPrefix => StaticData.GetConfigStringOrDefault("REPLAY_WEB_LINK", null) is { Length: > 0 } site ? site + "/" : null;

    /// <summary>The tags of battle and player in the first link to a recorded battle that a text contains; null if there is none.</summary>
    public static (string Battle, string Player)? FindIn(string text)
    {
        var found = Regex.Match(text, $"{Regex.Escape(WebPrefix ?? GamePrefix)}([{Letters}]{{8}})#([{Letters}]{{8}})");
        return found.Success ? (found.Groups[1].Value, found.Groups[2].Value) : null;
    }

    /// <summary>Makes a link to a recorded battle: to a web page if the server has one, else one that only the game itself can open.</summary>
    public static string Make(string? battleTag, string? playerTag) =>
        (WebPrefix ?? GamePrefix) + battleTag + (string.IsNullOrEmpty(playerTag) ? "" : "#" + playerTag);

    /// <summary>The text that is shared together with a battle's picture. Contains the link only if it leads to the web, since the others may not have the game.</summary>
    public static string MakeMessage(string? battleTag, string? playerTag) =>
        WebPrefix == null ? Localization.Instance.Get("MI_SHARE_MESSAGE_PLAIN")! : TextLocalizer.Fill(Localization.Instance.Get("MI_SHARE_MESSAGE")!, [Make(battleTag, playerTag)]);

    /// <summary>The tag of the battle in the link that the program was started with, or null; the next call returns null. Also sets whom to watch, if the link names a player.</summary>
    public static string? GetReplayTag()
    {
        var tag = ReadReplayTag();
        LaunchURL.Clear();
        return tag;
    }

    /// <summary>As <see cref="GetReplayTag"/>, but the next call returns the tag again.</summary>
    internal static string? ReadReplayTag()
    {
        var url = LaunchURL.URL;
        if (string.IsNullOrEmpty(url))
            return null;
        // The site's address isn't known before the login, the shape of its links is.
        if (!url.StartsWith(GamePrefix, StringComparison.Ordinal))
            url = Regex.Match(url, $"^https://.+/([{Letters}]{{8}}(#[{Letters}]{{8}})?)$") is { Success: true } link ? GamePrefix + link.Groups[1].Value : "";
        if (url.Length == 0)
            return null;
        var parts = url[GamePrefix.Length..].Split('#');
        Observing.Current.ObservePlayerTag = parts.ElementAtOrDefault(1);
        return parts[0];
    }
}
