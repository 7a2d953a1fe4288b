using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Startup;

/// <summary>The one login service that the game talks to.</summary>
public static class ServerEnvironment
{
    private static string? s_redirected;
    private static string s_home = "";
    private static string? s_file;
    private static DateTime s_written;

    /// <summary>Empty for the default environment.</summary>
    public static string Name { get; set; } = "";

    /// <summary>Base address of the login service, without a slash at its end.</summary>
    public static string ServerURL
    {
        get => s_redirected ?? s_home;
        set => (s_home, s_redirected) = (value, null);
    }

    /// <summary>Texts loaded before stay when data files were downloaded.</summary>
    public static bool UseServerLocalization { get; set; }

    /// <summary>Encrypts requests to the login service; 32 bytes.</summary>
    public static byte[] LoginClientKey { get; set; } = [];

    /// <summary>Decrypts its replies; 32 bytes.</summary>
    public static byte[] LoginServerKey { get; set; } = [];

    /// <summary>Who the game is to the identity service; settings of an environment, not of the build.</summary>
    public static string PexilClientId { get; set; } = "";

    public static string PexilClientSecret { get; set; } = "";

    /// <summary>Who the game is to the customer support, and where that is; settings of an environment, too.</summary>
    public static string SupportPlatformId { get; set; } = "";

    public static string SupportDomain { get; set; } = "";

    public static string LoginServerURL => ServerURL + "/login2";

    public static string RefreshServerURL => ServerURL + "/refresh";

    /// <summary>The practice store's book, which costs nothing; other servers have stores of their own.</summary>
    public static string StoreURL => ServerURL + "/practice_store";

    /// <summary>Points the game at a server.</summary>
    public static void Use(ServerSettings settings)
    {
        settings.Check();
        Name = settings.Name;
        ServerURL = settings.Address.TrimEnd('/');
        LoginClientKey = Convert.FromHexString(settings.LoginClientKey);
        LoginServerKey = Convert.FromHexString(settings.LoginServerKey);
        Orvex.PrivacyWeb.Address = settings.PrivacyPage;
    }

    /// <summary>Points the game at the server that a settings file describes; says what is wrong with the file.</summary>
    public static void UseFile(string path)
    {
        var written = File.GetLastWriteTimeUtc(path);
        Use(ServerSettings.Load(path));
        (s_file, s_written) = (path, written);
    }

    /// <summary>A server that was started anew wrote its settings anew: the next login finds it there.</summary>
    public static void Refresh()
    {
        if (s_file == null || !File.Exists(s_file) || File.GetLastWriteTimeUtc(s_file) == s_written)
            return;
        try
        {
            // It may have been chosen by another name than its own.
            var name = Name;
            UseFile(s_file);
            Name = name;
        }
        catch (FormatException e)
        {
            Log.Warning(e.Message);
        }
    }

    /// <summary>Follows a redirect of the login service until the next reboot; false if its address can't be trusted.</summary>
    public static bool Redirect(string? address)
    {
        if (!ServerSettings.IsSafeAddress(address))
            return false;
        s_redirected = address!.TrimEnd('/');
        return true;
    }

    /// <summary>Back to the address in force before any redirect.</summary>
    public static void ForgetRedirect() => s_redirected = null;

    /// <summary>The name of a stored preference here: all environments share one set.</summary>
    public static string GetKey(string key) => key;
}
