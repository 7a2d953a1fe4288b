using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The harbour's map, one for each player.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    /// <summary>Differences that are ignored: systems set their clocks right by as much.</summary>
    private static readonly TimeSpan s_slack = TimeSpan.FromSeconds(2);

    /// <summary>The time of day at which frame 0 was.</summary>
    private DateTimeOffset? m_frameZeroAt;
    private TimeSpan m_slept;

    public override long AgeMicroseconds => base.AgeMicroseconds + (long)m_slept.TotalMicroseconds;

    /// <summary>Catches up with the time of day if the machine has slept or its clock was set, and returns whether it has: while it sleeps, frames stand still.</summary>
    internal bool AdjustToClock()
    {
        var zero = Server.Clock.GetUtcNow() - TimeSpan.FromMicroseconds(AgeMicroseconds);
        var behind = zero - (m_frameZeroAt ??= zero);
        if (behind.Duration() < s_slack)
            return false;
        // Where the clock was set back, the account's moments go with it.
        if (behind < TimeSpan.Zero)
            m_frameZeroAt += behind;
        else
            m_slept += behind;
        return true;
    }

    public override LoadMap MakeLoadMap(Session session)
    {
        var map = new LoadMap { map_id = MapId, self_client_id = session.Account.Get<ProfileState>().UserId };
        SeaMap.SetWaves(map, MapFiles.Load("harbour"));
        return map;
    }

    public override void Enter(Session session) { }

    /// <summary>Shows the map, after all else was sent: many of the harbour's screens decide at this moment what they show.</summary>
    public override void Show(Session session) => session.Send(new ShowMap());
}
