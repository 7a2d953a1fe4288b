namespace Zorth.Practice;

/// <summary>A table or text file that clients download and keep.</summary>
/// <param name="Name">The file name without extension.</param>
/// <param name="Hash">The SHA-1 hash of the content, in lower-case hexadecimal.</param>
public sealed record DataFile(string Name, string Hash, byte[] Bytes);
