using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>The order of a chat: by time, then by number. Two messages with both alike are the same message.</summary>
public sealed class GroupMessageComparer : IComparer<GroupMessage>
{
    public static readonly GroupMessageComparer Instance = new();

    public int Compare(GroupMessage? x, GroupMessage? y)
    {
        var byTime = x!.timestamp_utc.CompareTo(y!.timestamp_utc);
        return byTime != 0 ? byTime : x.sequence.CompareTo(y.sequence);
    }
}
