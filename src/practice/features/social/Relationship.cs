using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>Whether a captain is a friend, has a request open or is blocked; a part of <see cref="FriendState"/>.</summary>
public sealed class Relationship
{
    /// <summary>Null if the captain is neither a friend nor has a request open.</summary>
    public Status? Friendship;
    public bool IsBlocked;

    /// <summary>When <see cref="Friendship"/> was set.</summary>
    public DateTimeOffset Since;

    /// <summary>When the captain will answer the player's friend request.</summary>
    public DateTimeOffset? AnswersAt;
}
