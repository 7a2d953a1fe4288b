using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Lets the player sail with one of the harbour's captains, who come when they are asked, and sometimes ask themselves.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Fleets : Feature
{
    private static readonly TimeSpan s_hesitation = TimeSpan.FromSeconds(2);

    /// <summary>A captain's own invitation stands so long.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(2);

    private static readonly TimeSpan s_readyAfter = TimeSpan.FromSeconds(20), s_pause = TimeSpan.FromSeconds(90), s_loyalty = TimeSpan.FromMinutes(30);

    /// <summary>So long a mate waits for a player who is gone.</summary>
    private static readonly TimeSpan s_absence = TimeSpan.FromMinutes(15);

    /// <summary>How many of those who are no friends like to come.</summary>
    private const float Willing = 0.85f;

    /// <summary>How many of the harbour's captains sail with their neighbour on a day, if both are there.</summary>
    private const float InPairs = 0.3f;

    /// <summary>So far apart two may fight ranked battles side by side.</summary>
    private const int LeaguesApart = 1;

    private MemberInfo? m_mate, m_invited, m_asking;
    private DateTimeOffset m_answerAt, m_asksUntil, m_lookAt, m_queuesAt;
    private QueueState.State m_queue = QueueState.State.NONE;
    private uint m_comesAt;
    private OwnedShip? m_told;

    /// <summary>What the player queued for last; the mate waits for the same.</summary>
    private (bool IsKnown, uint? Event) m_liked;

    public bool HasMate => m_mate != null;

    private FleetsState State => Account.Get<FleetsState>();

    /// <summary>Who sails with the player is there as long as the fleet lasts.</summary>
    public CaptainActivity ActivityOf(WorldCaptain captain) => captain.Id == m_mate?.id ? CaptainActivity.Harbour : captain.Activity;

    /// <summary>With whom a captain sails; 0 for nobody.</summary>
    public uint MateOf(WorldCaptain captain)
    {
        if (captain.Id == m_mate?.id)
            return Account.Get<ProfileState>().UserId;
        var first = captain.Id & ~1u;
        return captain.IsOnline && World.Find(captain.Id ^ 1) is { IsOnline: true } other && other.Id != m_mate?.id
            && SeededRandom.Value(World.Seed, "pair", first, GameDates.DayOf(UtcNow)) < InPairs ? other.Id : 0;
    }

    /// <summary>The captain who sails with the player.</summary>
    public WorldCaptain? Mate => m_mate == null ? null : World.Find(m_mate.id);

    protected internal override void Start()
    {
        On<AddFleet>(message => Invite(message.user_id));
        On<RemoveFleet>(message => Part(message.user_id));
        if (UtcNow < State.SeenAt + s_absence)
            m_mate = World.Find(State.Mate)?.ToMember();
        else
            State.Mate = 0;
    }

    protected internal override void End() => State.SeenAt = UtcNow;

    protected internal override void EnterHub()
    {
        var state = new FleetState();
        if (m_mate != null)
            (state.fleet_peer, state.fleet_peer_info) = (m_mate.id, m_mate);
        if (m_invited != null)
            state.sent_invites.Add(m_invited.id);
        if (m_asking != null)
            state.received_invites.Add(m_asking.id);
        if (m_mate != null || m_invited != null || m_asking != null)
            Send(state);
        SendLoadout();
        TellQueue(QueueState.State.NONE);
    }

    /// <summary>The player queues; a mate comes along a moment later.</summary>
    public void Queue(uint? eventId)
    {
        TellQueue(QueueState.State.NONE);
        m_liked = (true, eventId);
        m_comesAt = Session.FrameIn(1);
        TellQueue(m_mate != null ? QueueState.State.WAITING_FOR_FLEET : QueueState.State.IN_QUEUE);
    }

    public void LeaveQueue() => TellQueue(QueueState.State.NONE);

    private void TellQueue(QueueState.State state)
    {
        m_queuesAt = UtcNow + (m_queue == QueueState.State.WAITING_FOR_YOU ? s_pause : s_readyAfter);
        if (state == m_queue)
            return;
        m_queue = state;
        var told = new QueueState { state = state };
        if (m_liked.Event is { } id)
            told.event_id = id;
        Send(told);
    }

    /// <summary>Nobody waits for battles of an event that is over.</summary>
    protected internal override void Refresh()
    {
        if (m_liked.Event is not { } id || Get<Events>().RulesOf(id) != null || m_queue is QueueState.State.IN_QUEUE or QueueState.State.WAITING_FOR_FLEET)
            return;
        TellQueue(QueueState.State.NONE);
        m_liked = default;
    }

    /// <summary>A mate without anything to do waits in the queue for a moment, then looks around the harbour again.</summary>
    private void LetMateQueue()
    {
        if (!m_liked.IsKnown || UtcNow < m_queuesAt || m_liked.Event == Events.FreeForAllId || m_liked.Event == null && !MayFightRanked)
            return;
        TellQueue(m_queue == QueueState.State.WAITING_FOR_YOU ? QueueState.State.NONE : QueueState.State.WAITING_FOR_YOU);
    }

    protected internal override void Step()
    {
        if (m_invited is { } member && UtcNow >= m_answerAt)
            Answer(member);
        if (m_queue == QueueState.State.WAITING_FOR_FLEET && Session.Frame >= m_comesAt)
            TellQueue(QueueState.State.IN_QUEUE);
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(5);
        State.SeenAt = UtcNow;
        if (MatesShip != m_told)
            SendLoadout();
        // Who sails with the player stays for a while longer than usual.
        if (m_mate is { } mate)
        {
            if (World.Find(mate.id)?.IsOnline != true && UtcNow > State.Since + s_loyalty)
                Part(mate.id, FleetStateChange.RemoveReason.DISBAND_BY_OTHER);
            else if (m_queue is not (QueueState.State.IN_QUEUE or QueueState.State.WAITING_FOR_FLEET))
                LetMateQueue();
        }
        if (m_asking is { } asking && (UtcNow > m_asksUntil || World.Find(asking.id)?.IsOnline != true))
        {
            m_asking = null;
            Tell(asking, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.WITHDRAW);
        }
        // Friends who are bored ask now and then.
        if (m_mate != null || m_invited != null || m_asking != null || Session.Random.Next(120) > 0)
            return;
        var bored = Get<Friends>().All.Where(friend => friend.Activity == CaptainActivity.Harbour && MateOf(friend) == 0).ToList();
        if (bored.Count > 0)
            Ask(bored[Session.Random.Next(bored.Count)].Id);
    }

    /// <summary>Whether a captain likes to sail with the player today. Friends always do.</summary>
    public bool IsWilling(WorldCaptain captain) => captain.Id == m_mate?.id || Get<Friends>().IsFriend(captain.Id) || captain.RandomValue("fleet", GameDates.DayOf(UtcNow)) < Willing;

    /// <summary>Who is in a battle answers after it.</summary>
    private void Answer(MemberInfo member)
    {
        var captain = World.Find(member.id)!;
        if (captain.Activity == CaptainActivity.Battle)
            return;
        if (captain.IsOnline && IsWilling(captain))
            SailWith(member.id);
        else
            Part(member.id, captain.IsOnline ? FleetStateChange.RemoveReason.REJECT : FleetStateChange.RemoveReason.OFFLINE);
    }

    /// <summary>A captain asks the player to sail together.</summary>
    public void Ask(uint id)
    {
        if (m_mate != null || m_asking != null || World.Find(id)?.ToMember() is not { } member)
            return;
        (m_asking, m_asksUntil) = (member, UtcNow + s_patience);
        Tell(member, FleetStateChange.Event.INVITE_RECEIVED);
    }

    /// <summary>Both want it.</summary>
    public void SailWith(uint id)
    {
        if (World.Find(id)?.ToMember() is not { } member)
            return;
        // One fleet at a time, and nobody else waits for an answer.
        if (m_mate is { } before && before.id != id)
            Part(before.id, FleetStateChange.RemoveReason.SWITCH_FLEET);
        foreach (var other in new[] { m_invited, m_asking }.OfType<MemberInfo>().Where(other => other.id != id))
            Part(other.id);
        (m_mate, m_invited, m_asking) = (member, null, null);
        (State.Mate, State.Since, m_queuesAt) = (id, UtcNow, UtcNow + s_readyAfter);
        Tell(member, FleetStateChange.Event.FLEET_CREATED);
        SendLoadout();
    }

    /// <summary>The mate's ship as it comes along, which depends on the player's own.</summary>
    private OwnedShip? MatesShip => Mate is { } mate
        ? MatchParticipants.AdjustToPlayer(mate.Ships[0], (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp), PlayerFitting.OfActiveShip(Session).Level)
        : null;

    /// <summary>What the mate sails.</summary>
    private void SendLoadout()
    {
        m_told = MatesShip;
        if (Mate is not { } mate || m_told?.Fitting is not { } fitting)
            return;
        var loadout = new LoadoutState { user_id = mate.Id, ship_item = fitting.Ship.ID, ship_level = (uint)fitting.Level };
        loadout.fitted_items.AddRange(fitting.MakeItems().Select(item => new LoadoutState.Slot { index = item.index, item = (int)item.type }));
        Send(loadout);
    }

    private void Tell(MemberInfo member, FleetStateChange.Event what, FleetStateChange.RemoveReason? reason = null)
    {
        var message = new FleetStateChange { peer = member.id, peer_info = member, @event = what };
        if (reason is { } why)
            message.remove_reason = why;
        Send(message);
    }

    private void Invite(uint id)
    {
        if (World.Find(id) is not { IsOnline: true } captain || captain.ToMember() is not { } member || Get<Friends>().IsBlocked(id))
            Tell(World.Find(id)?.ToMember() ?? new MemberInfo { id = id, name = "" }, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.OFFLINE);
        else if (member.id == m_mate?.id)
            EnterHub();
        else if (member.id == m_asking?.id)
            SailWith(id);
        else
        {
            // Who invites another leaves the first.
            Part(m_mate?.id ?? m_invited?.id ?? 0, FleetStateChange.RemoveReason.SWITCH_FLEET);
            (m_invited, m_answerAt) = (member, UtcNow + s_hesitation);
            Tell(member, FleetStateChange.Event.INVITE_SENT);
        }
    }

    /// <summary>Ends the fleet, or whichever invitation there is.</summary>
    public void Part(uint id, FleetStateChange.RemoveReason? reason = null)
    {
        if (m_mate is { } mate && mate.id == id)
        {
            m_mate = null;
            State.Mate = 0;
            TellQueue(QueueState.State.NONE);
            Tell(mate, FleetStateChange.Event.FLEET_REMOVED, reason ?? FleetStateChange.RemoveReason.DISBAND_BY_US);
        }
        else if (m_invited is { } invited && invited.id == id)
        {
            m_invited = null;
            Tell(invited, FleetStateChange.Event.INVITE_REMOVED, reason ?? FleetStateChange.RemoveReason.WITHDRAW);
        }
        else if (m_asking is { } asking && asking.id == id)
        {
            m_asking = null;
            Tell(asking, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.REJECT);
        }
        // There is nothing any more that could end.
        else if (World.Find(id)?.ToMember() is { } nobody)
        {
            Tell(nobody, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.WITHDRAW);
        }
    }

    /// <summary>Why there is no ranked battle. The fleet itself stays, which the client doubts after this word.</summary>
    public void TellLeaguesApart()
    {
        Tell(m_mate!, FleetStateChange.Event.LEAGUE_CHECK);
        EnterHub();
    }

    /// <summary>Two whose leagues lie far apart sail together, but not for infamy.</summary>
    public bool MayFightRanked =>
        Mate is not { } mate || Math.Abs((int)mate.League.LeagueNumber - (int)Leagues.TierOf(Account.Get<ProfileState>().Infamy ?? 0).LeagueNumber) <= LeaguesApart;
}
