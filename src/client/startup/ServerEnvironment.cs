namespace Zorth;

/// <summary>The one login service that the game talks to.</summary>
public static class ServerEnvironment
{
    /// <summary>Empty for the default environment.</summary>
    public static string Name { get; set; } = "";

    /// <summary>Base address of the login service, without a slash at its end.</summary>
    public static string ServerURL { get; set; } = "";

    /// <summary>Texts loaded before stay when data files were downloaded.</summary>
    public static bool UseServerLocalization { get; set; }

    /// <summary>Encrypts requests to the login service; 32 bytes.</summary>
    public static byte[] LoginClientKey { get; set; } = [];

    /// <summary>Decrypts its replies; 32 bytes.</summary>
    public static byte[] LoginServerKey { get; set; } = [];

    public static string LoginServerURL => ServerURL + "/login2";

    public static string RefreshServerURL => ServerURL + "/refresh";

    /// <summary>The name of a stored preference here: all environments share one set.</summary>
    public static string GetKey(string key) => key;

    /// <summary>Whether requests may go to this address: in the clear only to this very machine.</summary>
    public static bool IsSafeAddress(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback));
}
