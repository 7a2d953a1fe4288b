using System.Text;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// Shows the messages of one channel or several in time order, counts what the player hasn't seen, and sends what the player writes. It takes
/// messages before it has ever been open. The post is such a window; other kinds build on it.
/// </summary>
public partial class ChatWindow : Behaviour
{
    /// <summary>Entries made here have numbers from this one on; the server's are lower.</summary>
    public const uint FirstLocalSequence = 0xFFFFFF00;

    private const uint None = uint.MaxValue;

    /// <summary>The widest page of history that is asked for at once.</summary>
    [Bound] public uint MESSAGES_PER_REQUEST = 32;

    [Bound] private ZorthScrollRect m_scrollRect = null!;
    [Bound] private InputField? m_inputField;
    [Bound] private CountBubble? m_countBubble;
    [Bound] private List<SceneObject> m_withChannel = [];
    [Bound] private List<SceneObject> m_withoutChannel = [];
    private readonly List<GroupMessage> m_messages = [];

    /// <summary>Those that the badge has counted one by one: only they are counted off again.</summary>
    private readonly HashSet<GroupMessage> m_counted = [];
    private uint m_firstReceivedMessageSequence = None;
    private int m_maxMessageBytes;
    private bool m_writesOn;

    /// <summary>True keeps a message out.</summary>
    public Func<GroupMessage, bool>? IsMessageHidden { get; set; }

    /// <summary>The channels shown. Replacing them keeps what was read of the old ones, and the messages.</summary>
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

    /// <summary>The first channel; setting it leaves that one or none.</summary>
    public GroupAddress? Group
    {
        get => m_groups.Count > 0 ? m_groups[0] : null;
        set => Groups = value is { } group ? [group] : [];
    }

    public int MessageCount => m_messages.Count;

    public CountBubble? CountBubble { get => m_countBubble; set => m_countBubble = value; }

    public InputField? InputField => m_inputField;

    /// <summary>The last message, whoever may have read it.</summary>
    public GroupMessage? Newest => m_messages.Count > 0 ? m_messages[^1] : null;

    protected override void OnCreate() => m_maxMessageBytes = StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES");

    protected override void OnEnable()
    {
        if (m_inputField != null)
            m_inputField.Filter = OnValidateInput;
        m_countBubble?.Count = 0;
        m_counted.Clear();
        m_last = null;
    }

    protected override void OnDisable() => WriteGroupStats();

    protected override void OnPause(bool paused)
    {
        if (paused && IsOn)
            WriteGroupStats();
    }

    protected override void OnQuit() => OnPause(true);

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
            PassOver(msg);
            if (m_last is { } last)
                CountUnread(last);
            return;
        }
        if (msg.historical && !CountsOldTalk && m_lastSeenTimestamps.GetValueOrDefault(msg.Group) == 0)
            m_cameAt.TryAdd(msg.Group, Account.Current.ServerTime);
        var place = m_messages.BinarySearch(msg, GroupMessageComparer.Instance);
        if (place >= 0)
            return;
        m_messages.Insert(~place, msg);
        // Old talk that was asked for. Letters of another channel, and those made here, may be younger than what comes now.
        for (var i = m_messages.Count - 1; i > ~place && msg.sequence < FirstLocalSequence; i--)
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
        ? IsTracking && msg.timestamp_utc > Math.Max(m_lastSeenTimestamps.GetValueOrDefault(msg.Group), m_cameAt.GetValueOrDefault(msg.Group))
        : msg.sequence < FirstLocalSequence && msg.sequence > m_lastSeenSequences.GetValueOrDefault(msg.Group);

    /// <summary>An entry made here is marked as history until it has been shown.</summary>
    private bool IsWaiting(GroupMessage msg) => msg.sequence < FirstLocalSequence ? IsNew(msg) : msg.historical;

    public void RemoveMessage(GroupMessage msg)
    {
        var index = m_messages.BinarySearch(msg, GroupMessageComparer.Instance);
        if (index < 0)
        {
            Log.Error($"Message {msg.sequence} not found!");
            return;
        }
        m_messages.RemoveAt(index);
        PassOver(msg);
        if (m_counted.Remove(msg) && m_last == null && m_countBubble is { Count: > 0 } badge)
            badge.Count--;
        else if (!IsOn && m_last is { } last)
            CountUnread(last);
        var shown = m_shown.FindIndex(entry => entry.Message == msg);
        if (shown >= 0)
            Release(shown);
    }

    /// <summary>Removes all that a player sent.</summary>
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

    /// <summary>A message came that the player doesn't see.</summary>
    protected virtual void IncrementMessageCounter()
    {
        if (m_last is { } last)
            CountUnread(last);
        else
            m_countBubble?.Count += 1;
    }

    /// <summary>The player sees what came.</summary>
    public virtual void UpdateSeenMessages() { }

    /// <summary>Takes all messages out, as before the first.</summary>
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

    /// <summary>Asks for messages up to, but without, the end: a page of them at most.</summary>
    public void RequestMessages(uint begin, uint end)
    {
        if (Group is { } group)
            ChatMessageLoader.Instance?.DownloadMessages(group, end - begin > MESSAGES_PER_REQUEST ? end - MESSAGES_PER_REQUEST : begin, end, true);
    }

    /// <summary>Asks for the newest page.</summary>
    public void RequestMessages()
    {
        if (Group is { } group)
            ChatMessageLoader.Instance?.DownloadMessages(group);
    }

    /// <summary>Asks for the page before the oldest message that has come.</summary>
    public void LoadMoreMessages()
    {
        if (m_firstReceivedMessageSequence is not None and var first)
            RequestMessages(first < MESSAGES_PER_REQUEST ? 0 : first - MESSAGES_PER_REQUEST, first);
    }

    public bool LoadMoreAvailable => Group is { } group && ChatMessageLoader.Instance is { } loader
        && !loader.WaitingForMessages(group) && loader.LastRequestMessagesReceived(group) is null or > 0;

    /// <summary>Sends what is written. It appears when the server hands it on, as to everybody else.</summary>
    public void SendMessage()
    {
        if (Group is not { } group || m_inputField is not { Text.Length: > 0 } input)
            return;
        m_writesOn = input.IsTyping;
        if (string.IsNullOrWhiteSpace(input.Text))
            return;
        var message = new Chat { Group = group.Repr, message = ChatController.ChatColorCode is { } colour ? "/% " + colour + input.Text : input.Text };
        if (ChatController.SenderPrefix)
            message.sender_prefix = true;
        ChatController.Say(message);
        input.Text = "";
        GoToNewest();
    }

    /// <summary>Refuses a character that would make the text longer in bytes than the server takes.</summary>
    public char OnValidateInput(string text, int charIndex, char addedChar)
    {
        // A character of two parts comes or stays away as a whole.
        if (char.IsLowSurrogate(addedChar))
            return charIndex > 0 && charIndex <= text.Length && char.IsHighSurrogate(text[charIndex - 1]) ? addedChar : '\0';
        var size = char.IsHighSurrogate(addedChar) ? 4 : Encoding.UTF8.GetByteCount([addedChar]);
        return Encoding.UTF8.GetByteCount(text) + size > m_maxMessageBytes ? '\0' : addedChar;
    }

    protected override void OnUpdate()
    {
        // Enter ends the typing; in a talk one goes on.
        if (m_writesOn)
        {
            m_writesOn = false;
            m_inputField?.Activate();
        }
        if (m_groups.Count > 0)
            KeepEntries();
    }
}
