using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Manages the player's fleet: one other captain who comes along into battles. The player invites captains, and sometimes they invite the player.</summary>
[HubOrder(HubStep.Fleets)]
public sealed class Fleets : Feature
{
    private static readonly TimeSpan s_answerDelay = TimeSpan.FromSeconds(2);

    /// <summary>How long a captain's invitation to the player stays open.</summary>
    private static readonly TimeSpan s_invitationTime = TimeSpan.FromMinutes(2);

    /// <summary>How long a mate with nothing to do waits before entering the queue, or leaving it again.</summary>
    private static readonly TimeSpan s_timeToQueue = TimeSpan.FromSeconds(20);

    /// <summary>How long a mate who has left the queue waits before entering it again.</summary>
    private static readonly TimeSpan s_timeToQueueAgain = TimeSpan.FromSeconds(90);

    /// <summary>How long a mate stays in the fleet at least, even if the captain would have gone offline.</summary>
    private static readonly TimeSpan s_minFleetTime = TimeSpan.FromMinutes(30);

    /// <summary>How long the fleet lasts while the player is offline.</summary>
    private static readonly TimeSpan s_maxAbsence = TimeSpan.FromMinutes(15);

    /// <summary>The chance that a captain who is no friend accepts the player's invitation.</summary>
    private const float AcceptChance = 0.85f;

    /// <summary>The chance that two captains with neighbouring numbers are a fleet on a day, if both are online.</summary>
    private const float PairChance = 0.3f;

    /// <summary>How many leagues may lie between two captains who fight ranked battles as a fleet.</summary>
    private const int MaxLeagueGap = 1;

    /// <summary>The other captain in the fleet, the one whom the player has invited, and the one who has invited the player; null for nobody.</summary>
    private MemberInfo? m_mate, m_invited, m_inviting;
    private DateTimeOffset m_answerAt, m_invitingUntil, m_nextCheckAt, m_queueChangesAt;
    private QueueState.State m_queue = QueueState.State.NONE;

    /// <summary>The frame in which the mate follows the player into the queue.</summary>
    private uint m_mateJoinsAt;

    /// <summary>The mate's ship that the client knows of.</summary>
    private OwnedShip? m_sentShip;

    /// <summary>What the player queued for last; the mate queues for the same.</summary>
    private (bool IsKnown, uint? Event) m_lastQueue;

    public bool HasMate => m_mate != null;

    private FleetsState State => Account.Get<FleetsState>();

    /// <summary>What a captain is doing. Whoever is in the player's fleet counts as being in the harbour as long as the fleet lasts.</summary>
    public CaptainActivity ActivityOf(WorldCaptain captain) => captain.Id == m_mate?.id ? CaptainActivity.Harbour : captain.Activity;

    /// <summary>Returns the id of whoever is in a fleet with a captain: another captain or the player; 0 if nobody is.</summary>
    public uint MateOf(WorldCaptain captain)
    {
        if (captain.Id == m_mate?.id)
            return Account.Get<ProfileState>().UserId;
        // Others form pairs of two neighbouring ids, drawn anew each day.
        var first = captain.Id & ~1u;
        return captain.IsOnline && World.Find(captain.Id ^ 1) is { IsOnline: true } other && other.Id != m_mate?.id
            && SeededRandom.Value(World.Seed, "pair", first, GameDates.DayOf(UtcNow)) < PairChance ? other.Id : 0;
    }

    /// <summary>The captain in the player's fleet; null without a fleet.</summary>
    public WorldCaptain? Mate => m_mate == null ? null : World.Find(m_mate.id);

    protected internal override void Start()
    {
        On<AddFleet>(message => Invite(message.user_id));
        On<RemoveFleet>(message => EndFleet(message.user_id));
        if (UtcNow < State.SeenAt + s_maxAbsence)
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
        if (m_inviting != null)
            state.received_invites.Add(m_inviting.id);
        if (m_mate != null || m_invited != null || m_inviting != null)
            Send(state);
        SendLoadout();
        SetQueueState(QueueState.State.NONE);
    }

    /// <summary>Called when the player has joined the queue for a battle: tells the client so, and lets a mate follow a second later.</summary>
    /// <param name="eventId">The battle's event; null for ranked battles.</param>
    public void OnQueueJoined(uint? eventId)
    {
        SetQueueState(QueueState.State.NONE);
        m_lastQueue = (true, eventId);
        m_mateJoinsAt = Session.FrameIn(1);
        SetQueueState(m_mate != null ? QueueState.State.WAITING_FOR_FLEET : QueueState.State.IN_QUEUE);
    }

    /// <summary>Called when the player has left the queue: takes the fleet out of it and tells the client so.</summary>
    public void OnQueueLeft() => SetQueueState(QueueState.State.NONE);

    /// <summary>Sets the fleet's state in the queue, sends it if it has changed, and plans when the mate changes it next.</summary>
    private void SetQueueState(QueueState.State state)
    {
        m_queueChangesAt = UtcNow + (m_queue == QueueState.State.WAITING_FOR_YOU ? s_timeToQueueAgain : s_timeToQueue);
        if (state == m_queue)
            return;
        m_queue = state;
        var message = new QueueState { state = state };
        if (m_lastQueue.Event is { } id)
            message.event_id = id;
        Send(message);
    }

    /// <summary>With a new day, the event that the player queued for last may be over: then the mate leaves its queue and doesn't enter it again.</summary>
    protected internal override void Refresh()
    {
        if (m_lastQueue.Event is not { } id || Get<Events>().RulesOf(id) != null || m_queue is QueueState.State.IN_QUEUE or QueueState.State.WAITING_FOR_FLEET)
            return;
        SetQueueState(QueueState.State.NONE);
        m_lastQueue = default;
    }

    /// <summary>Lets a mate with nothing to do enter the queue for a while and leave it again, so that the player can join.</summary>
    private void ChangeMatesQueue()
    {
        if (!m_lastQueue.IsKnown || !HasCome(m_queueChangesAt, s_timeToQueueAgain) || m_lastQueue.Event == Events.FreeForAllId || m_lastQueue.Event == null && !MayFightRanked)
            return;
        SetQueueState(m_queue == QueueState.State.WAITING_FOR_YOU ? QueueState.State.NONE : QueueState.State.WAITING_FOR_YOU);
    }

    protected internal override void Step()
    {
        if (m_invited is { } member && HasCome(m_answerAt, s_answerDelay))
            AnswerInvite(member);
        if (m_queue == QueueState.State.WAITING_FOR_FLEET && Session.Frame >= m_mateJoinsAt)
            SetQueueState(QueueState.State.IN_QUEUE);
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(5)))
            return;
        State.SeenAt = UtcNow;
        if (MatesShip != m_sentShip)
            SendLoadout();
        if (m_mate is { } mate)
        {
            if (World.Find(mate.id)?.IsOnline != true && UtcNow > State.Since + s_minFleetTime)
                EndFleet(mate.id, FleetStateChange.RemoveReason.DISBAND_BY_OTHER);
            else if (m_queue is not (QueueState.State.IN_QUEUE or QueueState.State.WAITING_FOR_FLEET))
                ChangeMatesQueue();
        }
        if (m_inviting is { } asking && (HasCome(m_invitingUntil, s_invitationTime) || World.Find(asking.id)?.IsOnline != true))
        {
            m_inviting = null;
            SendChange(asking, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.WITHDRAW);
        }
        // Now and then a friend who has nothing to do invites the player.
        if (m_mate != null || m_invited != null || m_inviting != null || Session.Random.Next(120) > 0)
            return;
        var candidates = Get<Friends>().All.Where(friend => friend.Activity == CaptainActivity.Harbour && MateOf(friend) == 0).ToList();
        if (candidates.Count > 0)
            ReceiveInvite(candidates[Session.Random.Next(candidates.Count)].Id);
    }

    /// <summary>Whether a captain would accept an invitation to the player's fleet today. Friends always do.</summary>
    public bool IsWilling(WorldCaptain captain) => captain.Id == m_mate?.id || Get<Friends>().IsFriend(captain.Id) || captain.RandomValue("fleet", GameDates.DayOf(UtcNow)) < AcceptChance;

    /// <summary>Lets an invited captain accept or decline; one who is in a battle answers after it.</summary>
    private void AnswerInvite(MemberInfo member)
    {
        var captain = World.Find(member.id)!;
        if (captain.Activity == CaptainActivity.Battle)
            return;
        if (captain.IsOnline && IsWilling(captain))
            CreateFleet(member.id);
        else
            EndFleet(member.id, captain.IsOnline ? FleetStateChange.RemoveReason.REJECT : FleetStateChange.RemoveReason.OFFLINE);
    }

    /// <summary>Lets a captain invite the player to a fleet.</summary>
    public void ReceiveInvite(uint id)
    {
        if (m_mate != null || m_inviting != null || World.Find(id)?.ToMember() is not { } member)
            return;
        (m_inviting, m_invitingUntil) = (member, UtcNow + s_invitationTime);
        SendChange(member, FleetStateChange.Event.INVITE_RECEIVED);
    }

    /// <summary>Makes a fleet of the player and a captain, and ends what stands in its way: another fleet and other invitations.</summary>
    public void CreateFleet(uint id)
    {
        if (World.Find(id)?.ToMember() is not { } member)
            return;
        if (m_mate is { } before && before.id != id)
            EndFleet(before.id, FleetStateChange.RemoveReason.SWITCH_FLEET);
        foreach (var other in new[] { m_invited, m_inviting }.OfType<MemberInfo>().Where(other => other.id != id))
            EndFleet(other.id);
        (m_mate, m_invited, m_inviting) = (member, null, null);
        (State.Mate, State.Since, m_queueChangesAt) = (id, UtcNow, UtcNow + s_timeToQueue);
        SendChange(member, FleetStateChange.Event.FLEET_CREATED);
        SendLoadout();
    }

    /// <summary>The mate's ship as it comes along, which depends on the player's own.</summary>
    private OwnedShip? MatesShip => Mate is { } mate
        ? MatchParticipants.AdjustToPlayer(mate.Ships[0], (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp), PlayerFitting.OfActiveShip(Session).Level)
        : null;

    /// <summary>Sends the mate's ship and its items.</summary>
    private void SendLoadout()
    {
        m_sentShip = MatesShip;
        if (Mate is not { } mate || m_sentShip?.Fitting is not { } fitting)
            return;
        var loadout = new LoadoutState { user_id = mate.Id, ship_item = fitting.Ship.ID, ship_level = (uint)fitting.Level };
        loadout.fitted_items.AddRange(fitting.MakeItems().Select(item => new LoadoutState.Slot { index = item.index, item = (int)item.type }));
        Send(loadout);
    }

    private void SendChange(MemberInfo member, FleetStateChange.Event change, FleetStateChange.RemoveReason? reason = null)
    {
        var message = new FleetStateChange { peer = member.id, peer_info = member, @event = change };
        if (reason is { } given)
            message.remove_reason = given;
        Send(message);
    }

    private void Invite(uint id)
    {
        if (World.Find(id) is not { IsOnline: true } captain || captain.ToMember() is not { } member || Get<Friends>().IsBlocked(id))
            SendChange(World.Find(id)?.ToMember() ?? new MemberInfo { id = id, name = "" }, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.OFFLINE);
        else if (member.id == m_mate?.id)
            EnterHub();
        else if (member.id == m_inviting?.id)
            CreateFleet(id);
        else
        {
            // A new invitation ends the present fleet, or else the former invitation.
            EndFleet(m_mate?.id ?? m_invited?.id ?? 0, FleetStateChange.RemoveReason.SWITCH_FLEET);
            (m_invited, m_answerAt) = (member, UtcNow + s_answerDelay);
            SendChange(member, FleetStateChange.Event.INVITE_SENT);
        }
    }

    /// <summary>Ends the fleet with a captain, or the invitation between the two if there is no fleet.</summary>
    public void EndFleet(uint id, FleetStateChange.RemoveReason? reason = null)
    {
        if (m_mate is { } mate && mate.id == id)
        {
            m_mate = null;
            State.Mate = 0;
            SetQueueState(QueueState.State.NONE);
            SendChange(mate, FleetStateChange.Event.FLEET_REMOVED, reason ?? FleetStateChange.RemoveReason.DISBAND_BY_US);
        }
        else if (m_invited is { } invited && invited.id == id)
        {
            m_invited = null;
            SendChange(invited, FleetStateChange.Event.INVITE_REMOVED, reason ?? FleetStateChange.RemoveReason.WITHDRAW);
        }
        else if (m_inviting is { } asking && asking.id == id)
        {
            m_inviting = null;
            SendChange(asking, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.REJECT);
        }
        // Neither exists any more, but the client shows one of them: it is told to remove it.
        else if (World.Find(id)?.ToMember() is { } nobody)
        {
            SendChange(nobody, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.WITHDRAW);
        }
    }

    /// <summary>Tells the client that the leagues are too far apart for a ranked battle. The fleet is sent once more, since the client drops it at that message.</summary>
    public void SendLeagueCheck()
    {
        SendChange(m_mate!, FleetStateChange.Event.LEAGUE_CHECK);
        EnterHub();
    }

    /// <summary>Whether the player's fleet may fight ranked battles: not if the leagues of the two lie too far apart.</summary>
    public bool MayFightRanked =>
        Mate is not { } mate || Math.Abs((int)mate.League.LeagueNumber - (int)Leagues.TierOf(Account.Get<ProfileState>().Infamy ?? 0).LeagueNumber) <= MaxLeagueGap;
}
