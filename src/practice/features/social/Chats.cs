using System.Text;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>Keeps what is said, hands on what the player writes, and lets the world's captains talk and answer.</summary>
[HubOrder(HubStep.Chat)]
public sealed class Chats : Feature
{
    private sealed record Reply(ulong Channel, WorldCaptain From, DateTimeOffset At, string Text);

    private const int Kept = 400;
    private const int Page = 32;

    /// <summary>A developer's line that begins with this has markup behind it.</summary>
    private const string Coloured = "/% ";

    /// <summary>Within so many lines a room doesn't hear the same again.</summary>
    private const int SaidOnce = 20;

    /// <summary>So much of what was said while nobody was there is made up later: of a guild, where few talk, a whole day.</summary>
    private const int MostSpansMissed = 60, MostMissedOfGuild = 260;

    /// <summary>The harbour's rooms: text id, and how long the captains are silent between two lines at least.</summary>
    private static readonly (GroupAddress Address, string Name, TimeSpan Span)[] s_rooms =
    [
        (new GroupAddress(Group.Type.Global, 10), "MT_CHAT_GLOBAL", TimeSpan.FromSeconds(47)),
        (new GroupAddress(Group.Type.Global, 11), "MT_CHAT_LIGHTHOUSE", TimeSpan.FromSeconds(160)),
    ];

    private static readonly GroupAddress s_news = new(Group.Type.Global, 3);
    private static readonly GroupAddress s_premium = new(Group.Type.Global, 5);

    private static readonly TimeSpan s_guildSpan = TimeSpan.FromSeconds(330), s_premiumSpan = TimeSpan.FromSeconds(240);

    private readonly List<Reply> m_replies = [];

    /// <summary>The player sits in the harbour and knows what was said before.</summary>
    private bool m_isListening;
    private DateTimeOffset m_lookAt;

    private ChatState State => Account.Get<ChatState>();

    private uint Me => Account.Get<ProfileState>().UserId;

    protected internal override void Start()
    {
        On<Chat>(Say);
        On<DownloadMessages>(SendPage);
        On<SelectChatChannel>(message =>
        {
            if (s_rooms.Any(room => room.Address.Repr == message.group_id))
                State.Room = message.group_id;
            SendLast(Room);
        });
    }

    private ulong Room => s_rooms.Any(room => room.Address.Repr == State.Room) ? State.Room : s_rooms[0].Address.Repr;

    protected internal override void EnterHub()
    {
        LetTalk();
        var rooms = new ChatChannels { selected_channel = Room };
        rooms.channels.AddRange(Rooms);
        Send(rooms);
        SendLast(Room);
        m_isListening = true;
    }

    protected internal override void LeaveMap(MapInstance map) => m_isListening = false;

    private IEnumerable<ChatChannel> Rooms =>
        s_rooms.Select(room => new ChatChannel { group_id = room.Address.Repr, name = room.Name, readable = true, writable = Get<Moderation>().MaySpeak(Me) });

    /// <summary>Whether the player may write there has changed.</summary>
    public void TellRooms()
    {
        foreach (var room in Rooms)
            Send(room);
    }

    public ChatLog LogOf(ulong channel)
    {
        if (!State.Channels.TryGetValue(channel, out var log))
            State.Channels[channel] = log = new ChatLog();
        return log;
    }

    private bool IsPremium => Account.Get<ProfileState>().PremiumUntil > UtcNow || Get<Moderation>().May(Privilege.Flags.VIP_CHAT);

    /// <summary>The player reads it; the post can't be written to.</summary>
    private bool Belongs(ulong channel) => GroupAddress.FromRepr(channel) is var address && address.Type switch
    {
        Group.Type.Client => address.Id == Me,
        Group.Type.Guild => address.Id == World.Guilds.PlayersGuild?.Id,
        Group.Type.Global => s_rooms.Any(room => room.Address == address) || address == s_news || address == s_premium && IsPremium,
        Group.Type.Private => address.GetUserIdPair() is var (left, right) && (left == Me || right == Me) && World.Find(left == Me ? right : left) != null,
        _ => false,
    };

    /// <summary>Adds a message to a channel and sends it to the player, unless the player has blocked who says it.</summary>
    /// <param name="at">When it was said, if that is over; it is then told as history, when somebody asks.</param>
    /// <param name="isMissed">The player sits in the harbour and hears of it now, as after a sleep of the machine.</param>
    public void Post(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null, bool isMissed = false)
    {
        if (Get<Friends>().IsBlocked(from) || GroupAddress.FromRepr(channel).Type == Group.Type.Global && !Get<Moderation>().MaySpeak(from))
            return;
        var message = Keep(channel, from, name, fill, at);
        message.historical = at != null;
        if (at == null || isMissed)
            Send(message);
    }

    /// <summary>Adds a message to a channel; whoever calls it sends it.</summary>
    public GroupMessage Keep(ulong channel, uint from, string name, Action<GroupMessage> fill, DateTimeOffset? at = null)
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
        if (log.Messages.Count > Kept)
            log.Messages.RemoveRange(0, log.Messages.Count - Kept);
        return message;
    }

    private static Action<GroupMessage> Words(string text) => message => message.chat = new GroupMessage.ChatParams { text = text };

    /// <summary>What the player wrote: signed, if that is wanted and allowed. A developer's line may have colours.</summary>
    private Action<GroupMessage> OwnWords(Chat line) => message =>
    {
        if (IsColoured(line))
            message.allow_rich_text = true;
        message.chat = new GroupMessage.ChatParams { text = line.message[(message.allow_rich_text ? Coloured.Length : 0)..] };
        if (line.sender_prefix && Get<Moderation>().Sign is { } sign)
            message.chat.sender_prefix = sign;
    };

    private bool IsColoured(Chat line) => Server.Options.ForDevelopers && line.message.StartsWith(Coloured, StringComparison.Ordinal);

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

    public void SendLast(ulong channel) => SendHistory(LogOf(channel).Messages.TakeLast(Page));

    private void SendPage(DownloadMessages request)
    {
        if (Belongs(request.address))
        {
            // The newest page has the newest lines; an older one hasn't.
            var isOlder = request.beginSpecified && request.endSpecified;
            LetTalk(isOlder ? null : request.address);
            var messages = LogOf(request.address).Messages;
            if (isOlder)
                SendHistory(messages, request.begin, request.end);
            else
                SendHistory(messages.TakeLast(Page));
        }
        // Also for nothing: the client asks no more of a channel until it has heard this.
        Send(new MessageDownloadComplete { group_id = request.address });
    }

    private void Say(Chat line)
    {
        var text = line.message ?? "";
        var address = GroupAddress.FromRepr(line.Group);
        if (!Belongs(line.Group) || address.Type == Group.Type.Client || address == s_news)
            return;
        if (address.Type == Group.Type.Global && !Get<Moderation>().MaySpeak(Me))
            return;
        if (string.IsNullOrWhiteSpace(text) || Encoding.UTF8.GetByteCount(text) > StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES"))
            return;
        if (address.Type == Group.Type.Private)
        {
            Get<Conversations>().Hear(line.Group, text, OwnWords(line));
            return;
        }
        Post(line.Group, Me, Account.Get<ProfileState>().Name, OwnWords(line));
        if (address.Type is Group.Type.Global or Group.Type.Guild)
            LetAnswer(line.Group, text);
    }

    /// <summary>Somebody new has come.</summary>
    public void LetGreet(ulong channel) => LetAnswer(channel, "hello");

    /// <summary>Whoever is named answers, to a greeting one or two, to a question somebody, and to the rest now and then.</summary>
    public void LetAnswer(ulong channel, string text)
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
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(0.5);
        foreach (var reply in m_replies.Where(reply => reply.At <= UtcNow).ToArray())
        {
            m_replies.Remove(reply);
            // The player may have left the guild.
            if (Belongs(reply.Channel))
                Post(reply.Channel, reply.From.Id, reply.From.Name, Words(reply.Text));
        }
        LetTalk();
    }

    /// <summary>What the captains have said in the rooms since anybody asked. Who sits in the harbour hears it; else the lines lie ready for whoever asks.</summary>
    /// <param name="asked">A channel whose lines the player gets in another way now.</param>
    public void LetTalk(ulong? asked = null)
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
            var most = room.Address.Type == Group.Type.Guild ? MostMissedOfGuild : MostSpansMissed;
            for (var span = Math.Max((log.Talked ?? 0) + 1, now - most); span <= now; span++)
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
                if (!log.Messages.TakeLast(SaidOnce).Any(said => AccountPartReader.ReadMessage<GroupMessage>(said)?.chat?.text == text))
                    Post(room.Address.Repr, talker.Id, talker.Name, Words(text), span == now && Session.IsInMap && log.Talked == now - 1 ? null : at, m_isListening && room.Address.Repr != asked);
            }
            log.Talked = now;
        }
    }

    /// <summary>Somebody who sat in the harbour then.</summary>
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
