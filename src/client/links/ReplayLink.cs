using System.Text.RegularExpressions;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>A link to a recorded battle: players send it to each other, and the program starts with it.</summary>
public static class ReplayLink
{
    private const string Start = "com.quorb.gullwake://replay/";
    private const string Letters = "BCDFGHJKLMNPQRSTVWXYZ";

    /// <summary>A page on the web that leads here. Not every server has one.</summary>
    private static string? Site => StaticData.GetConfigStringOrDefault("REPLAY_WEB_LINK", null) is { Length: > 0 } site ? site + "/" : null;

    /// <summary>The first link to a recorded battle in a text, and the player whom it is about; null if there is none.</summary>
    public static (string Battle, string Player)? FindIn(string text)
    {
        var found = Regex.Match(text, $"{Regex.Escape(Site ?? Start)}([{Letters}]{{8}})#([{Letters}]{{8}})");
        return found.Success ? (found.Groups[1].Value, found.Groups[2].Value) : null;
    }

    /// <summary>For the web, where the server has a page; else the link is for the game itself.</summary>
    public static string Make(string? battleTag, string? playerTag) =>
        (Site ?? Start) + battleTag + (string.IsNullOrEmpty(playerTag) ? "" : "#" + playerTag);

    /// <summary>What goes with a battle's picture to people who may not have the game: for them only a link to the web leads anywhere.</summary>
    public static string MakeMessage(string? battleTag, string? playerTag) =>
        Site == null ? Localization.Instance.Get("MI_SHARE_MESSAGE_PLAIN")! : TextLocalizer.Fill(Localization.Instance.Get("MI_SHARE_MESSAGE")!, [Make(battleTag, playerTag)]);

    /// <summary>The battle's tag; it is taken once. The player to watch may follow it.</summary>
    public static string? GetReplayTag()
    {
        var tag = ReadReplayTag();
        LaunchURL.Clear();
        return tag;
    }

    /// <summary>The tag stays for who asks next.</summary>
    internal static string? ReadReplayTag()
    {
        var url = LaunchURL.URL;
        if (string.IsNullOrEmpty(url))
            return null;
        // The site's address isn't known before the login, the shape of its links is.
        if (!url.StartsWith(Start, StringComparison.Ordinal))
            url = Regex.Match(url, $"^https://.+/([{Letters}]{{8}}(#[{Letters}]{{8}})?)$") is { Success: true } link ? Start + link.Groups[1].Value : "";
        if (url.Length == 0)
            return null;
        var parts = url[Start.Length..].Split('#');
        Observing.Current.ObservePlayerTag = parts.ElementAtOrDefault(1);
        return parts[0];
    }
}
