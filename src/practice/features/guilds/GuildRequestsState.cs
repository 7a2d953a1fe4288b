namespace Zorth.Practice;

/// <summary>The player's requests to join guilds, and the guild that invites the player; part of the account.</summary>
[Formerly("GuildLetters")]
public sealed class GuildRequestsState
{
    /// <summary>The player's open requests, by the guild.</summary>
    public Dictionary<uint, GuildRequest> Requests = [];

    /// <summary>The guild that invites the player this week. It is kept, so that it stays the same when the player or the guilds grow stronger.</summary>
    [Formerly("Suit")]
    public GuildInvitation? Invitation;

    /// <summary>The week in which the player last declined an invitation.</summary>
    [Formerly("Refused")]
    public int? RefusedWeek;

    /// <summary>When the player joined guilds within the last day: after too many, the player has to wait.</summary>
    public List<DateTimeOffset> Joins = [];
}
