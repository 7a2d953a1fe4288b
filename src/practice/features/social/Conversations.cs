using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>The player's talks with single captains, who answer when they are there.</summary>
[HubOrder(HubStep.Chat)]
public sealed class Conversations : Feature
{
    /// <summary>So many days a stranger's words wait for an answer once they are read, and to be read.</summary>
    private const int PatienceOnceRead = 1, Patience = 7;

    private DateTimeOffset m_lookAt;

    private Dictionary<uint, uint> Seen => Account.Get<ConversationState>().Seen;

    private uint Me => Account.Get<ProfileState>().UserId;

    private List<PraiseLetter> Letters => Account.Get<PraiseLetterState>().Waiting;

    protected internal override void Start()
    {
        On<SaveConversation>(message =>
        {
            if (PartnerIn(message.conversation?.group_id ?? 0) is { } id && Seen.TryGetValue(id, out var seen))
                Seen[id] = Math.Clamp(message.conversation!.sequence_seen, seen, Get<Chats>().LogOf(AddressOf(id)).Last);
        });
        On<RemoveConversation>(message =>
        {
            if (PartnerIn(message.conversation?.group_id ?? 0) is { } id)
                Seen.Remove(id);
        });
    }

    protected internal override void EnterHub()
    {
        var all = new Proto.Conversations();
        all.conversations.AddRange(Seen.Keys.Where(id => World.Find(id) != null).Select(Make));
        Send(all);
    }

    /// <summary>Whom a battle has brought, and who was never answered, goes from the list of people: in the battles after it, not before the player's eyes.</summary>
    protected internal override void LeaveMap(MapInstance map)
    {
        if (Session.IsInHarbour)
            return;
        foreach (var (id, seen) in Seen.ToArray())
        {
            if (Get<Friends>().IsFriend(id) || World.Guilds.PlayersGuild?.Members.Any(member => member.Id == id) == true)
                continue;
            var log = Get<Chats>().LogOf(AddressOf(id));
            var lines = AccountPartReader.ReadMessages<GroupMessage>(log.Messages);
            var waitsSince = UtcNow.AddDays(seen < log.Last ? -Patience : -PatienceOnceRead).ToUnixTimeSeconds();
            if (lines.All(line => GroupAddress.FromRepr(line.sender).GetUserIdIfUser() == id && line.timestamp_utc < waitsSince))
                Seen.Remove(id);
        }
    }

    private ulong AddressOf(uint id) => GroupAddress.MakePrivate(Me, id).Repr;

    /// <summary>The captain whom the player talks to there; null if it is no talk of the player's.</summary>
    private uint? PartnerIn(ulong address)
    {
        if (GroupAddress.FromRepr(address) is not { Type: Data.Group.Type.Private } talk)
            return null;
        var (left, right) = talk.GetUserIdPair();
        var partner = left == Me ? right : right == Me ? left : 0;
        return World.Find(partner) != null ? partner : null;
    }

    private Conversation Make(uint id)
    {
        var log = Get<Chats>().LogOf(AddressOf(id));
        var card = World.Find(id)!.ToMember();
        card.is_blocked = Get<Friends>().IsBlocked(id);
        var made = new Conversation { group_id = AddressOf(id), sequence_seen = Math.Min(Seen[id], log.Last), latest_sequence = log.Last, member_info = card };
        if (log.Messages.Count > 0)
            made.latest_timestamp_utc = (ulong)(AccountPartReader.ReadMessage<GroupMessage>(log.Messages[^1])?.timestamp_utc ?? 0);
        return made;
    }

    /// <summary>Brings a line to the talk of the player and a captain; the first one begins it.</summary>
    private void Say(uint partner, bool isFromPlayer, Action<GroupMessage> words)
    {
        var (from, name) = isFromPlayer ? (Me, Account.Get<ProfileState>().Name) : (partner, World.Find(partner)!.Name);
        var line = Get<Chats>().Keep(AddressOf(partner), from, name, words);
        var isNew = Seen.TryAdd(partner, line.sequence - 1);
        if (isFromPlayer)
            Seen[partner] = line.sequence;
        // The talk is told with the line in it, which is counted once that way.
        if (isNew)
            Send(new NewConversation { conversation = Make(partner) });
        Send(line);
    }

    /// <summary>What the player writes to a captain; the answer comes when the captain is there.</summary>
    public void Hear(ulong address, string text, Action<GroupMessage> words)
    {
        if (PartnerIn(address) is not { } id || Get<Friends>().IsBlocked(id))
            return;
        Say(id, true, words);
        if (Letters.Exists(letter => letter.From == id))
            return;
        var captain = World.Find(id)!;
        var at = UtcNow.AddSeconds(2.5 + 5 * Session.Random.NextDouble());
        // Who says yes also comes when the player asks.
        var answer = CaptainPhrases.ChooseReply(text, Get<Fleets>().IsWilling(captain) ? 0 : 1);
        Letters.Add(new PraiseLetter { From = id, At = at, Text = CaptainPhrases.GetLine(captain, answer, at.ToUnixTimeSeconds()) });
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(0.5);
        foreach (var letter in Letters.Where(letter => letter.At <= UtcNow).ToArray())
        {
            var writer = World.Find(letter.From);
            if (writer is { IsOnline: false })
                continue;
            Letters.Remove(letter);
            if (writer != null && !Get<Friends>().IsBlocked(writer.Id))
                Say(writer.Id, false, message => message.chat = new GroupMessage.ChatParams { text = letter.Text });
        }
    }
}
