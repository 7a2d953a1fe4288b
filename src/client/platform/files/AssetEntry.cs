namespace Zorth.Client.Platform;

/// <summary>One data file of the login's list: its name, the SHA-1 of its bytes in lower-case hexadecimal digits, and where to get it.</summary>
public sealed record AssetEntry(string Name, string Hash, string URI)
{
    /// <summary>The hash becomes a file name and the name a cell of the index, so neither may hold anything else.</summary>
    public bool IsSafe => IsHash(Hash) && Name.Length > 0 && Name.AsSpan().IndexOfAny('\t', '\n', '\r') < 0;

    public static bool IsHash(string text) => text.Length == 40 && text.All(char.IsAsciiHexDigitLower);
}
