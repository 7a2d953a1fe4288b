using System.Globalization;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>How far the player has read each channel, also after a restart.</summary>
public partial class ChatWindow
{
    [Bound] private bool m_noTracking;
    [Bound] private string m_trackingKey = "";
    private readonly Dictionary<ulong, long> m_lastSeenTimestamps = [];
    private readonly Dictionary<ulong, uint> m_lastSeenSequences = [];
    private List<GroupAddress> m_groups = [];

    /// <summary>When a channel was met for the first time, for those whose older talk is no news to a newcomer.</summary>
    private readonly Dictionary<ulong, long> m_cameAt = [];

    /// <summary>Whether what was said before the player first came waits to be read, as letters do.</summary>
    protected virtual bool CountsOldTalk => true;

    /// <summary>Until the page is opened; null where all that counts comes by itself.</summary>
    private uint? m_last;

    private bool IsTracking => !m_noTracking;

    /// <summary>One channel that may change, such as the guild's, is kept under a name of its own; all others under their addresses.</summary>
    private bool HasKey => IsTracking && m_groups.Count == 1 && m_trackingKey.Length > 0;

    /// <summary>The channel whose numbers are kept under the window's name.</summary>
    public ulong OldGroupId { get; private set; }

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

    /// <summary>What the server has said and the player hasn't read: what lies here unseen, and what hasn't come yet.</summary>
    /// <param name="last">The number of the channel's last message.</param>
    public void CountUnread(uint last)
    {
        m_last = last;
        var seen = LastSeenSequence;
        m_countBubble?.Count = (int)Math.Max(0, Math.Min(m_firstReceivedMessageSequence, last + 1L) - 1 - seen) + CountMessages(IsWaiting);
    }

    /// <summary>Counts anew from a message on, as for somebody who has just come to the channel.</summary>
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

    /// <summary>The player has left the channel; who comes back later is new there again.</summary>
    public void LeaveGroup()
    {
        if (HasKey)
            ResetGroupStats(0, 0, 0);
        Group = null;
    }

    /// <summary>There is nothing to see of it. Who has read all before it has read it too, or it would be counted as new in every harbour.</summary>
    private void PassOver(Proto.GroupMessage msg)
    {
        if (msg.sequence < FirstLocalSequence && (Object.ActiveInScene || msg.sequence == m_lastSeenSequences.GetValueOrDefault(msg.Group) + 1))
            See(msg);
    }

    private void See(Proto.GroupMessage msg)
    {
        m_lastSeenTimestamps[msg.Group] = Math.Max(m_lastSeenTimestamps.GetValueOrDefault(msg.Group), msg.timestamp_utc);
        if (msg.sequence >= FirstLocalSequence)
            msg.historical = false;
        else
            m_lastSeenSequences[msg.Group] = Math.Max(m_lastSeenSequences.GetValueOrDefault(msg.Group), msg.sequence);
    }
}
