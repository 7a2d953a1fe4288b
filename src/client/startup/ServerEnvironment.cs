using System.Net;

namespace Zorth.Startup;

/// <summary>The login service that the client talks to: its address and keys. A settings file, the practice server or a redirect sets it.</summary>
public static class ServerEnvironment
{
    private static string s_home = "";

    /// <summary>Empty for the default environment.</summary>
    public static string Name { get; set; } = "";

    /// <summary>The base address, without a slash at its end.</summary>
    public static string ServerURL { get; set; } = "";

    /// <summary>After a data download texts are added to the loaded ones instead of replacing them.</summary>
    public static bool UseServerLocalization { get; set; }

    /// <summary>Encrypts requests to the login service.</summary>
    public static byte[] LoginClientKey { get; private set; } = new byte[32];

    /// <summary>Decrypts its replies.</summary>
    public static byte[] LoginServerKey { get; private set; } = new byte[32];

    /// <summary>The client secret of the identity service.</summary>
    public static string PexilClientSecret { get; set; } = "";

    public static string PexilClientId { get; set; } = "";

    public static string LoginServerURL => ServerURL + "/login2";

    public static string RefreshServerURL => ServerURL + "/refresh";

    /// <summary>Chooses an environment.</summary>
    public static void Use(string name, string url, byte[] clientKey, byte[] serverKey)
    {
        if (clientKey.Length != 32 || serverKey.Length != 32)
            throw new ArgumentException("Both login keys have 32 bytes");
        if (!IsSafe(url))
            throw new ArgumentException("The base address must be https, or http on this machine");
        Name = name;
        ServerURL = s_home = url.TrimEnd('/');
        LoginClientKey = clientKey;
        LoginServerKey = serverKey;
    }

    /// <summary>Follows a redirect for the rest of this run; false if its address can't be trusted.</summary>
    public static bool Redirect(string? url)
    {
        if (!IsSafe(url))
            return false;
        ServerURL = url!.TrimEnd('/');
        return true;
    }

    /// <summary>Back to the address in force before any redirect; a reboot starts there.</summary>
    public static void ForgetRedirect()
    {
        if (s_home.Length > 0)
            ServerURL = s_home;
    }

    /// <summary>Https, or plain http that stays on this machine.</summary>
    public static bool IsSafe(string? url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeHttp && (uri.IsLoopback || IPAddress.TryParse(uri.Host, out var ip) && IPAddress.IsLoopback(ip)));

    /// <summary>The key under which a preference is stored: all environments share one set.</summary>
    public static string GetKey(string key) => key;
}
