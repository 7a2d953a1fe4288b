using System.Text.Json;
using System.Text.Json.Serialization;
using Zorth.Engine;

namespace Zorth.Rules.Net;

/// <summary>What the game must know of a server: a small file given with <c>--environment</c>, or what the practice server made up.</summary>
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

    /// <summary>Where its owner tells what is kept of the players. With it they are asked for their consent; without it nothing is kept.</summary>
    public string PrivacyPage { get; init; } = "";

    /// <summary>What a practice server found of the captain's files where they aren't whole, until somebody plays there.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? AccountFate { get; init; }

    /// <summary>Where those files lie.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? AccountFolder { get; init; }

    /// <summary>Reads a settings file; says what is wrong with it.</summary>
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

    /// <summary>Writes the settings where only this user can read them.</summary>
    public void Save(string path) => AtomicFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(this, s_json));

    /// <summary>Whether requests may go to this address: in the clear only to this very machine.</summary>
    public static bool IsSafeAddress(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || (uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback));

    /// <summary>Throws if the game can't play with these.</summary>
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
