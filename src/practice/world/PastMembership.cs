namespace Zorth.Practice;

/// <summary>A captain's time in a guild that is over; a part of <see cref="GuildRegisterState"/>.</summary>
public sealed record PastMembership(uint Skipper, uint Guild, DateTimeOffset From, DateTimeOffset Until);
