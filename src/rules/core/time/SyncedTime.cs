using System.Globalization;

namespace Zorth;

/// <summary>
/// A point in time on the server's clock, in microseconds. Both ends number their frames from it,
/// so the order of the roundings below is part of what they agree on.
/// </summary>
public readonly struct SyncedTime : IEquatable<SyncedTime>, IComparable<SyncedTime>
{
    public static readonly long TicksPerMicrosecond = 10;

    private const long MicrosecondsPerDay = 86_400_000_000;

    public readonly long RemoteConnectionClock;

    private SyncedTime(long remoteConnectionClock) => RemoteConnectionClock = remoteConnectionClock;

    /// <summary>The clocks of the realtime connection; set by the connection as long as there is one.</summary>
    public static IConnectionClock? Connection { get; set; }

    public static SyncedTime Now => Connection is { } clock ? FromLocalClock(clock.ConnectionLocalClock) : default;

    /// <summary>The time at which the current rendered frame began: all code of one frame gets the same.</summary>
    public static SyncedTime FrameFixedNow => Connection is { } clock ? FromLocalClock(clock.FrameFixedConnectionLocalClock) : default;

    public static SyncedTime FromRemoteClock(long microseconds) => new(microseconds);

    internal static SyncedTime FromLocalClock(long microseconds) => new(RequiredConnection.LocalToRemote(microseconds));

    private static IConnectionClock RequiredConnection =>
        Connection ?? throw new InvalidOperationException("There is no realtime connection to take the time from");

    private long Microseconds => Connection?.ConnectionClockToInstanceClock(RemoteConnectionClock) ?? 0;

    private float Seconds => Microseconds / 1_000_000;

    /// <summary>Seconds since the instance's frame 0, starting anew each day so that a float still tells milliseconds.</summary>
    public float SecondsWrapped => (float)(Microseconds % MicrosecondsPerDay) / 1_000_000f;

    /// <summary>The simulation frame that contains this time.</summary>
    public Frame Frame
    {
        get
        {
            // By way of int: a time before frame 0 keeps its bits, where a direct cast would give 0.
            var frame = (float)Microseconds * 1e-6f * Frames.PerSecond;
            return RequiredConnection.MakeFrame((uint)(int)frame);
        }
    }

    public SyncedTime PlusFrames(int frames) => new(RemoteConnectionClock + (long)frames * 1_000_000 / Frames.PerSecond);

    public static SyncedTime operator +(SyncedTime time, float seconds) => new(time.RemoteConnectionClock + (long)(seconds * 1_000_000f));
    public static SyncedTime operator -(SyncedTime time, float seconds) => new(time.RemoteConnectionClock - (long)(seconds * 1_000_000f));
    public static SyncedTime operator +(SyncedTime time, TimeSpan duration) => new(time.RemoteConnectionClock + duration.Ticks / TicksPerMicrosecond);
    public static SyncedTime operator -(SyncedTime time, TimeSpan duration) => new(time.RemoteConnectionClock - duration.Ticks / TicksPerMicrosecond);

    /// <summary>Seconds from the second time to the first.</summary>
    public static float operator -(SyncedTime a, SyncedTime b) => (float)(a.RemoteConnectionClock - b.RemoteConnectionClock) / 1_000_000f;

    public static bool operator ==(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock == b.RemoteConnectionClock;
    public static bool operator !=(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock != b.RemoteConnectionClock;
    public static bool operator <(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock < b.RemoteConnectionClock;
    public static bool operator >(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock > b.RemoteConnectionClock;
    public static bool operator <=(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock <= b.RemoteConnectionClock;
    public static bool operator >=(SyncedTime a, SyncedTime b) => a.RemoteConnectionClock >= b.RemoteConnectionClock;

    public bool Equals(SyncedTime other) => this == other;

    public override bool Equals(object? obj) => obj is SyncedTime other && this == other;

    public override int GetHashCode() => RemoteConnectionClock.GetHashCode();

    public int CompareTo(SyncedTime other) => RemoteConnectionClock.CompareTo(other.RemoteConnectionClock);

    /// <summary>Whole seconds since the instance's frame 0.</summary>
    public override string ToString() => Seconds.ToString(CultureInfo.InvariantCulture);
}
