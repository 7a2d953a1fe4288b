using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// The page of private chats. Lists everybody with whom the player can have one: friends, members of the guild, and those who have written already.
/// Or shows one of these chats. It receives people and messages even before it is opened for the first time.
/// </summary>
public sealed class PrivateChats : Behaviour
{
    [Bound] private PrivateChatWindow m_privateChatWindowPrefab = null!;
    [Bound] private SceneObject m_chatWindowRoot = null!;
    [Bound] private SceneObject m_chatListView = null!;
    [Bound] private SceneObject m_chatView = null!;
    [Bound] private CountBubble m_countBubble = null!;
    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private TextLocalizer m_online = null!;
    [Bound] private SceneObject m_nobody = null!;
    private readonly Dictionary<uint, ChatSortingKey> m_people = [];
    private readonly Dictionary<uint, PrivateChatWindow> m_chatWindows = [];
    private readonly List<ChatSortingKey> m_sorted = [];
    private bool m_dirty = true;

    /// <summary>The chat that is open; null while the list is shown.</summary>
    public PrivateChatWindow? ActiveWindow { get; private set; }

    public CountBubble CountBubble => m_countBubble;

    /// <summary>The people in the list, in its order.</summary>
    public IReadOnlyList<ChatSortingKey> People => m_sorted;

    /// <summary>The windows of all chats, by the other player's id. Not an interface, because a loop over that allocates memory, and one runs in every frame.</summary>
    public Dictionary<uint, PrivateChatWindow> Windows => m_chatWindows;

    private static GroupAddress ChannelOf(uint id) => GroupAddress.MakePrivate(PlayedMap.PlayerID, id);

    private static bool IsOnline(uint id) => SocialController.Instance?.IsOnline(id) == true;

    /// <summary>Called when the player enters the harbour.</summary>
    public void Prepare() => ChatSortingKey.BaseTime = Account.Current.ServerNow.UtcDateTime;

    protected override void OnCreate() => m_scrollRect.OnPopulate += PopulateEntry;

    protected override void OnEnable() => m_dirty = true;

    protected override void OnLateUpdate()
    {
        if (!m_dirty || !m_chatListView.ActiveInScene)
            return;
        m_dirty = false;
        Sort();
        m_online.SetArguments(m_sorted.Count(key => key.OnlineStatus));
        m_nobody.Active = m_sorted.Count == 0;
        m_scrollRect.Prepare(m_sorted.Count, false);
        m_scrollRect.ForceUpdate(true);
    }

    private void Sort()
    {
        m_sorted.Clear();
        m_sorted.AddRange(m_people.Values);
        m_sorted.Sort();
    }

    private void PopulateEntry(SceneObject entry, int index)
    {
        var key = m_sorted[index];
        var isLastRecent = key.IsRecent() && index + 1 < m_sorted.Count && !m_sorted[index + 1].IsRecent();
        entry.Require<PrivateChatButton>().Prepare(key.MemberInfo, UnreadOf(key.MemberInfo.id), isLastRecent, OpenConversation);
    }

    private int UnreadOf(uint id) => m_chatWindows.TryGetValue(id, out var window) ? window.NewMessageCount : 0;

    /// <summary>Updates the number of unread messages on the tab and in the list.</summary>
    public void UpdateUnreadCount()
    {
        m_countBubble.Count = m_chatWindows.Values.Sum(window => window.NewMessageCount);
        m_dirty = true;
    }

    private ChatSortingKey AddOrUpdate(MemberInfo info)
    {
        if (!m_people.TryGetValue(info.id, out var key))
            m_people[info.id] = key = new ChatSortingKey(info);
        (key.MemberInfo, key.OnlineStatus, m_dirty) = (info, IsOnline(info.id), true);
        return key;
    }

    private PrivateChatWindow GetOrAddWindow(MemberInfo info)
    {
        if (!m_chatWindows.TryGetValue(info.id, out var window))
        {
            m_privateChatWindowPrefab.Object.Active = false;
            m_chatWindows[info.id] = window = m_privateChatWindowPrefab.Object.Copy(m_chatWindowRoot, $"Talk {info.id}").Require<PrivateChatWindow>();
            window.Owner = this;
            window.Group = ChannelOf(info.id);
        }
        window.Prepare(info);
        return window;
    }

    /// <summary>Adds a chat that the server has stored.</summary>
    public void AddConversation(Conversation conversation)
    {
        if (conversation.member_info is not { id: > 0 } info || info.id == PlayedMap.PlayerID)
            return;
        KnownPlayers.Remember(info);
        AddOrUpdate(info).LastActivity = conversation.latest_timestamp_utc;
        if (m_chatWindows.ContainsKey(info.id))
            return;
        var window = GetOrAddWindow(info);
        window.LastSeenSequence = conversation.latest_sequence;
        if (conversation.latest_sequence < conversation.sequence_seen)
            Log.Warning($"More of the talk with {info.id} was read than there is");
        else
            window.NewMessageCount += (int)(conversation.latest_sequence - conversation.sequence_seen);
        UpdateUnreadCount();
    }

    /// <summary>Adds a friend or a guild member to the list, or updates their data.</summary>
    public void AddPerson(MemberInfo info)
    {
        if (info.id == PlayedMap.PlayerID || KnownPlayers.IsBlocked(info.id))
            return;
        AddOrUpdate(info);
        if (m_chatWindows.TryGetValue(info.id, out var window))
            window.Prepare(info);
    }

    /// <summary>Called when somebody is no longer a friend or guild member, or was blocked. Removes them from the list, unless they are still one of both or there are messages.</summary>
    public void RemovePerson(MemberInfo info)
    {
        if (!m_people.TryGetValue(info.id, out var key))
            return;
        m_dirty = true;
        var window = m_chatWindows.GetValueOrDefault(info.id);
        // The chat that is open stays as well.
        if (key.LastActivity > 0 || window is { MessageCount: > 0 } || window != null && window == ActiveWindow || PrivateChatWindow.IsInContact(info.id))
        {
            key.OnlineStatus = IsOnline(info.id);
            window?.Prepare(info);
            return;
        }
        Remove(info.id);
    }

    private void Remove(uint id)
    {
        if (m_chatWindows.Remove(id, out var window))
        {
            if (window == ActiveWindow)
                ClosePrivateChat();
            window.Object.Destroy();
        }
        m_people.Remove(id);
        UpdateUnreadCount();
    }

    /// <summary>Requests the messages of somebody who was blocked until now: the server held them back.</summary>
    public void ReloadMessages(uint id) => m_chatWindows.GetValueOrDefault(id)?.RequestMessages();

    public void OnMessageReceived(GroupMessage msg)
    {
        foreach (var window in m_chatWindows.Values)
            window.OnMessageReceived(msg);
        if (GroupAddress.FromRepr(msg.Group) is not { Type: Data.Group.Type.Private } talk)
            return;
        var (left, right) = talk.GetUserIdPair();
        // The order of the recent ones doesn't change while the player looks at it.
        if (m_people.TryGetValue(left == PlayedMap.PlayerID ? right : left, out var key) && !key.IsRecent())
            (key.LastActivity, m_dirty) = ((ulong)Math.Max(0, msg.timestamp_utc), true);
    }

    public void OnlineStatusChanged(uint userID)
    {
        if (!m_people.TryGetValue(userID, out var key))
            return;
        (key.OnlineStatus, m_dirty) = (IsOnline(userID), true);
        if (m_chatWindows.TryGetValue(userID, out var window))
            window.Prepare(key.MemberInfo);
    }

    public void OpenConversation(MemberInfo info)
    {
        AddOrUpdate(info);
        if (ActiveWindow != null)
            ActiveWindow.Object.Active = false;
        var window = ActiveWindow = GetOrAddWindow(info);
        m_chatListView.Active = false;
        m_chatView.Active = window.Object.Active = true;
        if (window.MessageCount < window.MESSAGES_PER_REQUEST && window.LoadMoreAvailable)
        {
            if (window.MessageCount > 0)
                window.LoadMoreMessages();
            else
                window.RequestMessages();
        }
        window.UpdateSeenMessages();
        window.InputField?.Activate();
    }

    public void ClosePrivateChat()
    {
        var closed = ActiveWindow;
        closed?.Object.Active = false;
        ActiveWindow = null;
        m_chatListView.Active = true;
        m_chatView.Active = false;
        m_dirty = true;
        if (closed != null && KnownPlayers.IsBlocked(closed.MemberInfo.id))
            RemovePerson(closed.MemberInfo);
    }

    /// <summary>Deletes a chat, also on the server. The person is removed from the list until there is a new message, even if they are a friend.</summary>
    public void RemoveConversation(uint userId)
    {
        if (!m_chatWindows.TryGetValue(userId, out var window))
            return;
        var seen = window.LastSeenSequence;
        Remove(userId);
        ChatController.Instance?.RemoveConversation(ChannelOf(userId), seen);
    }

    public void FindCaptain() => SearchPlayerDialog.Create().Show();
}
