using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// Receives all chat messages from the server and raises an event for each. Those of a requested page of history are held back until the page is
/// complete, and then come in order.
/// </summary>
public sealed class ChatMessageLoader : SingletonBehaviour<ChatMessageLoader>
{
    private sealed record MessageLoadOperation(uint? Begin, uint? End, bool Reverse)
    {
        public readonly List<GroupMessage> Messages = [];

        public bool Covers(GroupMessage msg) => msg.historical && (Begin == null || msg.sequence >= Begin) && (End == null || msg.sequence < End);
    }

    public static readonly ZorthEvent<GroupMessage> OnMessageReceived = new();

    /// <summary>Raised when a requested page is complete, with the channel and the number of messages.</summary>
    public static readonly ZorthEvent<ulong, int> OnMessageDownloadCompleted = new();

    private readonly Dictionary<ulong, MessageLoadOperation> m_loadOperations = [];
    private readonly Dictionary<ulong, int> m_lastLoadMessagesReceived = [];

    protected override void OnEnable()
    {
        this.Listen<GroupMessage>(OnGroupMessage);
        this.Listen<MessageDownloadComplete>(OnMessageDownloadComplete);
    }

    /// <summary>Requests the newest messages of a channel.</summary>
    public void DownloadMessages(GroupAddress address)
    {
        if (m_loadOperations.TryAdd(address.Repr, new MessageLoadOperation(null, null, false)))
            RealtimeConnection.Send(new DownloadMessages { address = address.Repr });
    }

    /// <summary>Requests the messages of a channel from the number <paramref name="begin"/> up to, but without, <paramref name="end"/>.</summary>
    /// <param name="reverse">Whether <see cref="OnMessageReceived"/> is raised for the newest one first.</param>
    public void DownloadMessages(GroupAddress address, uint begin, uint end, bool reverse)
    {
        if (m_loadOperations.TryAdd(address.Repr, new MessageLoadOperation(begin, end, reverse)))
            RealtimeConnection.Send(new DownloadMessages { address = address.Repr, begin = begin, end = end });
    }

    /// <summary>Forgets the current request and the result of the last one.</summary>
    public void CancelDownload(GroupAddress address)
    {
        m_loadOperations.Remove(address.Repr);
        m_lastLoadMessagesReceived.Remove(address.Repr);
    }

    public bool WaitingForMessages(GroupAddress address) => m_loadOperations.ContainsKey(address.Repr);

    /// <summary>How many messages the last complete page had; null before the first.</summary>
    public int? LastRequestMessagesReceived(GroupAddress address) => m_lastLoadMessagesReceived.TryGetValue(address.Repr, out var count) ? count : null;

    private void OnGroupMessage(GroupMessage msg)
    {
        if (m_loadOperations.TryGetValue(msg.Group, out var load) && load.Covers(msg))
            load.Messages.Add(msg);
        else
            OnMessageReceived.Invoke(msg);
    }

    private void OnMessageDownloadComplete(MessageDownloadComplete msg)
    {
        if (!m_loadOperations.TryGetValue(msg.group_id, out var load))
            return;
        load.Messages.Sort((a, b) => load.Reverse ? b.sequence.CompareTo(a.sequence) : a.sequence.CompareTo(b.sequence));
        try
        {
            foreach (var message in load.Messages)
                OnMessageReceived.Invoke(message);
        }
        finally
        {
            // A listener may have cancelled it, and begun another.
            if (m_loadOperations.GetValueOrDefault(msg.group_id) == load)
            {
                m_loadOperations.Remove(msg.group_id);
                m_lastLoadMessagesReceived[msg.group_id] = load.Messages.Count;
            }
        }
        OnMessageDownloadCompleted.Invoke(msg.group_id, load.Messages.Count);
    }
}
