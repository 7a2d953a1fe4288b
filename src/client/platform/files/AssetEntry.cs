namespace Zorth.Client.Platform;

/// <summary>A data file that the login service lists.</summary>
/// <param name="Hash">The SHA-1 of its bytes, in lower-case hexadecimal digits.</param>
/// <param name="URI">Where to download it.</param>
public sealed record AssetEntry(string Name, string Hash, string URI)
{
    /// <summary>Whether the hash can be used as a file name, and the name in a line of the index.</summary>
    public bool IsSafe => IsHash(Hash) && Name.Length > 0 && Name.AsSpan().IndexOfAny('\t', '\n', '\r') < 0;

    public static bool IsHash(string text) => text.Length == 40 && text.All(char.IsAsciiHexDigitLower);
}
