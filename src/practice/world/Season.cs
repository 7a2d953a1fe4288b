namespace Zorth.Practice;

/// <summary>A season of the leagues; the first one has number 1.</summary>
public sealed record Season(uint Number, DateTimeOffset Start, DateTimeOffset End);
