namespace Zorth.Practice;

/// <summary>A table or text file that clients keep a copy of.</summary>
public sealed record DataFile(string Name, string Hash, byte[] Bytes);
