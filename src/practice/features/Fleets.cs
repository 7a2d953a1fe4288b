/*
 * Keeps the player's fleet with a single harbour captain, who is either invited or already sailing
 * along. Invite starts a wait, Step turns the invited captain into the mate once it is over, and
 * Part ends either state. At most one of m_mate and m_invited is set, because Invite clears the
 * old captain before it stores the new one.
 */
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Lets the player sail with one of the harbour's captains, who come when they are asked.</summary>
[HubOrder(HubStep.Friends)]
public sealed class Fleets : Feature
{
    private static readonly TimeSpan s_hesitation = TimeSpan.FromSeconds(2);

    private MemberInfo? m_mate, m_invited;
    /// <summary>
    /// Means something only while m_invited is set.
    /// </summary>
    private DateTimeOffset m_answerAt;

    protected internal override void Start()
    {
        On<AddFleet>(message => Invite(message.user_id));
        On<RemoveFleet>(message => Part(message.user_id));
    }

    protected internal override void EnterHub()
    {
        if (m_mate != null)
            Send(new FleetState { fleet_peer = m_mate.id, fleet_peer_info = m_mate });
    }

    protected internal override void Step()
    {
        if (m_invited is not { } captain || UtcNow < m_answerAt)
            return;
        (m_mate, m_invited) = (captain, null);
        Tell(captain, FleetStateChange.Event.FLEET_CREATED);
    }

    private void Tell(MemberInfo captain, FleetStateChange.Event what, FleetStateChange.RemoveReason? reason = null)
    {
        var message = new FleetStateChange { peer = captain.id, peer_info = captain, @event = what };
        if (reason is { } why)
            message.remove_reason = why;
        Send(message);
    }

    /// <summary>
    /// Asking the mate again only repeats the fleet's state, while asking the invited captain again
    /// withdraws the invitation and starts the wait anew.
    /// </summary>
    private void Invite(uint id)
    {
        if (World.Find(id)?.ToMember() is not { } captain)
            Tell(new MemberInfo { id = id, name = "" }, FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.OFFLINE);
        else if (captain.id == m_mate?.id)
            EnterHub();
        else
        {
            // One fleet at a time: who invites another leaves the first.
            Part(m_mate?.id ?? m_invited?.id ?? 0, FleetStateChange.RemoveReason.SWITCH_FLEET);
            (m_invited, m_answerAt) = (captain, UtcNow + s_hesitation);
            Tell(captain, FleetStateChange.Event.INVITE_SENT);
        }
    }

    /// <summary>
    /// An id that belongs to neither captain changes nothing, so Invite may pass 0 when there is
    /// nobody to leave.
    /// </summary>
    private void Part(uint id, FleetStateChange.RemoveReason? reason = null)
    {
        if (m_mate is { } mate && mate.id == id)
        {
            m_mate = null;
            Tell(mate, FleetStateChange.Event.FLEET_REMOVED, reason ?? FleetStateChange.RemoveReason.DISBAND_BY_US);
        }
        else if (m_invited is { } invited && invited.id == id)
        {
            m_invited = null;
            Tell(invited, FleetStateChange.Event.INVITE_REMOVED, reason ?? FleetStateChange.RemoveReason.WITHDRAW);
        }
    }
}
