using Zorth.Client.Accounts;
using Zorth.Proto;

namespace Zorth.Client.Social.Friendships;

// Lines of the harbour's rooms bring only a name. Whose card isn't known is asked for, one after the other, so that everybody has their own face.
public sealed partial class SocialController
{
    /// <summary>Somebody's card has come.</summary>
    public static readonly ZorthEvent<MemberInfo> OnRecognised = new();

    private readonly HashSet<uint> m_askedFor = [];

    /// <summary>The first is being asked for.</summary>
    private readonly Queue<uint> m_strangers = [];

    /// <summary>Null for somebody who is only now asked for.</summary>
    public static MemberInfo? Recognise(uint id)
    {
        if (KnownPlayers.KnownMemberInfos.TryGetValue(id, out var card))
            return card;
        Instance?.AskFor(id);
        return null;
    }

    private void AskFor(uint id)
    {
        if (!m_askedFor.Add(id))
            return;
        m_strangers.Enqueue(id);
        if (m_strangers.Count == 1)
            AskForProfile(id);
    }

    /// <summary>What a map's end has cut off is asked again in the next harbour.</summary>
    private void ForgetStrangers()
    {
        m_askedFor.Clear();
        m_strangers.Clear();
    }

    private void OnPlayerProfile2(PlayerProfile2 msg)
    {
        var card = CardOf(msg);
        KnownPlayers.SetBlocked(card.id, card.is_blocked);
        KnownPlayers.Remember(card);
        OnRecognised.Invoke(card);
        AskForNext(msg.user_id);
    }

    private void AskForNext(uint answered)
    {
        if (!m_strangers.TryPeek(out var asked) || asked != answered)
            return;
        m_strangers.Dequeue();
        if (m_strangers.TryPeek(out var next))
            AskForProfile(next);
    }

    public static MemberInfo CardOf(PlayerProfile2 msg)
    {
        var card = new MemberInfo { id = msg.user_id, name = msg.name, country = msg.country, captain_level = msg.captain_level, badge = msg.badge, is_blocked = msg.is_blocked };
        if (msg.infamySpecified)
            card.infamy = msg.infamy;
        if (msg.guild_nameSpecified)
            (card.guild_id, card.guild_name, card.guild_tag) = (msg.guild_id, msg.guild_name, msg.guild_tag);
        return card;
    }
}
