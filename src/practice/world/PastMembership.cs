namespace Zorth.Practice;

/// <summary>A captain's former membership in a guild; part of <see cref="GuildRegisterState"/>.</summary>
public sealed record PastMembership([property: Formerly("Skipper")] uint Captain, uint Guild, DateTimeOffset From, DateTimeOffset Until);
