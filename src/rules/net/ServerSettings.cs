using System.Text.Json;
using System.Text.Json.Serialization;
using Zorth.Engine;

namespace Zorth.Rules.Net;

/// <summary>What the game must know of a server: read from the file given with <c>--environment</c>, or made by the practice server.</summary>
public sealed record ServerSettings
{
    private static readonly JsonSerializerOptions s_json = new()
    {
        WriteIndented = true,
        PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectNullableAnnotations = true,
    };

    public string Name { get; init; } = "";

    /// <summary>Base address of the login service: https, or http on this machine.</summary>
    public required string Address { get; init; }

    /// <summary>The keys of the login service as 64 hexadecimal digits each.</summary>
    public required string LoginClientKey { get; init; }
    public required string LoginServerKey { get; init; }

    /// <summary>The address of the page with the server's privacy policy. If there is one, players are asked for their consent; if not, no data is collected.</summary>
    public string PrivacyPage { get; init; } = "";

    /// <summary>How reading the captain's files went if they were damaged, for the alert that the next game shows.</summary>
    /// <remarks>The file keeps the older name, since a server and the game that reads its file may be of different versions, and unknown names are refused.</remarks>
    [JsonPropertyName("account_fate"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? AccountLoadResult { get; init; }

    /// <summary>The folder of the captain's files, for the same alert.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? AccountFolder { get; init; }

    /// <summary>Reads a settings file. Throws a <see cref="FormatException"/> that says what is wrong with it.</summary>
    public static ServerSettings Load(string path)
    {
        try
        {
            var settings = JsonSerializer.Deserialize<ServerSettings>(File.ReadAllBytes(path), s_json) ?? throw new FormatException("it is empty");
            settings.Check();
            return settings;
        }
        catch (Exception e) when (e is JsonException or FormatException or IOException or UnauthorizedAccessException)
        {
            throw new FormatException($"The environment file {path} can't be used: {e.Message}", e);
        }
    }

    /// <summary>Writes the settings to a file that only this user can read.</summary>
    public void Save(string path) => AtomicFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(this, s_json));

    /// <summary>Whether requests may be sent to this address: unencrypted ones only to this machine.</summary>
    public static bool IsSafeAddress(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback));

    /// <summary>Throws if a setting is missing or invalid.</summary>
    public void Check()
    {
        if (!IsSafeAddress(Address))
            throw new FormatException("the address must be https, or http on this machine");
        if (PrivacyPage.Length > 0 && !(Uri.TryCreate(PrivacyPage, UriKind.Absolute, out var page) && page.Scheme is "https" or "http"))
            throw new FormatException("the privacy page is no web address");
        foreach (var key in (string[])[LoginClientKey, LoginServerKey])
        {
            if (key.Length != 2 * LoginCipher.KeyBytes || !key.All(char.IsAsciiHexDigit))
                throw new FormatException("a login key has 64 hexadecimal digits");
        }
    }
}
