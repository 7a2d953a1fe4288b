namespace Zorth.Practice;

/// <summary>Messages that are sent together, since a client must handle them in one go.</summary>
public sealed record MessageBatch(object[] Messages);
