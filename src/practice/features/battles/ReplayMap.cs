using Zorth.Proto;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>A map on which a player watches a recorded battle: sends its messages at the frames at which they were recorded. A battle that isn't over can be simulated here meanwhile.</summary>
public sealed class ReplayMap : MapInstance
{
    /// <summary>The client's user id while it watches. No captain has it, so that players can watch battles that they fought in.</summary>
    private const uint WatcherId = 1;

    private readonly LoadMap m_map;
    private readonly ReplayRecording m_recording;

    /// <summary>The match to simulate and record here; null if the recording is complete, or somebody else adds to it.</summary>
    private readonly Match? m_match;
    private Session? m_session;

    /// <summary>Microseconds added to the map's age, so that its frames are those of the recording.</summary>
    private long m_ageOffset;
    private int m_nextMessage;
    private Proto.ArenaState? m_phase;

    private ReplayMap(PracticeServer server, ReplayRecording replay, LoadMap map, Match? running) : base(server, map.map_id) => (m_recording, m_map, m_match) = (replay, map, running);

    /// <param name="running">A match to simulate and record while the player watches; null if nothing is to be simulated.</param>
    public static ReplayMap Create(PracticeServer server, ReplayRecording replay, Match? running = null)
    {
        var map = Serializer.Parse<LoadMap>(replay.Map);
        map.self_client_id = WatcherId;
        return new ReplayMap(server, replay, map, running);
    }

    public override long AgeMicroseconds => base.AgeMicroseconds + m_ageOffset;

    public override LoadMap MakeLoadMap(Session session) => m_map;

    public override void Enter(Session session)
    {
        m_session = session;
        var first = m_recording.Messages.Count > 0 ? m_recording.Messages[0].Frame : 0;
        m_ageOffset = (first + 1L) * 1_000_000 / Frames.PerSecond - base.AgeMicroseconds;
        session.SendSelf(session.Get<Presence>().MakeSelf());
        SendUntil(first);
        session.Send(new ShowMap());
    }

    public override void Step()
    {
        if (m_session == null)
            return;
        while (m_match?.Frame < Frame)
        {
            m_match.Step();
            m_recording.Step();
        }
        SendUntil(Frame);
    }

    /// <summary>True once everything was shown but no results came: older replays end like this if the player had left the battle.</summary>
    public bool HasEndedWithoutResults =>
        m_match == null && m_nextMessage == m_recording.Messages.Count && m_phase is { state: not Proto.ArenaState.State.POST_BATTLE } last && Frame > last.end_frame_id;

    /// <summary>Sends all recorded messages up to a frame that weren't sent yet.</summary>
    private void SendUntil(uint frame)
    {
        for (; m_nextMessage < m_recording.Messages.Count && m_recording.Messages[m_nextMessage].Frame <= frame; m_nextMessage++)
        {
            var message = m_recording.Messages[m_nextMessage];
            if (message.IsPosition)
                m_session!.Link.RawSend(message.Opcode, message.Body, ChannelId.Physics);
            else if (Opcodes.TypeOf(message.Opcode) is { } type)
                SendMessage(Serializer.Parse(type, message.Body));
        }
    }

    private void SendMessage(object message)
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
