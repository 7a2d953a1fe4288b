using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The harbour: the player alone among its ships.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    /// <summary>Clocks are put right by less.</summary>
    private static readonly TimeSpan s_slack = TimeSpan.FromSeconds(2);

    /// <summary>When frame 0 was, by the calendar.</summary>
    private DateTimeOffset? m_zero;
    private TimeSpan m_slept;

    public override long AgeMicroseconds => base.AgeMicroseconds + (long)m_slept.TotalMicroseconds;

    /// <summary>True if the machine has slept, or its clock was set: after a sleep the frames, which stood still, have caught up with the calendar.</summary>
    internal bool FollowClock()
    {
        var zero = Server.Clock.GetUtcNow() - TimeSpan.FromMicroseconds(AgeMicroseconds);
        var behind = zero - (m_zero ??= zero);
        if (behind.Duration() < s_slack)
            return false;
        // Where the clock was set back, the account's moments go with it.
        if (behind < TimeSpan.Zero)
            m_zero += behind;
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

    /// <summary>Much in the harbour decides at this moment what it shows.</summary>
    public override void Show(Session session) => session.Send(new ShowMap());
}
