namespace Zorth.Practice;

/// <summary>A map with players in it: the harbour, a battle.</summary>
public abstract class MapInstance(PracticeServer server, uint mapId)
{
    private readonly long m_start = server.Clock.GetTimestamp();

    public PracticeServer Server { get; } = server;

    public uint MapId { get; } = mapId;

    /// <summary>Microseconds since frame 0. It lies a moment back, so that no clock that is off a little counts below it.</summary>
    public virtual long Age => 1_000_000 + (long)Server.Clock.GetElapsedTime(m_start).TotalMicroseconds;

    public uint Frame => (uint)(Age * Frames.PerSecond / 1_000_000);

    public abstract Proto.LoadMap MakeLoadMap(Session session);

    /// <summary>The client has loaded the map.</summary>
    public abstract void Enter(Session session);

    /// <summary>All features have told what they know.</summary>
    public virtual void Show(Session session) { }

    public virtual void Leave(Session session) { }

    /// <summary>Goes on to <see cref="Frame"/>; called at least once a frame while the server runs on time.</summary>
    public virtual void Step() { }
}
