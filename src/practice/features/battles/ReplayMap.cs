using Zorth.Proto;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>Shows a replay to a player, who is in the battle's own time then. A match that still runs is fought while it is watched.</summary>
public sealed class ReplayMap : MapInstance
{
    /// <summary>Nobody in a battle has this number, also if the player has fought in it.</summary>
    private const uint Watcher = 1;

    private readonly LoadMap m_map;
    private readonly ReplayRecording m_film;
    private readonly Match? m_running;
    private Session? m_session;
    private long m_shift;
    private int m_next;
    private Proto.ArenaState? m_phase;

    private ReplayMap(PracticeServer server, ReplayRecording replay, LoadMap map, Match? running) : base(server, map.map_id) => (m_film, m_map, m_running) = (replay, map, running);

    public static ReplayMap Of(PracticeServer server, ReplayRecording replay, Match? running = null)
    {
        var map = Serializer.Parse<LoadMap>(replay.Map);
        map.self_client_id = Watcher;
        return new ReplayMap(server, replay, map, running);
    }

    public override long AgeMicroseconds => base.AgeMicroseconds + m_shift;

    public override LoadMap MakeLoadMap(Session session) => m_map;

    public override void Enter(Session session)
    {
        m_session = session;
        var first = m_film.Takes.Count > 0 ? m_film.Takes[0].Frame : 0;
        m_shift = (first + 1L) * 1_000_000 / Frames.PerSecond - base.AgeMicroseconds;
        session.SendSelf(session.Get<Presence>().MakeSelf());
        Show(first);
        session.Send(new ShowMap());
    }

    public override void Step()
    {
        if (m_session == null)
            return;
        while (m_running?.Frame < Frame)
        {
            m_running.Step();
            m_film.Step();
        }
        Show(Frame);
    }

    /// <summary>Nothing comes any more, not even the results: older replays end so if the player had left.</summary>
    public bool HasBrokenOff => m_running == null && m_next == m_film.Takes.Count && m_phase is { state: not Proto.ArenaState.State.POST_BATTLE } last && Frame > last.end_frame_id;

    private void Show(uint until)
    {
        for (; m_next < m_film.Takes.Count && m_film.Takes[m_next].Frame <= until; m_next++)
        {
            var take = m_film.Takes[m_next];
            if (take.IsPlace)
                m_session!.Link.RawSend(take.Opcode, take.Body, ChannelId.Physics);
            else if (Opcodes.TypeOf(take.Opcode) is { } type)
                Tell(Serializer.Parse(type, take.Body));
        }
    }

    private void Tell(object message)
    {
        m_phase = message as Proto.ArenaState ?? m_phase;
        m_session!.Send(message);
    }

    public override void Leave(Session session)
    {
        m_session = null;
        Server.Remove(this);
    }
}
