using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>Friendships and blocks, and who of the friends and the guild is online.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Friends : Feature
{
    private const int BlocksAPage = 20;

    private readonly Dictionary<(OnlineStatusContext.Context, uint), (CaptainActivity There, uint Mate)> m_told = [];
    private DateTimeOffset m_lookAt;

    private Dictionary<uint, Relationship> People => Account.Get<FriendState>().People;

    public bool IsBlocked(uint id) => People.TryGetValue(id, out var who) && who.IsBlocked;

    public bool IsFriend(uint id) => People.TryGetValue(id, out var who) && who.Friendship == Status.MUTUAL;

    /// <summary>Those whom both sides call friends.</summary>
    public IEnumerable<WorldCaptain> All => People.Where(entry => entry.Value.Friendship == Status.MUTUAL).Select(entry => World.Find(entry.Key)).OfType<WorldCaptain>();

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
            online.online.AddRange(CircleOf(context).Where(captain => Get<Fleets>().ActivityOf(captain) != CaptainActivity.Away).Select(captain => Tell(context, captain)));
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

    private Relationship Know(uint id)
    {
        if (!People.TryGetValue(id, out var who))
            People[id] = who = new Relationship();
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
        if (World.Find(id) is not { } captain || IsBlocked(id))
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
            TellOnline(captain);
        else
            Know(id).AnswersAt = UtcNow.AddSeconds(4 + 30 * captain.RandomValue("patience"));
    }

    /// <summary>A captain asks the player to be friends.</summary>
    public void Ask(uint id)
    {
        if (World.Find(id) != null && People.GetValueOrDefault(id) is null or { Friendship: null, IsBlocked: false })
            Change(id, Status.RECEIVED);
    }

    /// <summary>Who fought a good battle beside the player may want to be friends.</summary>
    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        var mates = match.Fighters.Where(fighter => fighter != me && fighter.Team == me.Team && World.Find(fighter.Id) != null).ToList();
        if (mates.Count > 0 && match.IsWonBy(me) && People.Count(entry => entry.Value.Friendship == Status.RECEIVED) < 3 && Session.Random.Next(4) == 0)
            Ask(mates[Session.Random.Next(mates.Count)].Id);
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
            if (who is not { Friendship: Status.SENT, AnswersAt: { } at } || at > UtcNow || World.Find(id) is not { IsOnline: true } captain)
                continue;
            if (captain.RandomValue("trust", GameDates.DayOf(UtcNow)) < 0.8f)
            {
                Change(id, Status.MUTUAL);
                TellOnline(captain);
            }
            else
            {
                Change(id, null);
            }
        }
        foreach (var context in Enum.GetValues<OnlineStatusContext.Context>())
            TellChanges(context);
    }

    private IEnumerable<WorldCaptain> CircleOf(OnlineStatusContext.Context context) => context == OnlineStatusContext.Context.GUILD
        ? World.Guilds.PlayersGuild?.Members ?? []
        : All;

    private (CaptainActivity There, uint Mate) Look(WorldCaptain captain) => (Get<Fleets>().ActivityOf(captain), Get<Fleets>().MateOf(captain));

    private OnlineEntry Tell(OnlineStatusContext.Context context, WorldCaptain captain)
    {
        var (there, mate) = m_told[(context, captain.Id)] = Look(captain);
        var kind = there == CaptainActivity.Battle ? MapType.Type.ARENA : MapType.Type.HUB;
        var entry = new OnlineEntry { user_id = captain.Id, map_id = StaticData.Maps.First(map => map.Type == kind).ID };
        if (mate != 0)
            entry.fleet_mate = mate;
        return entry;
    }

    private void TellOnline(WorldCaptain captain)
    {
        if (captain.IsOnline)
            Send(new OnlineStatusUpdate { context = OnlineStatusContext.Context.FRIENDS, online = { Tell(OnlineStatusContext.Context.FRIENDS, captain) } });
    }

    private void TellChanges(OnlineStatusContext.Context context)
    {
        var update = new OnlineStatusUpdate { context = context };
        var circle = CircleOf(context).ToList();
        // Who is a friend or a mate no longer is out of sight.
        foreach (var (key, (there, _)) in m_told.Where(told => told.Key.Item1 == context && !circle.Exists(captain => captain.Id == told.Key.Item2)).ToArray())
        {
            m_told.Remove(key);
            if (there != CaptainActivity.Away)
                update.offline.Add(new OnlineEntry { user_id = key.Item2 });
        }
        foreach (var captain in circle)
        {
            var before = m_told.GetValueOrDefault((context, captain.Id));
            if (Look(captain) is var now && now == before)
                continue;
            var entry = Tell(context, captain);
            (now.There != CaptainActivity.Away ? update.online : update.offline).Add(entry);
        }
        if (update.online.Count + update.offline.Count > 0)
            Send(update);
    }
}
