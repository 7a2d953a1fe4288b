namespace Zorth.Practice;

/// <summary>When an invitation or a join request was sent, and when it will be answered; a part of <see cref="GuildRequestsState"/> and <see cref="GuildMemberState"/>.</summary>
public sealed record GuildRequest(DateTimeOffset Sent, DateTimeOffset Answered);
