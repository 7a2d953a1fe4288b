using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Puts the player into the queue, and starts a battle with bots a few seconds later.</summary>
[HubOrder(HubStep.Matchmaking)]
public sealed class Matchmaking : Feature
{
    private const float WaitSeconds = 3;

    private uint m_nextStatsAt;
    private uint? m_eventId;
    private uint m_lastMapId;

    /// <summary>The frame in which the player's battle starts; null outside the queue.</summary>
    private uint? StartsAt
    {
        get;
        set => Session.IsQueued = (field = value) != null;
    }

    protected internal override void Start()
    {
        On<JoinMatchmaking>(Join);
        On<CancelMatchmaking>(_ => Cancel());
        On<DebugForceStartMatches>(_ => StartsAt = StartsAt == null ? null : Session.Frame);
    }

    private void Join(JoinMatchmaking message)
    {
        m_eventId = message.event_idSpecified ? message.event_id : null;
        if (Session.Map == null || m_eventId is { } id && (Get<Events>().RulesOf(id) == null || !Get<Weekend>().CanFight(id)))
        {
            Send(new MatchmakingCanceled());
            return;
        }
        if (AreLeaguesApart)
        {
            Send(new MatchmakingCanceled());
            Get<Fleets>().SendLeagueCheck();
            return;
        }
        StartsAt = Session.FrameIn(WaitSeconds);
        (Session.Map as BattleMap)?.MarkResultRead();
        Get<Fleets>().OnQueueJoined(m_eventId);
        SendStats(WaitSeconds);
    }

    /// <summary>True if the player's mate is in a league too far away to fight ranked battles together.</summary>
    private bool AreLeaguesApart => m_eventId == null && !Get<Fleets>().MayFightRanked;

    private void SendStats(float wait)
    {
        Send(new MatchmakingStats { players_in_queue = (uint)Session.Random.Next(20, 200), average_wait_time = wait });
        m_nextStatsAt = Session.FrameIn(1);
    }

    // The client also sends this when the queue's screen closes because the battle begins. There is nothing to cancel then.
    private void Cancel()
    {
        if (StartsAt == null)
            return;
        StartsAt = null;
        Get<Fleets>().OnQueueLeft();
        Send(new MatchmakingCanceled());
    }

    protected internal override void LeaveMap(MapInstance map) => StartsAt = null;

    protected internal override void Step()
    {
        if (StartsAt is not { } start)
            return;
        // A mate may have joined the player since.
        if (AreLeaguesApart)
        {
            Cancel();
            Get<Fleets>().SendLeagueCheck();
            return;
        }
        if (Session.Frame < start)
        {
            if (Session.Frame >= m_nextStatsAt)
                SendStats((start - Session.Frame) * Frame.FrameLength);
            return;
        }
        // An event may have ended while the player was in the queue.
        if ((m_eventId is { } id ? Get<Events>().RulesOf(id) : BattleRules.Ranked) is not { } rules || m_eventId is { } entered && !Get<Weekend>().CanFight(entered))
        {
            Cancel();
            return;
        }
        StartsAt = null;
        var map = ChooseMap(rules);
        if (rules.retain_capture)
            rules.capture_threshold = BattleRules.PointControl(MapFiles.Load(map.FileName)!.Rings.Length).capture_threshold;
        BattleRules.LimitTime(rules, Server.Options.MaxBattleSeconds);
        rules.ship_select &= PlayerFitting.OfArmedShips(Session).Count > 1;
        var battle = new BattleMap(Session, map, rules, m_eventId);
        Session.MoveToMap(battle);
        Server.Add(battle);
    }

    /// <summary>Draws a map for the mode, but not the last one again.</summary>
    private MapRow ChooseMap(ArenaRules rules)
    {
        var maps = Get<Events>().MapsFor(rules);
        var others = maps.Where(row => row.ID != m_lastMapId).ToList();
        var map = others.Count == 0 ? maps[0] : others[Session.Random.Next(others.Count)];
        m_lastMapId = map.ID;
        return map;
    }
}
