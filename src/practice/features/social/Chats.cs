using System.Text;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>Runs the chat channels: stores messages, posts what the player writes, and lets the computer's captains talk and answer.</summary>
[HubOrder(HubStep.Chats)]
public sealed class Chats : Feature
{
    /// <summary>A line that a captain will write into a channel, and when.</summary>
    private sealed record Reply(ulong Channel, WorldCaptain From, DateTimeOffset At, string Text);

    /// <summary>How many messages of a channel are kept.</summary>
    private const int MaxMessages = 400;

    /// <summary>How many messages the client gets at once.</summary>
    private const int PageSize = 32;

    /// <summary>A developer begins a line with this to use markup in it.</summary>
    private const string RichTextPrefix = "/% ";

    /// <summary>A captain doesn't write what stands among the last so many lines of the channel already.</summary>
    private const int LinesWithoutRepeats = 20;

    /// <summary>The longest time that a captain takes to answer the player.</summary>
    private static readonly TimeSpan s_longestReply = TimeSpan.FromSeconds(20);

    /// <summary>For how many spans of time, at most, small talk is made up after the player was away: in a guild, where few talk, for a whole day.</summary>
    private const int MaxMissedSpans = 60, MaxMissedGuildSpans = 260;

    /// <summary>The harbour's chat rooms: address, the name's text id, and the span of time in which at most one captain writes something.</summary>
    private static readonly (GroupAddress Address, string Name, TimeSpan Span)[] s_rooms =
    [
        (new GroupAddress(Group.Type.Global, 10), "MT_CHAT_GLOBAL", TimeSpan.FromSeconds(47)),
        (new GroupAddress(Group.Type.Global, 11), "MT_CHAT_LIGHTHOUSE", TimeSpan.FromSeconds(160)),
    ];

    private static readonly GroupAddress s_news = new(Group.Type.Global, 3);
    private static readonly GroupAddress s_premium = new(Group.Type.Global, 5);

    private static readonly TimeSpan s_guildSpan = TimeSpan.FromSeconds(330), s_premiumSpan = TimeSpan.FromSeconds(240);

    private readonly List<Reply> m_replies = [];

    /// <summary>Whether the client is in the harbour and has the messages so far, so that each new one must be sent.</summary>
    private bool m_hasHistory;
    private DateTimeOffset m_nextCheckAt;

    private ChatState State => Account.Get<ChatState>();

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    protected internal override void Start()
    {
        On<Chat>(Receive);
        On<DownloadMessages>(SendPage);
        On<SelectChatChannel>(message =>
        {
            if (s_rooms.Any(room => room.Address.Repr == message.group_id))
                State.Room = message.group_id;
            SendLatest(SelectedRoom);
        });
    }

    private ulong SelectedRoom => s_rooms.Any(room => room.Address.Repr == State.Room) ? State.Room : s_rooms[0].Address.Repr;

    protected internal override void EnterHub()
    {
        AddSmallTalk();
        var rooms = new ChatChannels { selected_channel = SelectedRoom };
        rooms.channels.AddRange(Rooms);
        Send(rooms);
        SendLatest(SelectedRoom);
        m_hasHistory = true;
    }

    /// <summary>The client forgets the messages when it leaves the harbour, and gets them again in <see cref="EnterHub"/>.</summary>
    protected internal override void LeaveMap(MapInstance map) => m_hasHistory = false;

    private IEnumerable<ChatChannel> Rooms =>
        s_rooms.Select(room => new ChatChannel { group_id = room.Address.Repr, name = room.Name, readable = true, writable = Get<Moderation>().MayChat(PlayerId) });

    /// <summary>Sends the harbour's chat rooms again, after the player's right to write there has changed.</summary>
    public void SendRooms()
    {
        foreach (var room in Rooms)
            Send(room);
    }

    /// <summary>The messages of a channel; an empty log if it has none yet.</summary>
    public ChatLog LogOf(ulong channel)
    {
        if (!State.Channels.TryGetValue(channel, out var log))
            State.Channels[channel] = log = new ChatLog();
        return log;
    }

    private bool IsPremium => Account.Get<ProfileState>().PremiumUntil > UtcNow || Get<Moderation>().HasPrivilege(Privilege.Flags.VIP_CHAT);

    /// <summary>Whether the player may read a channel.</summary>
    private bool CanRead(ulong channel) => GroupAddress.FromRepr(channel) is var address && address.Type switch
    {
        Group.Type.Client => address.Id == PlayerId,
        Group.Type.Guild => address.Id == World.Guilds.PlayersGuild?.Id,
        Group.Type.Global => s_rooms.Any(room => room.Address == address) || address == s_news || address == s_premium && IsPremium,
        Group.Type.Private => address.GetUserIdPair() is var (left, right) && (left == PlayerId || right == PlayerId) && World.Find(left == PlayerId ? right : left) != null,
        _ => false,
    };

    /// <summary>Adds a message to a channel and sends it to the player. Does nothing if the player has blocked the sender, or the sender may not chat there.</summary>
    /// <param name="from">The sender's id; 0 for the game itself.</param>
    /// <param name="name">The sender's name; if the game itself writes, the text id of a name.</param>
    /// <param name="fill">Sets the message's content.</param>
    /// <param name="at">When it was written; null for now. A message of the past becomes part of the history, which the client downloads later.</param>
    /// <param name="sendNow">Whether to send a message of the past at once, too: to a client that is in the harbour and won't download it.</param>
    public void Post(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null, bool sendNow = false)
    {
        if (Get<Friends>().IsBlocked(from) || GroupAddress.FromRepr(channel).Type == Group.Type.Global && !Get<Moderation>().MayChat(from))
            return;
        var message = AddToLog(channel, from, name, fill, at);
        message.historical = at != null;
        if (at == null || sendNow)
            Send(message);
    }

    /// <summary>Adds a message to a channel and returns it, without sending it.</summary>
    /// <param name="from">The sender's id; 0 for the game itself.</param>
    /// <param name="name">The sender's name; if the game itself writes, the text id of a name.</param>
    /// <param name="fill">Sets the message's content.</param>
    /// <param name="at">When it was written; null for now.</param>
    public GroupMessage AddToLog(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null)
    {
        var log = LogOf(channel);
        var message = new GroupMessage
        {
            Group = channel,
            sender = from == 0 ? 0 : new GroupAddress(Group.Type.Client, from).Repr,
            sender_name = name,
            sequence = ++log.Last,
            timestamp_utc = (at ?? UtcNow).ToUnixTimeSeconds(),
        };
        fill(message);
        log.Messages.Add(Serializer.ToBytes(message));
        if (log.Messages.Count > MaxMessages)
            log.Messages.RemoveRange(0, log.Messages.Count - MaxMessages);
        return message;
    }

    /// <summary>Returns a function that sets a message's content to a text.</summary>
    private static Action<GroupMessage> MakeText(string text) => message => message.chat = new GroupMessage.ChatParams { text = text };

    /// <summary>Returns a function that sets a message's content to the player's line, with a moderator's prefix if that is wanted and allowed, and with markup for developers.</summary>
    private Action<GroupMessage> MakePlayersText(Chat line) => message =>
    {
        if (IsRichText(line))
            message.allow_rich_text = true;
        message.chat = new GroupMessage.ChatParams { text = line.message[(message.allow_rich_text ? RichTextPrefix.Length : 0)..] };
        if (line.sender_prefix && Get<Moderation>().ChatPrefix is { } prefix)
            message.chat.sender_prefix = prefix;
    };

    private bool IsRichText(Chat line) => Server.Options.ForDevelopers && line.message.StartsWith(RichTextPrefix, StringComparison.Ordinal);

    /// <summary>Sends stored messages as history, without those of blocked senders.</summary>
    /// <param name="begin">The sequence number of the first message to send.</param>
    /// <param name="end">The sequence number after the last one.</param>
    private void SendHistory(IEnumerable<byte[]> messages, uint begin = 0, uint end = uint.MaxValue)
    {
        foreach (var message in AccountPartReader.ReadMessages<GroupMessage>(messages))
        {
            if (message.sequence < begin || message.sequence >= end || GroupAddress.FromRepr(message.sender).GetUserIdIfUser() is { } from && Get<Friends>().IsBlocked(from))
                continue;
            message.historical = true;
            Send(message);
        }
    }

    /// <summary>Sends the newest page of a channel.</summary>
    public void SendLatest(ulong channel) => SendHistory(LogOf(channel).Messages.TakeLast(PageSize));

    private void SendPage(DownloadMessages request)
    {
        if (CanRead(request.address))
        {
            // The newest page, which is sent here, has the new small talk in it; with an older page that is sent by itself.
            var isOlder = request.beginSpecified && request.endSpecified;
            AddSmallTalk(isOlder ? null : request.address);
            var messages = LogOf(request.address).Messages;
            if (isOlder)
                SendHistory(messages, request.begin, request.end);
            else
                SendHistory(messages.TakeLast(PageSize));
        }
        // Also if nothing was sent: the client asks for no other page of a channel until it gets this.
        Send(new MessageDownloadComplete { group_id = request.address });
    }

    /// <summary>Posts a line that the player wrote, if the player may write there.</summary>
    private void Receive(Chat line)
    {
        var text = line.message ?? "";
        var address = GroupAddress.FromRepr(line.Group);
        if (!CanRead(line.Group) || address.Type == Group.Type.Client || address == s_news)
            return;
        if (address.Type == Group.Type.Global && !Get<Moderation>().MayChat(PlayerId))
            return;
        if (string.IsNullOrWhiteSpace(text) || Encoding.UTF8.GetByteCount(text) > StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES"))
            return;
        if (address.Type == Group.Type.Private)
        {
            Get<Conversations>().ReceiveLine(line.Group, text, MakePlayersText(line));
            return;
        }
        Post(line.Group, PlayerId, Account.Get<ProfileState>().Name, MakePlayersText(line));
        if (address.Type is Group.Type.Global or Group.Type.Guild)
            ScheduleReplies(line.Group, text);
    }

    /// <summary>Lets one or two captains greet a newcomer in a few seconds.</summary>
    public void ScheduleGreetings(ulong channel) => ScheduleReplies(channel, "hello");

    /// <summary>Lets captains answer a line in a few seconds: whoever is named in it; else one or two to a greeting, one to a question, and now and then one to the rest.</summary>
    public void ScheduleReplies(ulong channel, string text)
    {
        var members = GroupAddress.FromRepr(channel).Type == Group.Type.Guild ? World.Guilds.PlayersGuild!.Members : World.OnlineCaptains;
        var candidates = members.Where(captain => captain.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(captain.Id)).ToList();
        var named = candidates.Find(captain => text.Contains("@" + captain.Name, StringComparison.OrdinalIgnoreCase));
        var occasion = CaptainPhrases.ChooseReply(text, Session.Random.NextSingle());
        var replyCount = named != null ? 1 : occasion == PhraseOccasion.Greeting ? Session.Random.Next(1, 3) : occasion == PhraseOccasion.Aye ? Session.Random.Next(3) == 0 ? 1 : 0 : 1;
        var at = UtcNow;
        for (; replyCount > 0 && candidates.Count > 0; replyCount--)
        {
            var captain = named ?? candidates[Session.Random.Next(candidates.Count)];
            candidates.Remove(captain);
            at = at.AddSeconds(3 + 5 * Session.Random.NextDouble());
            m_replies.Add(new Reply(channel, captain, at, CaptainPhrases.GetLine(captain, occasion, at.ToUnixTimeSeconds())));
        }
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(0.5)))
            return;
        foreach (var reply in m_replies.Where(reply => HasCome(reply.At, s_longestReply)).ToArray())
        {
            m_replies.Remove(reply);
            // The player may have left the guild.
            if (CanRead(reply.Channel))
                Post(reply.Channel, reply.From.Id, reply.From.Name, MakeText(reply.Text));
        }
        AddSmallTalk();
    }

    /// <summary>Makes up what the captains have written in all channels since the last call, and sends it if the player is in the harbour; else it is only stored.</summary>
    /// <param name="unsentChannel">A channel whose new lines are only stored in any case, since the caller sends that channel's messages.</param>
    public void AddSmallTalk(ulong? unsentChannel = null)
    {
        var guild = World.Guilds.PlayersGuild;
        var rooms = new List<(GroupAddress Address, string Name, TimeSpan Span)>(s_rooms);
        if (IsPremium)
            rooms.Add((s_premium, "premium", s_premiumSpan));
        if (guild != null)
            rooms.Add((GroupAddress.FromRepr(guild.Address), "guild", s_guildSpan));
        foreach (var room in rooms)
        {
            var talkers = room.Address.Type == Group.Type.Guild ? guild!.Members : World.Captains;
            var (log, now) = (LogOf(room.Address.Repr), GameDates.SpanOf(UtcNow, room.Span));
            var maxSpans = room.Address.Type == Group.Type.Guild ? MaxMissedGuildSpans : MaxMissedSpans;
            for (var span = Math.Max((log.LastTalkSpan ?? 0) + 1, now - maxSpans); span <= now; span++)
            {
                var random = World.RandomFor(room.Name, span);
                var at = GameDates.StartOfSpan(span, room.Span);
                if (random.Next(3) == 0 || FindTalker(talkers, random, at) is not { } talker)
                    continue;
                // If the last line is a question, this one answers it.
                var last = log.Messages.Count > 0 ? AccountPartReader.ReadMessage<GroupMessage>(log.Messages[^1]) : null;
                var isAnswer = last?.chat?.text.EndsWith('?') == true
                    && last.sender != new GroupAddress(Group.Type.Client, talker.Id).Repr && last.timestamp_utc > at.AddMinutes(-5).ToUnixTimeSeconds();
                var text = CaptainPhrases.GetLine(talker, isAnswer ? random.Next(3) > 0 ? PhraseOccasion.Yes : PhraseOccasion.No : PhraseOccasion.SmallTalk, span);
                if (!log.Messages.TakeLast(LinesWithoutRepeats).Any(stored => AccountPartReader.ReadMessage<GroupMessage>(stored)?.chat?.text == text))
                {
                    var isNow = span == now && Session.IsInMap && log.LastTalkSpan == now - 1 && room.Address.Repr != unsentChannel;
                    Post(room.Address.Repr, talker.Id, talker.Name, MakeText(text), isNow ? null : at, m_hasHistory && room.Address.Repr != unsentChannel);
                }
            }
            log.LastTalkSpan = now;
        }
    }

    /// <summary>Draws one of the captains who were in the harbour at a time; null if there were hardly any.</summary>
    private static WorldCaptain? FindTalker(IReadOnlyList<WorldCaptain> candidates, Random random, DateTimeOffset at)
    {
        for (var tries = 0; tries < 60 && candidates.Count > 0; tries++)
        {
            var captain = candidates[random.Next(candidates.Count)];
            if (captain.ActivityAt(at) == CaptainActivity.Harbour)
                return captain;
        }
        return null;
    }
}
