using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>Sorts chat messages by time, then by number. If both are equal, it is the same message.</summary>
public sealed class GroupMessageComparer : IComparer<GroupMessage>
{
    public static readonly GroupMessageComparer Instance = new();

    public int Compare(GroupMessage? x, GroupMessage? y)
    {
        var byTime = x!.timestamp_utc.CompareTo(y!.timestamp_utc);
        return byTime != 0 ? byTime : x.sequence.CompareTo(y.sequence);
    }
}
