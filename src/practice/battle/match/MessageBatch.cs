namespace Zorth.Practice;

/// <summary>Messages that a client must handle in one go.</summary>
public sealed record MessageBatch(object[] Messages);
