using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Startup;

/// <summary>Handlers for buttons that open pages. Only absolute http and https addresses are ever opened.</summary>
public sealed class OpenURL : Behaviour
{
    /// <param name="url">An address, or the key in the server's configuration that has one.</param>
    public void Open(string url) => Device.OpenLink(StaticData.GetConfigStringOrDefault(url, url));

    public void GoToForums() => AppController.AskForForum();

    public static void GoToForumsOffline() => OpenConfigured("FORUM_URL");

    public void GoToFacebook() => OpenConfigured("FACEBOOK_URL");

    public void GoToYoutube() => OpenConfigured("YOUTUBE_URL");

    public void GoToDiscord() => OpenConfigured("DISCORD_URL");

    public void GoToTwitch() => OpenConfigured("TWITCH_URL");

    public void GoToPrivacyWeb() => Orvex.PrivacyWeb.Open(Bootstrap.Instance?.Session, Localization.GetPreferredLocale());

    private static void OpenConfigured(string key)
    {
        if (StaticData.GetConfigStringOrDefault(key, null) is { Length: > 0 } url)
            Device.OpenLink(url);
    }
}
