using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>Whom the player has met in this session: messages often bring only an id.</summary>
public static class KnownPlayers
{
    private sealed class State
    {
        public readonly Dictionary<uint, MemberInfo> MemberInfos = [];
        public readonly Dictionary<uint, string> UserNames = [];
        public readonly HashSet<uint> Blocked = [];
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>The cards of players that were met as members of the guild or of a fleet.</summary>
    public static Dictionary<uint, MemberInfo> KnownMemberInfos => My.MemberInfos;

    public static Dictionary<uint, string> KnownUserNames => My.UserNames;

    /// <summary>Remembers somebody's card, the latest. Not every message says on it who is blocked.</summary>
    public static void Meet(MemberInfo card)
    {
        (KnownMemberInfos[card.id], KnownUserNames[card.id]) = (card, card.name);
        if (card.is_blocked)
            SetBlocked(card.id, true);
    }

    /// <summary>The player doesn't want to hear of them. Cards that lie about may be older than that.</summary>
    public static bool IsBlocked(uint id) => My.Blocked.Contains(id);

    public static void SetBlocked(uint id, bool isBlocked)
    {
        if (isBlocked)
            My.Blocked.Add(id);
        else
            My.Blocked.Remove(id);
    }
}
