using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The harbour's map, one for each player.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    /// <summary>Smaller differences of the clock are ignored, since systems correct their clocks now and then.</summary>
    private static readonly TimeSpan s_clockTolerance = TimeSpan.FromSeconds(2);

    /// <summary>The time of day at which frame 0 was.</summary>
    private DateTimeOffset? m_frameZeroAt;

    /// <summary>The time by which frames were moved forward, after the machine has slept.</summary>
    private TimeSpan m_skippedTime;

    public override long AgeMicroseconds => base.AgeMicroseconds + (long)m_skippedTime.TotalMicroseconds;

    /// <summary>Moves the frames forward to the time of day if the machine has slept, during which they stand still, or its clock was set. Returns whether anything has changed.</summary>
    internal bool AdjustToClock()
    {
        var frameZero = Server.Clock.GetUtcNow() - TimeSpan.FromMicroseconds(AgeMicroseconds);
        var difference = frameZero - (m_frameZeroAt ??= frameZero);
        if (difference.Duration() < s_clockTolerance)
            return false;
        // If the clock was set back, the account's times are moved back too, so the frames stay right.
        if (difference < TimeSpan.Zero)
            m_frameZeroAt += difference;
        else
            m_skippedTime += difference;
        return true;
    }

    public override LoadMap MakeLoadMap(Session session)
    {
        var map = new LoadMap { map_id = MapId, self_client_id = session.Account.Get<ProfileState>().UserId };
        SeaMap.SetWaves(map, MapFiles.Load("harbour"));
        return map;
    }

    public override void Enter(Session session) { }

    /// <summary>Shows the map, after everything else was sent, since many of the harbour's screens decide at this moment what they show.</summary>
    public override void Show(Session session) => session.Send(new ShowMap());
}
