using Zorth.Proto;

namespace Zorth.Meta;

/// <summary>Whom the player has met in this session: messages often bring only an id.</summary>
public static class KnownPlayers
{
    private sealed class State
    {
        public readonly Dictionary<uint, MemberInfo> MemberInfos = [];
        public readonly Dictionary<uint, string> UserNames = [];
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>The cards of players that were met as members of the guild or of a fleet.</summary>
    public static Dictionary<uint, MemberInfo> KnownMemberInfos => My.MemberInfos;

    public static Dictionary<uint, string> KnownUserNames => My.UserNames;

    /// <summary>Remembers somebody's card, the latest.</summary>
    public static void Meet(MemberInfo card) => (KnownMemberInfos[card.id], KnownUserNames[card.id]) = (card, card.name);
}
