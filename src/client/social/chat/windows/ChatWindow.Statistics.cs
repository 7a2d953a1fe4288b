using System.Globalization;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>The part that remembers up to which message the player has read each channel, also after a restart of the game.</summary>
public partial class ChatWindow
{
    [Bound] private bool m_noTracking;
    [Bound] private string m_trackingKey = "";
    private readonly Dictionary<ulong, long> m_lastSeenTimestamps = [];
    private readonly Dictionary<ulong, uint> m_lastSeenSequences = [];
    private List<GroupAddress> m_groups = [];

    /// <summary>When the player first opened a channel: if <see cref="CountsOldMessages"/> is false, older messages don't count as unread.</summary>
    private readonly Dictionary<ulong, long> m_firstVisits = [];

    /// <summary>Whether messages from before the player's first visit count as unread.</summary>
    protected virtual bool CountsOldMessages => true;

    /// <summary>The number of the channel's last message, if <see cref="CountUnread"/> was called since the window was last open; else null.</summary>
    private uint? m_lastSequence;

    private bool IsTracking => !m_noTracking;

    /// <summary>Whether the numbers are stored under the window's own key, because its one channel may change, as the guild's. Otherwise they are stored by channel.</summary>
    private bool HasKey => IsTracking && m_groups.Count == 1 && m_trackingKey.Length > 0;

    /// <summary>The channel whose numbers are stored under the window's own key.</summary>
    public ulong OldGroupId { get; private set; }

    /// <summary>The number of the last message that the player has read.</summary>
    public uint LastSeenSequence
    {
        get => Group is { } group ? m_lastSeenSequences.GetValueOrDefault(group.Repr) : 0;
        set
        {
            if (Group is { } group && m_lastSeenSequences.ContainsKey(group.Repr))
                m_lastSeenSequences[group.Repr] = value;
        }
    }

    private string KeyOf(GroupAddress group) => "chats." + (HasKey ? m_trackingKey : group.Repr.ToString(CultureInfo.InvariantCulture));

    private void WriteGroupStats()
    {
        if (!IsTracking || m_groups.Count == 0)
            return;
        foreach (var group in m_groups)
        {
            var key = KeyOf(group);
            ZorthPrefs.SetString(key + ".timestamp", m_lastSeenTimestamps.GetValueOrDefault(group.Repr).ToString(CultureInfo.InvariantCulture));
            ZorthPrefs.SetString(key + ".sequence", m_lastSeenSequences.GetValueOrDefault(group.Repr).ToString(CultureInfo.InvariantCulture));
            if (HasKey)
                ZorthPrefs.SetString(key + ".groupid", OldGroupId.ToString(CultureInfo.InvariantCulture));
        }
        ZorthPrefs.Save();
    }

    private void ReadGroupStats()
    {
        m_lastSeenTimestamps.Clear();
        m_lastSeenSequences.Clear();
        static T Read<T>(string key) where T : struct, System.Numerics.INumberBase<T> =>
            T.TryParse(ZorthPrefs.GetString(key, "0"), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : default;
        foreach (var group in m_groups)
        {
            var key = KeyOf(group);
            m_lastSeenTimestamps[group.Repr] = Read<long>(key + ".timestamp");
            m_lastSeenSequences[group.Repr] = Read<uint>(key + ".sequence");
            if (HasKey)
                OldGroupId = Read<ulong>(key + ".groupid");
        }
    }

    /// <summary>Updates the number of unread messages. Those that haven't been loaded yet count, too.</summary>
    /// <param name="last">The number of the channel's last message.</param>
    public void CountUnread(uint last)
    {
        m_lastSequence = last;
        var seen = LastSeenSequence;
        m_countBubble?.Count = (int)Math.Max(0, Math.Min(m_firstReceivedMessageSequence, last + 1L) - 1 - seen) + CountMessages(IsUnread);
    }

    /// <summary>Marks everything up to a message as read, for a player who has just joined the channel.</summary>
    public void ResetGroupStats(uint startingSequenceId, long startingTimeStamp, ulong groupId)
    {
        if (!HasKey)
        {
            Log.Error("ResetGroupStats only supports one group");
            return;
        }
        var group = m_groups[0].Repr;
        m_lastSeenTimestamps[group] = startingTimeStamp;
        m_lastSeenSequences[group] = startingSequenceId;
        OldGroupId = groupId;
        WriteGroupStats();
    }

    /// <summary>Shows no channel any more, and forgets what was read there.</summary>
    public void LeaveGroup()
    {
        if (HasKey)
            ResetGroupStats(0, 0, 0);
        Group = null;
    }

    /// <summary>Marks a message that isn't shown as read, if the player has read all before it. Otherwise it would count as unread for ever.</summary>
    private void Skip(Proto.GroupMessage msg)
    {
        if (msg.sequence < FirstLocalSequence && (Object.ActiveInScene || msg.sequence == m_lastSeenSequences.GetValueOrDefault(msg.Group) + 1))
            MarkSeen(msg);
    }

    private void MarkSeen(Proto.GroupMessage msg)
    {
        m_lastSeenTimestamps[msg.Group] = Math.Max(m_lastSeenTimestamps.GetValueOrDefault(msg.Group), msg.timestamp_utc);
        if (msg.sequence >= FirstLocalSequence)
            msg.historical = false;
        else
            m_lastSeenSequences[msg.Group] = Math.Max(m_lastSeenSequences.GetValueOrDefault(msg.Group), msg.sequence);
    }
}
