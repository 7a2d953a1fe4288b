namespace Zorth.Practice;

/// <summary>The player's friends, friend requests and blocked captains, by the captain's number; part of the account.</summary>
[Formerly("Acquaintances")]
public sealed class FriendState
{
    public Dictionary<uint, Relationship> People = [];
}
