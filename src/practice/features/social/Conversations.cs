using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>Runs the private conversations between the player and single captains, who answer once they have been online.</summary>
[HubOrder(HubStep.Conversations)]
public sealed class Conversations : Feature
{
    /// <summary>For how many days a stranger's conversation stays in the list: once it was read, until the player answers it, and before, until it is read.</summary>
    private const int DaysToAnswer = 1, DaysToRead = 7;

    private DateTimeOffset m_nextCheckAt;

    private Dictionary<uint, uint> Seen => Account.Get<ConversationState>().Seen;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    /// <summary>What captains will write to the player, and when.</summary>
    private List<PendingChatLine> Replies => Account.Get<PendingChatState>().Waiting;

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
        all.conversations.AddRange(Seen.Keys.Where(id => World.Find(id) != null).Select(ToMessage));
        Send(all);
    }

    /// <summary>Removes the old conversations with strangers whom the player never answered. It is done after a battle, so that the list doesn't change while the player sees it.</summary>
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
            var cutoff = UtcNow.AddDays(seen < log.Last ? -DaysToRead : -DaysToAnswer).ToUnixTimeSeconds();
            if (lines.All(line => GroupAddress.FromRepr(line.sender).GetUserIdIfUser() == id && line.timestamp_utc < cutoff))
                Seen.Remove(id);
        }
    }

    private ulong AddressOf(uint id) => GroupAddress.MakePrivate(PlayerId, id).Repr;

    /// <summary>Returns the captain whom the player talks to in a channel; null if it isn't one of the player's conversations.</summary>
    private uint? PartnerIn(ulong address)
    {
        if (GroupAddress.FromRepr(address) is not { Type: Data.Group.Type.Private } group)
            return null;
        var (left, right) = group.GetUserIdPair();
        var partner = left == PlayerId ? right : right == PlayerId ? left : 0;
        return World.Find(partner) != null ? partner : null;
    }

    private Conversation ToMessage(uint id)
    {
        var log = Get<Chats>().LogOf(AddressOf(id));
        var member = World.Find(id)!.ToMember();
        member.is_blocked = Get<Friends>().IsBlocked(id);
        var conversation = new Conversation { group_id = AddressOf(id), sequence_seen = Math.Min(Seen[id], log.Last), latest_sequence = log.Last, member_info = member };
        if (log.Messages.Count > 0)
            conversation.latest_timestamp_utc = (ulong)(AccountPartReader.ReadMessage<GroupMessage>(log.Messages[^1])?.timestamp_utc ?? 0);
        return conversation;
    }

    /// <summary>Adds a line to the conversation with a captain and sends it; the first one begins the conversation.</summary>
    private void AddLine(uint partner, bool isFromPlayer, Action<GroupMessage> fill)
    {
        var (from, name) = isFromPlayer ? (PlayerId, Account.Get<ProfileState>().Name) : (partner, World.Find(partner)!.Name);
        var line = Get<Chats>().AddToLog(AddressOf(partner), from, name, fill);
        var isNew = Seen.TryAdd(partner, line.sequence - 1);
        if (isFromPlayer)
            Seen[partner] = line.sequence;
        // The new conversation's numbers include the line already, so the client doesn't count it again.
        if (isNew)
            Send(new NewConversation { conversation = ToMessage(partner) });
        Send(line);
    }

    /// <summary>Handles a line that the player writes to a captain, and prepares the answer, which comes once the captain has been online.</summary>
    /// <param name="fill">Sets the message's content.</param>
    public void ReceiveLine(ulong address, string text, Action<GroupMessage> fill)
    {
        if (PartnerIn(address) is not { } id || Get<Friends>().IsBlocked(id))
            return;
        AddLine(id, isFromPlayer: true, fill);
        if (Replies.Exists(reply => reply.From == id))
            return;
        var captain = World.Find(id)!;
        var at = UtcNow.AddSeconds(2.5 + 5 * Session.Random.NextDouble());
        // A question is answered with yes if the captain would also accept an invitation to the player's fleet.
        var answer = CaptainPhrases.ChooseReply(text, Get<Fleets>().IsWilling(captain) ? 0 : 1);
        Replies.Add(new PendingChatLine { From = id, At = at, Text = CaptainPhrases.GetLine(captain, answer, at.ToUnixTimeSeconds()) });
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(0.5)))
            return;
        foreach (var reply in Replies.Where(reply => reply.At <= UtcNow).ToArray())
        {
            // The player may never be in the harbour at the same hours as the writer.
            var writer = World.Find(reply.From);
            if (writer?.WasOnlineSince(reply.At) == false)
                continue;
            Replies.Remove(reply);
            if (writer != null && !Get<Friends>().IsBlocked(writer.Id))
                AddLine(writer.Id, isFromPlayer: false, message => message.chat = new GroupMessage.ChatParams { text = reply.Text });
        }
    }
}
