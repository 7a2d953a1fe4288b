/*
 * Keeps one record per captain in the account's People and tells the client of each change to it.
 * Requests, answers and removals go through SetFriendship, while Block and Unblock write the
 * record themselves. EnterHub sends the whole friend list and who is online, and notes each status
 * in m_sentStatus. From then on Step lets captains answer the player's requests and sends only the
 * statuses that differ from those notes.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Practice;

/// <summary>Manages friends, friend requests and blocks, and sends which friends and guild members are online.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Friends : Feature
{
    private const int BlocksPerPage = 20;

    /// <summary>What the client knows of each friend and guild member: what they do, and with whom they are in a fleet.</summary>
    private readonly Dictionary<(OnlineStatusContext.Context Context, uint Captain), (CaptainActivity Activity, uint FleetMate)> m_sentStatus = [];
    private DateTimeOffset m_nextCheckAt;

    /// <summary>The captains who are friends, have a request open or are blocked, by their numbers.</summary>
    private Dictionary<uint, Relationship> People => Account.Get<FriendState>().People;

    /// <summary>
    /// A captain without a record is neither blocked nor a friend.
    /// </summary>
    public bool IsBlocked(uint id) => People.TryGetValue(id, out var relationship) && relationship.IsBlocked;

    public bool IsFriend(uint id) => People.TryGetValue(id, out var relationship) && relationship.Friendship == Status.MUTUAL;

    /// <summary>All captains who are the player's friends; open requests don't count.</summary>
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
            // Pages count from 0: page 2 skips 40 entries and shows the next 20. The cap at 1000
            // keeps the cast and the product within an int, at most 20000. Captains whom the world
            // doesn't know are dropped before paging, because ToMessage needs them and gaps would
            // shorten a page.
            page.blocklist.AddRange(People.Where(entry => entry.Value.IsBlocked && World.Find(entry.Key) != null)
                .Skip((int)Math.Min(message.page, 1000) * BlocksPerPage).Take(BlocksPerPage).Select(entry => ToMessage(entry.Key, Status.BLOCKED_BY_US)));
            Send(page);
        });
    }

    protected internal override void EnterHub()
    {
        var all = new Proto.Friends();
        // Records without a friendship are those of blocked captains; the client gets them through
        // the block list.
        all.friends.AddRange(People.Where(entry => entry.Value.Friendship != null && World.Find(entry.Key) != null).Select(entry => ToMessage(entry.Key, entry.Value.Friendship!.Value)));
        Send(all);
        // The notes must go before the lists are built, because MakeEntry fills them again while
        // AddRange runs through the captains.
        m_sentStatus.Clear();
        foreach (var context in Enum.GetValues<OnlineStatusContext.Context>())
        {
            var online = new OnlineStatus { context = context };
            online.online.AddRange(CaptainsIn(context).Where(captain => Get<Fleets>().ActivityOf(captain) != CaptainActivity.Away).Select(captain => MakeEntry(context, captain)));
            Send(online);
        }
    }

    /// <summary>
    /// The captain must exist in the world. Date and block flag are read from the record as it is
    /// at the call, so callers must change or remove the record in the right order around it;
    /// without a record the date is now.
    /// </summary>
    private Friend ToMessage(uint id, Status status)
    {
        var since = People.GetValueOrDefault(id)?.Since ?? UtcNow;
        var member = World.Find(id)!.ToMember();
        member.is_blocked = IsBlocked(id);
        return new Friend { status = status, info = member, timestamp_utc = since.ToUnixTimeSeconds() };
    }

    private Relationship GetOrAdd(uint id)
    {
        if (!People.TryGetValue(id, out var relationship))
            People[id] = relationship = new Relationship();
        return relationship;
    }

    /// <summary>Sets a captain's friendship, or ends it with null, and sends the change.</summary>
    private void SetFriendship(uint id, Status? friendship)
    {
        // Each record left in People has a friendship or a block, never both: ending a friendship
        // removes the record unless it holds a block.
        var relationship = GetOrAdd(id);
        var before = relationship.Friendship;
        (relationship.Friendship, relationship.AnswersAt) = (friendship, null);
        var update = new UpdateFriends();
        if (friendship is { } now)
        {
            // Set before ToMessage, which reads the date from the record.
            relationship.Since = UtcNow;
            update.added.Add(ToMessage(id, now));
        }
        else if (before is { } old)
        {
            update.removed.Add(ToMessage(id, old));
        }
        // Only after the message is made, so that it still carries the date of the friendship that
        // ends.
        if (friendship == null && !relationship.IsBlocked)
            People.Remove(id);
        Send(update);
    }

    private void Add(uint id)
    {
        // The client gets a reply in every case: an empty update if the request is impossible, and
        // the present entry, with its date unchanged, if the two are friends or the request is
        // already sent.
        if (World.Find(id) is not { } captain || IsBlocked(id))
        {
            Send(new UpdateFriends());
            return;
        }
        var friendship = People.GetValueOrDefault(id)?.Friendship;
        if (friendship is Status.MUTUAL or Status.SENT)
        {
            Send(new UpdateFriends { added = { ToMessage(id, friendship.Value) } });
            return;
        }
        // Asking a captain whose own request is open accepts it at once.
        SetFriendship(id, friendship == Status.RECEIVED ? Status.MUTUAL : Status.SENT);
        // The answer time has to be set after SetFriendship, which clears it. A value of 0.5 gives
        // 4 + 15 = 19 seconds.
        if (friendship == Status.RECEIVED)
            SendOnline(captain);
        else
            GetOrAdd(id).AnswersAt = UtcNow.AddSeconds(4 + 30 * captain.RandomValue("patience"));
    }

    /// <summary>Lets a captain send the player a friend request.</summary>
    public void ReceiveRequest(uint id)
    {
        // A captain who is a friend, is blocked or has a request open in either direction is
        // passed over.
        if (World.Find(id) != null && People.GetValueOrDefault(id) is null or { Friendship: null, IsBlocked: false })
            SetFriendship(id, Status.RECEIVED);
    }

    /// <summary>Lets a team mate of a won battle send the player a friend request now and then.</summary>
    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        var mates = match.Fighters.Where(fighter => fighter != me && fighter.Team == me.Team && World.Find(fighter.Id) != null).ToList();
        // No new request comes while three received ones are open; otherwise the chance is 1 in 4
        // after a win with at least one suitable mate.
        if (mates.Count > 0 && match.IsWonBy(me) && People.Count(entry => entry.Value.Friendship == Status.RECEIVED) < 3 && Session.Random.Next(4) == 0)
            ReceiveRequest(mates[Session.Random.Next(mates.Count)].Id);
    }

    private void Remove(uint id)
    {
        // Ends a friendship, withdraws a sent request or declines a received one. A blocked
        // captain has no friendship, so the block stays.
        if (People.GetValueOrDefault(id)?.Friendship != null)
            SetFriendship(id, null);
    }

    private void Block(uint id)
    {
        if (World.Find(id) == null)
            return;
        // Written directly rather than through SetFriendship, so the client gets a single entry
        // with the blocked status instead of a removal.
        var relationship = GetOrAdd(id);
        (relationship.IsBlocked, relationship.Friendship, relationship.AnswersAt) = (true, null, null);
        Send(new UpdateFriends { added = { ToMessage(id, Status.BLOCKED_BY_US) } });
        // Ends a fleet with the captain or an invitation in either direction.
        Get<Fleets>().EndFleet(id);
    }

    private void Unblock(uint id)
    {
        if (!IsBlocked(id))
            return;
        // The record goes first, so the message shows the captain as no longer blocked. A
        // friendship from before the block doesn't come back.
        People.Remove(id);
        Send(new UpdateFriends { removed = { ToMessage(id, Status.BLOCKED_BY_US) } });
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(1)))
            return;
        // Runs over a copy, because a refusal removes the record from People.
        foreach (var (id, relationship) in People.ToArray())
        {
            // Captains answer requests once they have been online; most accept.
            if (relationship is not { Friendship: Status.SENT, AnswersAt: { } at } || at > UtcNow || World.Find(id) is not { } captain || !captain.WasOnlineSince(at))
                continue;
            // A draw of 0.35 accepts and one of 0.9 refuses. A refusal leaves no record, so the
            // player can ask again.
            if (captain.RandomValue("trust", GameDates.DayOf(UtcNow)) < 0.8f)
            {
                SetFriendship(id, Status.MUTUAL);
                SendOnline(captain);
            }
            else
            {
                SetFriendship(id, null);
            }
        }
        // Comes after the answers, so that a new friend whom SendOnline has just reported isn't
        // sent twice.
        foreach (var context in Enum.GetValues<OnlineStatusContext.Context>())
            SendStatusChanges(context);
    }

    /// <summary>Returns the captains whose status the client shows in a context: the guild's members, or the friends.</summary>
    private IEnumerable<WorldCaptain> CaptainsIn(OnlineStatusContext.Context context) => context == OnlineStatusContext.Context.GUILD
        ? World.Guilds.PlayersGuild?.Members ?? []
        : All;

    /// <summary>
    /// Asks Fleets for both values, so the player's mate shows as in the harbour even when the
    /// captain is away.
    /// </summary>
    private (CaptainActivity Activity, uint FleetMate) StatusOf(WorldCaptain captain) => (Get<Fleets>().ActivityOf(captain), Get<Fleets>().MateOf(captain));

    /// <summary>Makes the entry that says where a captain is and with whom they are in a fleet, and notes it as sent.</summary>
    private OnlineEntry MakeEntry(OnlineStatusContext.Context context, WorldCaptain captain)
    {
        // Making an entry already counts as sending it: call this only for entries that go out, or
        // the next comparison misses a change.
        var (activity, fleetMate) = m_sentStatus[(context, captain.Id)] = StatusOf(captain);
        // Everything but a battle is shown as the hub, even for the entry of a captain who goes
        // offline.
        var mapType = activity == CaptainActivity.Battle ? MapType.Type.ARENA : MapType.Type.HUB;
        var entry = new OnlineEntry { user_id = captain.Id, map_id = StaticData.Maps.First(map => map.Type == mapType).ID };
        if (fleetMate != 0)
            entry.fleet_mate = fleetMate;
        return entry;
    }

    /// <summary>Sends that a new friend is online, if so.</summary>
    private void SendOnline(WorldCaptain captain)
    {
        if (captain.IsOnline)
            Send(new OnlineStatusUpdate { context = OnlineStatusContext.Context.FRIENDS, online = { MakeEntry(OnlineStatusContext.Context.FRIENDS, captain) } });
    }

    private void SendStatusChanges(OnlineStatusContext.Context context)
    {
        var update = new OnlineStatusUpdate { context = context };
        // Listed once, since the captains are searched for each note and then gone through again.
        var captains = CaptainsIn(context).ToList();
        // Captains who are no longer friends or members count as offline.
        foreach (var (key, (activity, _)) in m_sentStatus.Where(sent => sent.Key.Context == context && !captains.Exists(captain => captain.Id == sent.Key.Captain)).ToArray())
        {
            m_sentStatus.Remove(key);
            // A captain last noted as away is already offline for the client, so only the note is
            // removed.
            if (activity != CaptainActivity.Away)
                update.offline.Add(new OnlineEntry { user_id = key.Captain });
        }
        foreach (var captain in captains)
        {
            var before = m_sentStatus.GetValueOrDefault((context, captain.Id));
            // The tuples compare by value, so a new fleet mate alone is a change: from harbour
            // with 0 to harbour with 7 sends the entry again as online.
            if (StatusOf(captain) is var now && now == before)
                continue;
            var entry = MakeEntry(context, captain);
            (now.Activity != CaptainActivity.Away ? update.online : update.offline).Add(entry);
        }
        if (update.online.Count + update.offline.Count > 0)
            Send(update);
    }
}
