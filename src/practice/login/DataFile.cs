namespace Zorth.Practice;

/// <summary>A table or text file that clients download and keep.</summary>
public sealed record DataFile(string Name, string Hash, byte[] Bytes);
