namespace Zorth.Practice;

/// <summary>Friends, requests and blocks by the captain's number; part of the account.</summary>
[Formerly("Acquaintances")]
public sealed class FriendState
{
    public Dictionary<uint, Relationship> People = [];
}
