using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Startup;

/// <summary>The address, keys and ids of the login service that the game uses.</summary>
public static class ServerEnvironment
{
    private static string? s_redirectedAddress;
    private static string s_address = "";
    private static string? s_file;
    private static DateTime s_fileWritten;

    /// <summary>The name of the server's settings; empty for the default ones.</summary>
    public static string Name { get; set; } = "";

    /// <summary>Base address of the login service, without a slash at its end.</summary>
    public static string ServerURL
    {
        get => s_redirectedAddress ?? s_address;
        set => (s_address, s_redirectedAddress) = (value, null);
    }

    /// <summary>Whether texts that were loaded earlier stay when new data files have been downloaded.</summary>
    public static bool UseServerLocalization { get; set; }

    /// <summary>Encrypts requests to the login service; 32 bytes.</summary>
    public static byte[] LoginClientKey { get; set; } = [];

    /// <summary>Decrypts its replies; 32 bytes.</summary>
    public static byte[] LoginServerKey { get; set; } = [];

    /// <summary>The id and the secret by which the identity service knows the game.</summary>
    public static string PexilClientId { get; set; } = "";

    public static string PexilClientSecret { get; set; } = "";

    /// <summary>The id by which the customer support knows the game, and its address.</summary>
    public static string SupportPlatformId { get; set; } = "";

    public static string SupportDomain { get; set; } = "";

    public static string LoginServerURL => ServerURL + "/login2";

    public static string RefreshServerURL => ServerURL + "/refresh";

    /// <summary>Where purchases in the practice store are recorded, which cost nothing.</summary>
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

    /// <summary>Points the game at the server that a settings file describes. Throws a <see cref="FormatException"/> that tells what is wrong with the file.</summary>
    public static void UseFile(string path)
    {
        var written = File.GetLastWriteTimeUtc(path);
        Use(ServerSettings.Load(path));
        (s_file, s_fileWritten) = (path, written);
    }

    /// <summary>Reads the settings file again if it has changed: a practice server writes a new one whenever it starts.</summary>
    public static void Refresh()
    {
        if (s_file == null || !File.Exists(s_file) || File.GetLastWriteTimeUtc(s_file) == s_fileWritten)
            return;
        try
        {
            // The name was perhaps set later, and stays.
            var name = Name;
            UseFile(s_file);
            Name = name;
        }
        catch (FormatException e)
        {
            Log.Warning(e.Message);
        }
    }

    /// <summary>Uses the address that the login service redirects to, until the game restarts. False if the address isn't safe: then nothing changes.</summary>
    public static bool Redirect(string? address)
    {
        if (!ServerSettings.IsSafeAddress(address))
            return false;
        s_redirectedAddress = address!.TrimEnd('/');
        return true;
    }

    /// <summary>Returns to the address in use before any redirect.</summary>
    public static void ForgetRedirect() => s_redirectedAddress = null;

    /// <summary>The key of a stored preference for this server. All servers share the same ones.</summary>
    public static string GetKey(string key) => key;
}
