/*
 * Keeps the guild's open fleet offers in m_open and turns an accepted one into a fleet through
 * Fleets.CreateFleet. The player's offer enters by message, another member's by chance in Step. In
 * the harbour, Step checks about once a second: it first drops offers that are over, then may let
 * a member accept the player's offer or make one.
 */
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Runs the offers in the guild to sail as a fleet: the player's, which another member accepts, and those of other members.</summary>
[HubOrder(HubStep.FleetProposals)]
public sealed class FleetProposals : Feature
{
    /// <summary>How long a member's offer stays open.</summary>
    private static readonly TimeSpan s_lifetime = TimeSpan.FromMinutes(6);

    /// <summary>The longest time until somebody accepts the player's offer.</summary>
    private static readonly TimeSpan s_longestAnswer = TimeSpan.FromSeconds(25);

    /// <summary>
    /// Holds at most one offer of the player and one of another member, since Step adds a member's
    /// only while the list is empty.
    /// </summary>
    private readonly List<FleetProposal> m_open = [];
    private DateTimeOffset m_nextCheckAt, m_answerAt;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    private Guild? Guild => World.Guilds.PlayersGuild;

    /// <summary>All offers that nobody has accepted yet.</summary>
    public IReadOnlyList<FleetProposal> Open => m_open;

    protected internal override void Start()
    {
        On<SendFleetProposal>(_ =>
        {
            if (Guild == null || m_open.Exists(proposal => proposal.sender == PlayerId))
                return;
            // Next leaves out its upper bound, so the answer falls due 6 to 24 seconds from now.
            m_answerAt = UtcNow.AddSeconds(Session.Random.Next(6, (int)s_longestAnswer.TotalSeconds));
            Add(PlayerId);
        });
        On<CancelFleetProposal>(_ => Remove(PlayerId));
        On<AcceptFleetProposal>(message =>
        {
            // The player's own offer is left out, so nobody can form a fleet with themselves.
            var proposal = m_open.Find(proposal => proposal.sender == message.sender && proposal.sender != PlayerId);
            var isOpen = proposal != null && World.Find(proposal.sender) is { Activity: CaptainActivity.Harbour };
            // The reply names an offer even if none matched, built from the sender asked for and
            // the guild's address, or 0 without a guild.
            Send(new AcceptFleetProposalResult { ok = isOpen, proposal = proposal ?? new FleetProposal { Group = Guild?.Address ?? 0, sender = message.sender } });
            Remove(message.sender);
            if (isOpen)
                Get<Fleets>().CreateFleet(message.sender);
        });
    }

    /// <summary>
    /// Needs a guild; the message handler and Step both check for one before they call.
    /// </summary>
    private void Add(uint sender)
    {
        var proposal = new FleetProposal { Group = Guild!.Address, sender = sender, timestamp = UtcNow.ToUnixTimeSeconds() };
        m_open.Add(proposal);
        Send(proposal);
    }

    private void Remove(uint sender)
    {
        if (m_open.Find(proposal => proposal.sender == sender) is not { } proposal)
            return;
        m_open.Remove(proposal);
        Send(new FleetProposalRemoved { removed = proposal });
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(1)))
            return;
        if (Guild is not { } guild)
        {
            m_open.Clear();
            return;
        }
        // The player's offer ends with a fleet; another member's once they have left the harbour or waited long enough.
        foreach (var proposal in m_open.ToArray())
        {
            var isOver = proposal.sender == PlayerId
                ? Get<Fleets>().HasMate
                : World.Find(proposal.sender) is not { Activity: CaptainActivity.Harbour } || HasCome(DateTimeOffset.FromUnixTimeSeconds(proposal.timestamp) + s_lifetime, s_lifetime);
            if (isOver)
                Remove(proposal.sender);
        }
        // MateOf returns the player's id for the player's own mate, so that captain drops out here
        // too.
        var candidates = guild.Members.Where(member => member.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(member.Id) && Get<Fleets>().MateOf(member) == 0
            && !m_open.Exists(proposal => proposal.sender == member.Id)).ToList();
        // With nobody free, a due answer waits: the player's offer stays open and the next check
        // tries again.
        if (candidates.Count == 0)
            return;
        var partner = candidates[Session.Random.Next(candidates.Count)];
        if (m_open.Exists(proposal => proposal.sender == PlayerId) && HasCome(m_answerAt, s_longestAnswer))
        {
            Remove(PlayerId);
            Get<Fleets>().CreateFleet(partner.Id);
        }
        else if (m_open.Count == 0 && !Get<Fleets>().HasMate && Session.Random.Next(400) == 0)
        {
            // The chance is 1 in 400 per check, so with free members about one offer comes in 400
            // seconds.
            Add(partner.Id);
        }
    }
}
