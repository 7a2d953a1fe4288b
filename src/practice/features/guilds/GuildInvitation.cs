using System.Text.Json.Serialization;

namespace Zorth.Practice;

/// <summary>The guild that invites the player in a week; a part of <see cref="GuildRequestsState"/>.</summary>
/// <param name="At">When the player got the invitation; null in older accounts, which didn't store it.</param>
public sealed record GuildInvitation(int Week, uint Guild, [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] DateTimeOffset? At);
