using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Calls for a mate in the guild: the player's, which somebody takes up, and the captains' own.</summary>
public sealed class FleetProposals : Feature
{
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(6);

    private readonly List<FleetProposal> m_open = [];
    private DateTimeOffset m_lookAt, m_answerAt;

    private uint Me => Account.Get<ProfileState>().UserId;

    private Guild? Guild => World.Guilds.PlayersGuild;

    public IReadOnlyList<FleetProposal> Open => m_open;

    protected internal override void Start()
    {
        On<SendFleetProposal>(_ =>
        {
            if (Guild == null || m_open.Exists(call => call.sender == Me))
                return;
            m_answerAt = UtcNow.AddSeconds(Session.Random.Next(6, 25));
            Add(Me);
        });
        On<CancelFleetProposal>(_ => Remove(Me));
        On<AcceptFleetProposal>(message =>
        {
            var call = m_open.Find(call => call.sender == message.sender && call.sender != Me);
            var isThere = call != null && World.Find(call.sender) is { Activity: CaptainActivity.Harbour };
            Send(new AcceptFleetProposalResult { ok = isThere, proposal = call ?? new FleetProposal { Group = Guild?.Address ?? 0, sender = message.sender } });
            Remove(message.sender);
            if (isThere)
                Get<Fleets>().SailWith(message.sender);
        });
    }

    private void Add(uint sender)
    {
        var call = new FleetProposal { Group = Guild!.Address, sender = sender, timestamp = UtcNow.ToUnixTimeSeconds() };
        m_open.Add(call);
        Send(call);
    }

    private void Remove(uint sender)
    {
        if (m_open.Find(call => call.sender == sender) is not { } call)
            return;
        m_open.Remove(call);
        Send(new FleetProposalRemoved { removed = call });
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour)
            return;
        m_lookAt = UtcNow.AddSeconds(1);
        if (Guild is not { } guild)
        {
            m_open.Clear();
            return;
        }
        // Who sails with somebody, is away or has waited long enough calls no more.
        foreach (var call in m_open.ToArray())
        {
            var isOver = call.sender == Me
                ? Get<Fleets>().HasMate
                : World.Find(call.sender) is not { Activity: CaptainActivity.Harbour } || UtcNow.ToUnixTimeSeconds() - call.timestamp > s_patience.TotalSeconds;
            if (isOver)
                Remove(call.sender);
        }
        var idle = guild.Members.Where(mate => mate.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(mate.Id) && Get<Fleets>().MateOf(mate) == 0
            && !m_open.Exists(call => call.sender == mate.Id)).ToList();
        if (idle.Count == 0)
            return;
        var someone = idle[Session.Random.Next(idle.Count)];
        if (m_open.Exists(call => call.sender == Me) && UtcNow >= m_answerAt)
        {
            Remove(Me);
            Get<Fleets>().SailWith(someone.Id);
        }
        else if (m_open.Count == 0 && !Get<Fleets>().HasMate && Session.Random.Next(400) == 0)
        {
            Add(someone.Id);
        }
    }
}
