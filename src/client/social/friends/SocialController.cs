using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Friendships;

/// <summary>Keeps the player's friends, and who of them and of the guild is online.</summary>
public sealed partial class SocialController : SingletonPersistentBehaviour<SocialController>
{
    /// <summary>In seconds: somebody who is offline for a shorter time counts as online all the while.</summary>
    public const float OfflineWaitTime = 5;

    /// <summary>Who is online among the friends or in the guild.</summary>
    private sealed class Circle
    {
        public readonly Dictionary<uint, OnlineEntry> Online = [];
        public readonly Dictionary<uint, Routine> Leaving = [];
        public required ZorthEvent<uint, uint?> Came;
        public required ZorthEvent<uint> Went;
    }

    public static readonly ZorthEvent<Friend> OnFriendAdded = new();
    public static readonly ZorthEvent<Friend> OnFriendRemoved = new();

    /// <summary>Raised when the player has blocked somebody.</summary>
    public static readonly ZorthEvent<Friend> OnPlayerBlocked = new();
    public static readonly ZorthEvent<Friend> OnPlayerUnblocked = new();

    /// <summary>Raised with the player's id and their map, if it is known. Also raised if the player was online before, since the map may have changed.</summary>
    public static readonly ZorthEvent<uint, uint?> OnFriendOnline = new();
    public static readonly ZorthEvent<uint, uint?> OnGuildMemberOnline = new();
    public static readonly ZorthEvent<uint> OnFriendOffline = new();
    public static readonly ZorthEvent<uint> OnGuildMemberOffline = new();

    private readonly Circle m_friendCircle = new() { Came = OnFriendOnline, Went = OnFriendOffline };
    private readonly Circle m_guildCircle = new() { Came = OnGuildMemberOnline, Went = OnGuildMemberOffline };
    private Dictionary<uint, Friend> m_friends = [];

    /// <summary>Friends, and players with a friend request in either direction, by id.</summary>
    public IReadOnlyDictionary<uint, Friend> Friends => m_friends;

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        if (File.Exists(ShareFilePath))
            File.Delete(ShareFilePath);
        this.Listen<Friends>(OnFriends);
        this.Listen<UpdateFriends>(OnUpdateFriends);
        this.Listen<OnlineStatus>(OnOnlineStatus);
        this.Listen<OnlineStatusUpdate>(OnOnlineStatusUpdate);
        this.Listen<PlayerProfile2>(OnPlayerProfile2);
        this.Listen<PlayerProfileGetFailed>(msg => RequestNext(msg.user_id));
    }

    public Friend? GetFriend(uint userID) => m_friends.GetValueOrDefault(userID);

    /// <summary>Whether a player is a friend, and not only has a friend request.</summary>
    public bool IsFriend(uint userID) => GetFriend(userID)?.status == FriendStatus.Status.MUTUAL;

    /// <summary>Where a player is; null if offline. For a friend who is also in the guild there are two entries: the one with the higher map id counts.</summary>
    public OnlineEntry? GetOnlineStatus(uint userID)
    {
        var (friend, mate) = (m_friendCircle.Online.GetValueOrDefault(userID), m_guildCircle.Online.GetValueOrDefault(userID));
        return friend == null || mate != null && mate.map_id >= friend.map_id ? mate : friend;
    }

    public bool IsOnline(uint userID) => m_friendCircle.Online.ContainsKey(userID) || m_guildCircle.Online.ContainsKey(userID);

    public int OnlineFriendCount() => m_friendCircle.Online.Count;

    private void OnFriends(Friends msg)
    {
        ForgetRequests();
        // The list is replaced only after the events, since their listeners may read it.
        foreach (var friend in m_friends.Values)
            OnFriendRemoved.Invoke(friend);
        m_friends = [];
        foreach (var friend in msg.friends)
        {
            m_friends[friend.info.id] = friend;
            KnownPlayers.Remember(friend.info);
        }
        foreach (var friend in msg.friends)
            OnFriendAdded.Invoke(friend);
    }

    private static bool IsBlock(FriendStatus.Status status) => status is FriendStatus.Status.BLOCKED_BY_US or FriendStatus.Status.BLOCKED_BY_THEM or FriendStatus.Status.BLOCKED_MUTUAL;

    private void OnUpdateFriends(UpdateFriends msg)
    {
        foreach (var friend in msg.added)
        {
            KnownPlayers.Remember(friend.info);
            if (!IsBlock(friend.status))
            {
                m_friends[friend.info.id] = friend;
                OnFriendAdded.Invoke(friend);
                continue;
            }
            KnownPlayers.SetBlocked(friend.info.id, friend.status != FriendStatus.Status.BLOCKED_BY_THEM);
            if (m_friends.Remove(friend.info.id))
                OnFriendRemoved.Invoke(friend);
            (friend.status == FriendStatus.Status.BLOCKED_BY_THEM ? OnPlayerUnblocked : OnPlayerBlocked).Invoke(friend);
        }
        foreach (var friend in msg.removed)
        {
            if (IsBlock(friend.status))
                KnownPlayers.SetBlocked(friend.info.id, false);
            else
                m_friends.Remove(friend.info.id);
            (IsBlock(friend.status) ? OnPlayerUnblocked : OnFriendRemoved).Invoke(friend);
        }
    }

    private Circle? CircleOf(OnlineStatusContext.Context context) => context switch
    {
        OnlineStatusContext.Context.FRIENDS => m_friendCircle,
        OnlineStatusContext.Context.GUILD => m_guildCircle,
        _ => null,
    };

    private static void SetOnline(Circle circle, OnlineEntry entry)
    {
        if (circle.Leaving.Remove(entry.user_id, out var leaving))
            leaving.Stop();
        circle.Online[entry.user_id] = entry;
    }

    private static void RaiseOnline(Circle circle, OnlineEntry entry) => circle.Came.Invoke(entry.user_id, entry.map_idSpecified ? entry.map_id : null);

    private void OnOnlineStatus(OnlineStatus msg)
    {
        if (CircleOf(msg.context) is not { } circle)
            return;
        circle.Online.Clear();
        foreach (var entry in msg.online)
            SetOnline(circle, entry);
        foreach (var entry in msg.online)
            RaiseOnline(circle, entry);
    }

    private void OnOnlineStatusUpdate(OnlineStatusUpdate msg)
    {
        if (CircleOf(msg.context) is not { } circle)
            return;
        foreach (var entry in msg.online)
        {
            SetOnline(circle, entry);
            RaiseOnline(circle, entry);
        }
        foreach (var entry in msg.offline)
        {
            // Not a second time: the first routine would no longer be stopped if the player returned.
            if (!circle.Leaving.ContainsKey(entry.user_id))
                circle.Leaving[entry.user_id] = StartRoutine(Leave(circle, entry.user_id));
        }
    }

    private static IEnumerator Leave(Circle circle, uint userID)
    {
        yield return Wait.Seconds(OfflineWaitTime);
        circle.Leaving.Remove(userID);
        if (circle.Online.Remove(userID))
            circle.Went.Invoke(userID);
    }
}
