using Zorth.Client.Accounts;
using Zorth.Proto;

namespace Zorth.Client.Social.Friendships;

// The part that requests data of unknown players, one after the other: messages in public channels have only a name, but show a portrait.
public sealed partial class SocialController
{
    /// <summary>Raised when the server has sent a player's data.</summary>
    public static readonly ZorthEvent<MemberInfo> OnMemberInfoReceived = new();

    private readonly HashSet<uint> m_requested = [];

    /// <summary>The players whose data is still to be requested; that of the first is on its way.</summary>
    private readonly Queue<uint> m_queue = [];

    /// <summary>Returns a player's data if it is known. Otherwise returns null and requests it; <see cref="OnMemberInfoReceived"/> then brings it.</summary>
    public static MemberInfo? FindOrRequest(uint id)
    {
        if (KnownPlayers.KnownMemberInfos.TryGetValue(id, out var card))
            return card;
        Instance?.Request(id);
        return null;
    }

    private void Request(uint id)
    {
        if (!m_requested.Add(id))
            return;
        m_queue.Enqueue(id);
        if (m_queue.Count == 1)
            RequestProfile(id);
    }

    /// <summary>Forgets all requests: those that a change of the map has interrupted can then be made again.</summary>
    private void ForgetRequests()
    {
        m_requested.Clear();
        m_queue.Clear();
    }

    private void OnPlayerProfile2(PlayerProfile2 msg)
    {
        var card = ToMemberInfo(msg);
        KnownPlayers.SetBlocked(card.id, card.is_blocked);
        KnownPlayers.Remember(card);
        OnMemberInfoReceived.Invoke(card);
        RequestNext(msg.user_id);
    }

    private void RequestNext(uint answered)
    {
        if (!m_queue.TryPeek(out var current) || current != answered)
            return;
        m_queue.Dequeue();
        if (m_queue.TryPeek(out var next))
            RequestProfile(next);
    }

    /// <summary>Converts a player's profile.</summary>
    public static MemberInfo ToMemberInfo(PlayerProfile2 msg)
    {
        var card = new MemberInfo { id = msg.user_id, name = msg.name, country = msg.country, captain_level = msg.captain_level, badge = msg.badge, is_blocked = msg.is_blocked };
        if (msg.infamySpecified)
            card.infamy = msg.infamy;
        if (msg.guild_nameSpecified)
            (card.guild_id, card.guild_name, card.guild_tag) = (msg.guild_id, msg.guild_name, msg.guild_tag);
        return card;
    }
}
