using System.Text.Json;

namespace Zorth.Startup;

/// <summary>A small settings file that points the game at a server: name, url, and the two login keys in hex.</summary>
public static class EnvironmentFile
{
    private sealed record Settings(string? Name, string? Url, string? ClientKey, string? ServerKey, string? IdentityId, string? IdentitySecret, string? PrivacyPage);

    private static readonly JsonSerializerOptions s_options = new() { PropertyNameCaseInsensitive = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>Applies the file; throws with a message for the player if it can't be used.</summary>
    public static void Use(string path)
    {
        Settings? settings;
        try
        {
            settings = JsonSerializer.Deserialize<Settings>(File.ReadAllText(path), s_options);
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            throw new FormatException($"{path}: {e.Message}");
        }
        if (settings is not { Url: { } url, ClientKey: { } clientKey, ServerKey: { } serverKey })
            throw new FormatException($"{path} needs \"url\", \"clientKey\" and \"serverKey\"");
        try
        {
            ServerEnvironment.Use(settings.Name ?? "", url, Convert.FromHexString(clientKey), Convert.FromHexString(serverKey));
        }
        catch (Exception e) when (e is FormatException or ArgumentException)
        {
            throw new FormatException($"{path}: {e.Message}");
        }
        ServerEnvironment.PexilClientId = settings.IdentityId ?? "";
        ServerEnvironment.PexilClientSecret = settings.IdentitySecret ?? "";
        if (settings.PrivacyPage != null)
            Orvex.PrivacyWeb.Address = settings.PrivacyPage;
    }
}
