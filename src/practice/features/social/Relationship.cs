using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>How one captain stands to the player; a part of <see cref="FriendState"/>.</summary>
public sealed class Relationship
{
    public Status? Friendship;
    public bool IsBlocked;
    public DateTimeOffset Since;

    /// <summary>When the captain will answer a request.</summary>
    public DateTimeOffset? AnswersAt;
}
