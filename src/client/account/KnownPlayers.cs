using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>Remembers names and data of other players in this session, since many messages have only an id.</summary>
public static class KnownPlayers
{
    private sealed class State
    {
        public readonly Dictionary<uint, MemberInfo> MemberInfos = [];
        public readonly Dictionary<uint, string> UserNames = [];
        public readonly HashSet<uint> Blocked = [];
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>The data of other players, by id.</summary>
    public static Dictionary<uint, MemberInfo> KnownMemberInfos => My.MemberInfos;

    /// <summary>The names of players, by id.</summary>
    public static Dictionary<uint, string> KnownUserNames => My.UserNames;

    /// <summary>Remembers a player's data. Only some messages set whether the player is blocked, so that is never taken back here.</summary>
    public static void Remember(MemberInfo card)
    {
        (KnownMemberInfos[card.id], KnownUserNames[card.id]) = (card, card.name);
        if (card.is_blocked)
            SetBlocked(card.id, true);
    }

    /// <summary>Whether the local player has blocked somebody. More reliable than <see cref="MemberInfo"/>, which may be older.</summary>
    public static bool IsBlocked(uint id) => My.Blocked.Contains(id);

    public static void SetBlocked(uint id, bool isBlocked)
    {
        if (isBlocked)
            My.Blocked.Add(id);
        else
            My.Blocked.Remove(id);
    }
}
