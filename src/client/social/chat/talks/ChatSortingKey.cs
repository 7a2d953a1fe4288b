using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>Sorts the people in the list of private chats: first those who are online or wrote recently, by their last message, then the others by name.</summary>
public sealed class ChatSortingKey(MemberInfo info) : IComparable<ChatSortingKey>
{
    private static readonly TimeSpan s_recentTimespan = TimeSpan.FromDays(2);

    /// <summary>When the player entered the harbour: what counts as recent is measured from that, so that the order stays the same.</summary>
    public static DateTime BaseTime { get; set; }

    public MemberInfo MemberInfo { get; set; } = info;

    /// <summary>Unix seconds of the last message; 0 without one.</summary>
    public ulong LastActivity { get; set; }

    public bool OnlineStatus { get; set; }

    public bool IsRecent() => OnlineStatus || BaseTime - DateUtil.UnixTimeToDateTime(LastActivity) < s_recentTimespan;

    public int CompareTo(ChatSortingKey? other)
    {
        if (other == null)
            return 1;
        var (isRecent, otherIsRecent) = (IsRecent(), other.IsRecent());
        if (isRecent != otherIsRecent)
            return isRecent ? -1 : 1;
        if (isRecent && LastActivity != other.LastActivity)
            return other.LastActivity.CompareTo(LastActivity);
        var byName = string.Compare(MemberInfo.name, other.MemberInfo.name, StringComparison.CurrentCulture);
        return byName != 0 ? byName : MemberInfo.id.CompareTo(other.MemberInfo.id);
    }
}
