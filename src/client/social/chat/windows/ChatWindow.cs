using System.Text;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// Shows the messages of one or more channels in the order of time, counts the unread ones, and sends what the player writes. It receives messages
/// even before it is opened for the first time. The inbox is such a window; other kinds of chat derive from this class.
/// </summary>
public partial class ChatWindow : Behaviour
{
    /// <summary>Messages that the client itself makes are numbered from here on; those of the server have lower numbers.</summary>
    public const uint FirstLocalSequence = 0xFFFFFF00;

    private const uint None = uint.MaxValue;

    /// <summary>The most messages that are requested at once.</summary>
    [Bound] public uint MESSAGES_PER_REQUEST = 32;

    [Bound] private ZorthScrollRect m_scrollRect = null!;
    [Bound] private InputField? m_inputField;
    [Bound] private CountBubble? m_countBubble;
    [Bound] private List<SceneObject> m_withChannel = [];
    [Bound] private List<SceneObject> m_withoutChannel = [];
    private readonly List<GroupMessage> m_messages = [];

    /// <summary>The messages that were added to the badge's number one by one, and are subtracted when they are removed.</summary>
    private readonly HashSet<GroupMessage> m_counted = [];
    private uint m_firstReceivedMessageSequence = None;
    private int m_maxMessageBytes;
    private bool m_keepsTyping;

    /// <summary>Returns true for messages that are not to be shown.</summary>
    public Func<GroupMessage, bool>? IsMessageHidden { get; set; }

    /// <summary>The channels whose messages are shown. Setting them stores what was read of the old ones; their messages stay.</summary>
    public IReadOnlyList<GroupAddress> Groups
    {
        get => m_groups;
        set
        {
            WriteGroupStats();
            m_groups = [.. value];
            foreach (var o in m_withoutChannel)
                o.Active = m_groups.Count == 0;
            foreach (var o in m_withChannel)
                o.Active = m_groups.Count > 0;
            ReadGroupStats();
        }
    }

    /// <summary>The first channel. Setting it replaces all channels by this one, or by none.</summary>
    public GroupAddress? Group
    {
        get => m_groups.Count > 0 ? m_groups[0] : null;
        set => Groups = value is { } group ? [group] : [];
    }

    public int MessageCount => m_messages.Count;

    public CountBubble? CountBubble { get => m_countBubble; set => m_countBubble = value; }

    public InputField? InputField => m_inputField;

    /// <summary>The last message, whether read or not.</summary>
    public GroupMessage? Newest => m_messages.Count > 0 ? m_messages[^1] : null;

    protected override void OnCreate() => m_maxMessageBytes = StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES");

    protected override void OnEnable()
    {
        if (m_inputField != null)
            m_inputField.Filter = OnValidateInput;
        m_countBubble?.Count = 0;
        m_counted.Clear();
        m_lastSequence = null;
    }

    protected override void OnDisable() => WriteGroupStats();

    protected override void OnPause(bool paused)
    {
        if (paused && IsOn)
            WriteGroupStats();
    }

    protected override void OnQuit() => OnPause(true);

    /// <summary>Whether the window shows a channel.</summary>
    public bool Match(ulong address)
    {
        for (var i = 0; i < m_groups.Count; i++)
        {
            if (m_groups[i].Repr == address)
                return true;
        }
        return false;
    }

    public void OnMessageReceived(GroupMessage msg)
    {
        if (!Match(msg.Group))
            return;
        if (msg.sequence < FirstLocalSequence)
            m_firstReceivedMessageSequence = Math.Min(m_firstReceivedMessageSequence, msg.sequence);
        if (IsMessageHidden?.Invoke(msg) == true)
        {
            Skip(msg);
            if (m_lastSequence is { } last)
                CountUnread(last);
            return;
        }
        if (msg.historical && !CountsOldMessages && m_lastSeenTimestamps.GetValueOrDefault(msg.Group) == 0)
            m_firstVisits.TryAdd(msg.Group, Account.Current.ServerTime);
        var index = m_messages.BinarySearch(msg, GroupMessageComparer.Instance);
        if (index >= 0)
            return;
        m_messages.Insert(~index, msg);
        // A message that isn't the newest of its channel is old history, and not counted.
        for (var i = m_messages.Count - 1; i > ~index && msg.sequence < FirstLocalSequence; i--)
        {
            if (m_messages[i].Group == msg.Group && m_messages[i].sequence < FirstLocalSequence)
                return;
        }
        if (Object.ActiveInScene)
            UpdateSeenMessages();
        else if (IsNew(msg))
        {
            m_counted.Add(msg);
            IncrementMessageCounter();
        }
    }

    private bool IsNew(GroupMessage msg) => msg.historical
        ? IsTracking && msg.timestamp_utc > Math.Max(m_lastSeenTimestamps.GetValueOrDefault(msg.Group), m_firstVisits.GetValueOrDefault(msg.Group))
        : msg.sequence < FirstLocalSequence && msg.sequence > m_lastSeenSequences.GetValueOrDefault(msg.Group);

    /// <summary>Whether a message counts as unread. One that the client itself made is marked as historical until it has been shown.</summary>
    private bool IsUnread(GroupMessage msg) => msg.sequence < FirstLocalSequence ? IsNew(msg) : msg.historical;

    public void RemoveMessage(GroupMessage msg)
    {
        var index = m_messages.BinarySearch(msg, GroupMessageComparer.Instance);
        if (index < 0)
        {
            Log.Error($"Message {msg.sequence} not found!");
            return;
        }
        m_messages.RemoveAt(index);
        Skip(msg);
        if (m_counted.Remove(msg) && m_lastSequence == null && m_countBubble is { Count: > 0 } badge)
            badge.Count--;
        else if (!IsOn && m_lastSequence is { } last)
            CountUnread(last);
        var shown = m_shown.FindIndex(entry => entry.Message == msg);
        if (shown >= 0)
            Release(shown);
    }

    /// <summary>Removes all messages of a player.</summary>
    public void RemoveMessages(uint userid)
    {
        var sender = new GroupAddress(Data.Group.Type.Client, userid).Repr;
        for (var i = m_messages.Count - 1; i >= 0; i--)
        {
            if (m_messages[i].sender == sender)
                RemoveMessage(m_messages[i]);
        }
    }

    public GroupMessage? FindMessage(Predicate<GroupMessage> filter) => m_messages.Find(filter);

    public GroupMessage? FindLastMessage(Predicate<GroupMessage> filter) => m_messages.FindLast(filter);

    public int CountMessages(Predicate<GroupMessage> filter)
    {
        var count = 0;
        foreach (var message in m_messages)
            count += filter(message) ? 1 : 0;
        return count;
    }

    /// <summary>Called for each new message while the window isn't open.</summary>
    protected virtual void IncrementMessageCounter()
    {
        if (m_lastSequence is { } last)
            CountUnread(last);
        else
            m_countBubble?.Count += 1;
    }

    /// <summary>Called for new messages while the window is open.</summary>
    public virtual void UpdateSeenMessages() { }

    /// <summary>Removes all messages, as if none had been received.</summary>
    protected void ClearMessages()
    {
        ReleaseAll();
        m_messages.Clear();
        m_counted.Clear();
        m_countBubble?.Count = 0;
        m_firstReceivedMessageSequence = None;
        if (Group is { } group)
            ChatMessageLoader.Instance?.CancelDownload(group);
    }

    /// <summary>Requests the messages from the number <paramref name="begin"/> up to, but without, <paramref name="end"/>. If that is too many, only the newest of them.</summary>
    public void RequestMessages(uint begin, uint end)
    {
        if (Group is { } group)
            ChatMessageLoader.Instance?.DownloadMessages(group, end - begin > MESSAGES_PER_REQUEST ? end - MESSAGES_PER_REQUEST : begin, end, true);
    }

    /// <summary>Requests the newest messages.</summary>
    public void RequestMessages()
    {
        if (Group is { } group)
            ChatMessageLoader.Instance?.DownloadMessages(group);
    }

    /// <summary>Requests messages older than the oldest received one.</summary>
    public void LoadMoreMessages()
    {
        if (m_firstReceivedMessageSequence is not None and var first)
            RequestMessages(first < MESSAGES_PER_REQUEST ? 0 : first - MESSAGES_PER_REQUEST, first);
    }

    /// <summary>Whether there may be older messages, and none are being loaded.</summary>
    public bool LoadMoreAvailable => Group is { } group && ChatMessageLoader.Instance is { } loader
        && !loader.WaitingForMessages(group) && loader.LastRequestMessagesReceived(group) is null or > 0;

    /// <summary>Sends what the player has written. The message is shown when it comes back from the server.</summary>
    public void SendMessage()
    {
        if (Group is not { } group || m_inputField is not { Text.Length: > 0 } input)
            return;
        m_keepsTyping = input.IsTyping;
        if (string.IsNullOrWhiteSpace(input.Text))
            return;
        var message = new Chat { Group = group.Repr, message = ChatController.ChatColorCode is { } colour ? "/% " + colour + input.Text : input.Text };
        if (ChatController.SenderPrefix)
            message.sender_prefix = true;
        ChatController.SendChat(message);
        input.Text = "";
        GoToNewest();
    }

    /// <summary>Returns the character, or '\\0' if the text would get longer than the server allows.</summary>
    public char OnValidateInput(string text, int charIndex, char addedChar)
    {
        // A surrogate pair is accepted or refused as a whole.
        if (char.IsLowSurrogate(addedChar))
            return charIndex > 0 && charIndex <= text.Length && char.IsHighSurrogate(text[charIndex - 1]) ? addedChar : '\0';
        var size = char.IsHighSurrogate(addedChar) ? 4 : Encoding.UTF8.GetByteCount([addedChar]);
        return Encoding.UTF8.GetByteCount(text) + size > m_maxMessageBytes ? '\0' : addedChar;
    }

    protected override void OnUpdate()
    {
        // Enter has deactivated the field: the player can go on writing.
        if (m_keepsTyping)
        {
            m_keepsTyping = false;
            m_inputField?.Activate();
        }
        if (m_groups.Count > 0)
            UpdateViews();
    }
}
