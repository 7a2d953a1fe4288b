using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>Whether a captain is a friend, has a request open or is blocked; a part of <see cref="FriendState"/>.</summary>
public sealed class Relationship
{
    public Status? Friendship;
    public bool IsBlocked;
    public DateTimeOffset Since;

    /// <summary>When the captain will answer the player's request.</summary>
    public DateTimeOffset? AnswersAt;
}
