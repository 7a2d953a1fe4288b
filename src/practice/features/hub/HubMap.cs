using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The harbour as one player sees it, made anew for each visit.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    /// <summary>Smaller differences of the clock are ignored, since systems correct their clocks now and then.</summary>
    private static readonly TimeSpan s_clockTolerance = TimeSpan.FromSeconds(2);

    /// <summary>The time of day at which frame 0 was.</summary>
    private DateTimeOffset? m_frameZeroAt;

    /// <summary>The time by which frames were moved forward, after the machine has slept.</summary>
    private TimeSpan m_skippedTime;

    /// <summary>Microseconds since frame 0, with the time that was skipped.</summary>
    public override long AgeMicroseconds => base.AgeMicroseconds + (long)m_skippedTime.TotalMicroseconds;

    /// <summary>
    /// Checks whether the machine's clock has jumped, because the machine slept or the clock was set, and returns true if so. After a jump forward, the
    /// frames skip the same time; after a jump back, they go on as before.
    /// </summary>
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

    /// <summary>Shows the map, after everything else was sent, since many of the harbour's screens decide at this moment what they show.</summary>
    public override void Show(Session session) => session.Send(new ShowMap());
}
