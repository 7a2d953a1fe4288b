namespace Zorth.Practice;

/// <summary>The guild that invites the player in a week; a part of <see cref="GuildRequestsState"/>.</summary>
public sealed record GuildInvitation(int Week, uint Guild);
