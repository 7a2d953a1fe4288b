using System.Text;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>Runs the chat channels: stores messages, posts what the player writes, and lets the computer's captains talk and answer.</summary>
[HubOrder(HubStep.Chat)]
public sealed class Chats : Feature
{
    private sealed record Reply(ulong Channel, WorldCaptain From, DateTimeOffset At, string Text);

    private const int MaxMessages = 400;
    private const int PageSize = 32;

    /// <summary>A developer begins a line with this to use markup in it.</summary>
    private const string RichTextPrefix = "/% ";

    /// <summary>The captains don't say anything that stands among the last so many lines.</summary>
    private const int LinesWithoutRepeats = 20;

    /// <summary>For how many spans of time the captains' talk is made up after the player was away: in a guild, where few talk, for a whole day.</summary>
    private const int MaxMissedSpans = 60, MaxMissedGuildSpans = 260;

    /// <summary>The harbour's chat rooms: address, text id, and the span of time in which at most one captain says something.</summary>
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

    protected internal override void LeaveMap(MapInstance map) => m_hasHistory = false;

    private IEnumerable<ChatChannel> Rooms =>
        s_rooms.Select(room => new ChatChannel { group_id = room.Address.Repr, name = room.Name, readable = true, writable = Get<Moderation>().MayChat(PlayerId) });

    /// <summary>Sends the harbour's chat rooms again, since the player may or may not write there any more.</summary>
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

    /// <summary>Adds a message to a channel and sends it to the player, unless the player has blocked who says it.</summary>
    /// <param name="at">When it was said, if that is over; it is then told as history, when somebody asks.</param>
    /// <param name="isMissed">The player sits in the harbour and hears of it now, as after a sleep of the machine.</param>
    public void Post(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null, bool isMissed = false)
    {
        if (Get<Friends>().IsBlocked(from) || GroupAddress.FromRepr(channel).Type == Group.Type.Global && !Get<Moderation>().MayChat(from))
            return;
        var message = AddToLog(channel, from, name, fill, at);
        message.historical = at != null;
        if (at == null || isMissed)
            Send(message);
    }

    /// <summary>Adds a message to a channel and returns it, without sending it.</summary>
    public GroupMessage AddToLog(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null)
    {
        var log = LogOf(channel);
        var message = new GroupMessage
        {
            Group = channel,
            // Nobody: the harbour itself speaks.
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

    private static Action<GroupMessage> MakeText(string text) => message => message.chat = new GroupMessage.ChatParams { text = text };

    /// <summary>Makes the text of a player's line, with a moderator's prefix if that is wanted and allowed, and with markup for developers.</summary>
    private Action<GroupMessage> MakePlayersText(Chat line) => message =>
    {
        if (IsRichText(line))
            message.allow_rich_text = true;
        message.chat = new GroupMessage.ChatParams { text = line.message[(message.allow_rich_text ? RichTextPrefix.Length : 0)..] };
        if (line.sender_prefix && Get<Moderation>().ChatPrefix is { } sign)
            message.chat.sender_prefix = sign;
    };

    private bool IsRichText(Chat line) => Server.Options.ForDevelopers && line.message.StartsWith(RichTextPrefix, StringComparison.Ordinal);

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
            // The newest page has the newest lines; an older one hasn't.
            var isOlder = request.beginSpecified && request.endSpecified;
            AddSmallTalk(isOlder ? null : request.address);
            var messages = LogOf(request.address).Messages;
            if (isOlder)
                SendHistory(messages, request.begin, request.end);
            else
                SendHistory(messages.TakeLast(PageSize));
        }
        // Also for nothing: the client asks no more of a channel until it has heard this.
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
        var circle = GroupAddress.FromRepr(channel).Type == Group.Type.Guild ? World.Guilds.PlayersGuild!.Members : World.OnlineCaptains;
        var there = circle.Where(captain => captain.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(captain.Id)).ToList();
        var named = there.Find(captain => text.Contains("@" + captain.Name, StringComparison.OrdinalIgnoreCase));
        var occasion = CaptainPhrases.ChooseReply(text, Session.Random.NextSingle());
        var answers = named != null ? 1 : occasion == PhraseOccasion.Greeting ? Session.Random.Next(1, 3) : occasion == PhraseOccasion.Aye ? Session.Random.Next(3) == 0 ? 1 : 0 : 1;
        var at = UtcNow;
        for (; answers > 0 && there.Count > 0; answers--)
        {
            var who = named ?? there[Session.Random.Next(there.Count)];
            there.Remove(who);
            at = at.AddSeconds(3 + 5 * Session.Random.NextDouble());
            m_replies.Add(new Reply(channel, who, at, CaptainPhrases.GetLine(who, occasion, at.ToUnixTimeSeconds())));
        }
    }

    protected internal override void Step()
    {
        if (UtcNow < m_nextCheckAt || !Session.IsInHarbour)
            return;
        m_nextCheckAt = UtcNow.AddSeconds(0.5);
        foreach (var reply in m_replies.Where(reply => reply.At <= UtcNow).ToArray())
        {
            m_replies.Remove(reply);
            // The player may have left the guild.
            if (CanRead(reply.Channel))
                Post(reply.Channel, reply.From.Id, reply.From.Name, MakeText(reply.Text));
        }
        AddSmallTalk();
    }

    /// <summary>Makes up what the captains have said in all channels since the last call. It is sent to a player in the harbour; else it waits in the log.</summary>
    /// <param name="asked">A channel whose lines the player gets in another way now.</param>
    public void AddSmallTalk(ulong? asked = null)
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
            var most = room.Address.Type == Group.Type.Guild ? MaxMissedGuildSpans : MaxMissedSpans;
            for (var span = Math.Max((log.LastTalkSpan ?? 0) + 1, now - most); span <= now; span++)
            {
                var random = World.RandomFor(room.Name, span);
                var at = GameDates.StartOfSpan(span, room.Span);
                if (random.Next(3) == 0 || FindTalker(talkers, random, at) is not { } talker)
                    continue;
                // A question in the room is answered before somebody begins anew.
                var last = log.Messages.Count > 0 ? AccountPartReader.ReadMessage<GroupMessage>(log.Messages[^1]) : null;
                var isAnswer = last?.chat?.text.EndsWith('?') == true
                    && last.sender != new GroupAddress(Group.Type.Client, talker.Id).Repr && last.timestamp_utc > at.AddMinutes(-5).ToUnixTimeSeconds();
                var text = CaptainPhrases.GetLine(talker, isAnswer ? random.Next(3) > 0 ? PhraseOccasion.Yes : PhraseOccasion.No : PhraseOccasion.SmallTalk, span);
                // Nobody repeats what can still be read above.
                if (!log.Messages.TakeLast(LinesWithoutRepeats).Any(said => AccountPartReader.ReadMessage<GroupMessage>(said)?.chat?.text == text))
                {
                    var isNow = span == now && Session.IsInMap && log.LastTalkSpan == now - 1;
                    Post(room.Address.Repr, talker.Id, talker.Name, MakeText(text), isNow ? null : at, m_hasHistory && room.Address.Repr != asked);
                }
            }
            log.LastTalkSpan = now;
        }
    }

    /// <summary>Finds a captain who was in the harbour at a time; null if there is hardly anybody.</summary>
    private static WorldCaptain? FindTalker(IReadOnlyList<WorldCaptain> among, Random random, DateTimeOffset at)
    {
        for (var tries = 0; tries < 60 && among.Count > 0; tries++)
        {
            var captain = among[random.Next(among.Count)];
            if (captain.ActivityAt(at) == CaptainActivity.Harbour)
                return captain;
        }
        return null;
    }
}
