namespace Zorth.Practice;

/// <summary>A period in which premium ran without a break; part of <see cref="LastPlayedState"/>.</summary>
public sealed record PremiumTime(DateTimeOffset From, DateTimeOffset Until);
