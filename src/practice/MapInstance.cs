namespace Zorth.Practice;

/// <summary>Base class of a running map: the harbour, a battle or a replay.</summary>
public abstract class MapInstance(PracticeServer server, uint mapId)
{
    private readonly long m_start = server.Clock.GetTimestamp();

    public PracticeServer Server { get; } = server;

    public uint MapId { get; } = mapId;

    /// <summary>Microseconds since frame 0. They start at one second, so that a client whose clock is a little behind never counts below frame 0.</summary>
    public virtual long AgeMicroseconds => 1_000_000 + (long)Server.Clock.GetElapsedTime(m_start).TotalMicroseconds;

    /// <summary>The current frame of the map.</summary>
    public uint Frame => (uint)(AgeMicroseconds * Frames.PerSecond / 1_000_000);

    /// <summary>Makes the message that has the client load this map.</summary>
    public abstract Proto.LoadMap MakeLoadMap(Session session);

    /// <summary>Called when the client has loaded the map, before any feature sends its state.</summary>
    public virtual void Enter(Session session) { }

    /// <summary>Called when all features have sent their state, so that the client can show the map.</summary>
    public virtual void Show(Session session) { }

    /// <summary>Called when the player leaves the map.</summary>
    public virtual void Leave(Session session) { }

    /// <summary>Advances the map to <see cref="Frame"/>; called about once a frame.</summary>
    public virtual void Step() { }
}
