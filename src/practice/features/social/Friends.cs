using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>How one captain stands to the player; a part of <see cref="Acquaintances"/>.</summary>
public sealed class Acquaintance
{
    public Status? Friendship;
    public bool IsBlocked;
    public DateTimeOffset Since;

    /// <summary>When the captain will answer a request.</summary>
    public DateTimeOffset? AnswersAt;
}

/// <summary>Friends, requests and blocks by the captain's number; part of the account.</summary>
public sealed class Acquaintances
{
    public Dictionary<uint, Acquaintance> People = [];
}

/// <summary>Friendships and blocks, and who of the friends and the guild is online.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Friends : Feature
{
    private const int BlocksAPage = 20;

    private readonly Dictionary<(OnlineStatusContext.Context, uint), (Whereabouts There, uint Mate)> m_told = [];
    private DateTimeOffset m_lookAt;

    private Dictionary<uint, Acquaintance> People => Account.Get<Acquaintances>().People;

    public bool IsBlocked(uint id) => People.TryGetValue(id, out var who) && who.IsBlocked;

    public bool IsFriend(uint id) => People.TryGetValue(id, out var who) && who.Friendship == Status.MUTUAL;

    /// <summary>Those whom both sides call friends.</summary>
    public IEnumerable<Skipper> All => People.Where(entry => entry.Value.Friendship == Status.MUTUAL).Select(entry => World.Find(entry.Key)).OfType<Skipper>();

    protected internal override void Start()
    {
        On<AddFriend>(message => Add(message.user_id));
        On<RemoveFriend>(message => Remove(message.user_id));
        On<BlockFriend>(message => Block(message.user_id));
        On<UnblockFriend>(message => Unblock(message.user_id));
        On<GetBlockList>(message =>
        {
            var page = new BlockList { page = message.page };
            page.blocklist.AddRange(People.Where(entry => entry.Value.IsBlocked && World.Find(entry.Key) != null)
                .Skip((int)Math.Min(message.page, 1000) * BlocksAPage).Take(BlocksAPage).Select(entry => Make(entry.Key, Status.BLOCKED_BY_US)));
            Send(page);
        });
    }

    protected internal override void EnterHub()
    {
        var all = new Proto.Friends();
        all.friends.AddRange(People.Where(entry => entry.Value.Friendship != null && World.Find(entry.Key) != null).Select(entry => Make(entry.Key, entry.Value.Friendship!.Value)));
        Send(all);
        m_told.Clear();
        foreach (var context in Enum.GetValues<OnlineStatusContext.Context>())
        {
            var online = new OnlineStatus { context = context };
            online.online.AddRange(CircleOf(context).Where(skipper => Get<Fleets>().WhereaboutsOf(skipper) != Whereabouts.Away).Select(skipper => Tell(context, skipper)));
            Send(online);
        }
    }

    private Friend Make(uint id, Status status)
    {
        var since = People.GetValueOrDefault(id)?.Since ?? UtcNow;
        var card = World.Find(id)!.ToMember();
        card.is_blocked = IsBlocked(id);
        return new Friend { status = status, info = card, timestamp_utc = since.ToUnixTimeSeconds() };
    }

    private Acquaintance Know(uint id)
    {
        if (!People.TryGetValue(id, out var who))
            People[id] = who = new Acquaintance();
        return who;
    }

    private void Change(uint id, Status? friendship)
    {
        var who = Know(id);
        var before = who.Friendship;
        (who.Friendship, who.AnswersAt) = (friendship, null);
        var update = new UpdateFriends();
        if (friendship is { } now)
        {
            who.Since = UtcNow;
            update.added.Add(Make(id, now));
        }
        else if (before is { } old)
        {
            update.removed.Add(Make(id, old));
        }
        if (friendship == null && !who.IsBlocked)
            People.Remove(id);
        Send(update);
    }

    private void Add(uint id)
    {
        if (World.Find(id) is not { } skipper || IsBlocked(id))
        {
            Send(new UpdateFriends());
            return;
        }
        var friendship = People.GetValueOrDefault(id)?.Friendship;
        if (friendship is Status.MUTUAL or Status.SENT)
        {
            Send(new UpdateFriends { added = { Make(id, friendship.Value) } });
            return;
        }
        Change(id, friendship == Status.RECEIVED ? Status.MUTUAL : Status.SENT);
        if (friendship == Status.RECEIVED)
            TellOnline(skipper);
        else
            Know(id).AnswersAt = UtcNow.AddSeconds(4 + 30 * skipper.Own("patience"));
    }

    /// <summary>A captain asks the player to be friends.</summary>
    public void Ask(uint id)
    {
        if (World.Find(id) != null && People.GetValueOrDefault(id) is null or { Friendship: null, IsBlocked: false })
            Change(id, Status.RECEIVED);
    }

    /// <summary>Who fought a good battle beside the player may want to be friends.</summary>
    protected internal override void BattleFought(Match match, Fighter me)
    {
        var mates = match.Fighters.Where(fighter => fighter != me && fighter.Team == me.Team && World.Find(fighter.Id) != null).ToList();
        if (mates.Count > 0 && match.IsWonBy(me) && People.Count(entry => entry.Value.Friendship == Status.RECEIVED) < 3 && Session.Dice.Next(4) == 0)
            Ask(mates[Session.Dice.Next(mates.Count)].Id);
    }

    private void Remove(uint id)
    {
        if (People.GetValueOrDefault(id)?.Friendship != null)
            Change(id, null);
    }

    private void Block(uint id)
    {
        if (World.Find(id) == null)
            return;
        var who = Know(id);
        (who.IsBlocked, who.Friendship, who.AnswersAt) = (true, null, null);
        Send(new UpdateFriends { added = { Make(id, Status.BLOCKED_BY_US) } });
        Get<Fleets>().Part(id);
    }

    private void Unblock(uint id)
    {
        if (!IsBlocked(id))
            return;
        People.Remove(id);
        Send(new UpdateFriends { removed = { Make(id, Status.BLOCKED_BY_US) } });
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(1);
        foreach (var (id, who) in People.ToArray())
        {
            // Requests are answered by those who are there; most say yes.
            if (who is not { Friendship: Status.SENT, AnswersAt: { } at } || at > UtcNow || World.Find(id) is not { IsOnline: true } skipper)
                continue;
            if (skipper.Own("trust", Almanac.DayOf(UtcNow)) < 0.8f)
            {
                Change(id, Status.MUTUAL);
                TellOnline(skipper);
            }
            else
            {
                Change(id, null);
            }
        }
        foreach (var context in Enum.GetValues<OnlineStatusContext.Context>())
            TellChanges(context);
    }

    private IEnumerable<Skipper> CircleOf(OnlineStatusContext.Context context) => context == OnlineStatusContext.Context.GUILD
        ? World.Guilds.PlayersGuild?.Members ?? []
        : All;

    private (Whereabouts There, uint Mate) Look(Skipper skipper) => (Get<Fleets>().WhereaboutsOf(skipper), Get<Fleets>().MateOf(skipper));

    private OnlineEntry Tell(OnlineStatusContext.Context context, Skipper skipper)
    {
        var (there, mate) = m_told[(context, skipper.Id)] = Look(skipper);
        var kind = there == Whereabouts.Battle ? MapType.Type.ARENA : MapType.Type.HUB;
        var entry = new OnlineEntry { user_id = skipper.Id, map_id = StaticData.Maps.First(map => map.Type == kind).ID };
        if (mate != 0)
            entry.fleet_mate = mate;
        return entry;
    }

    private void TellOnline(Skipper skipper)
    {
        if (skipper.IsOnline)
            Send(new OnlineStatusUpdate { context = OnlineStatusContext.Context.FRIENDS, online = { Tell(OnlineStatusContext.Context.FRIENDS, skipper) } });
    }

    private void TellChanges(OnlineStatusContext.Context context)
    {
        var update = new OnlineStatusUpdate { context = context };
        var circle = CircleOf(context).ToList();
        // Who is a friend or a mate no longer is out of sight.
        foreach (var (key, (there, _)) in m_told.Where(told => told.Key.Item1 == context && !circle.Exists(skipper => skipper.Id == told.Key.Item2)).ToArray())
        {
            m_told.Remove(key);
            if (there != Whereabouts.Away)
                update.offline.Add(new OnlineEntry { user_id = key.Item2 });
        }
        foreach (var skipper in circle)
        {
            var before = m_told.GetValueOrDefault((context, skipper.Id));
            if (Look(skipper) is var now && now == before)
                continue;
            var entry = Tell(context, skipper);
            (now.There != Whereabouts.Away ? update.online : update.offline).Add(entry);
        }
        if (update.online.Count + update.offline.Count > 0)
            Send(update);
    }
}
