using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>Friends, requests and blocks by the captain's number; part of the account.</summary>
[Formerly("Acquaintances")]
public sealed class FriendState
{
    public Dictionary<uint, Relationship> People = [];
}
