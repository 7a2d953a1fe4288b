namespace Zorth;

/// <summary>The clocks of the one realtime connection, in microseconds. They are read from several threads.</summary>
public interface IConnectionClock
{
    long ConnectionLocalClock { get; }

    /// <summary>The local clock as it was when the current rendered frame began.</summary>
    long FrameFixedConnectionLocalClock { get; }

    /// <summary>The estimate of the server's connection clock for a value of the local one.</summary>
    long LocalToRemote(long localClock);

    /// <summary>A value of the server's connection clock counted from frame 0 of the current map instance.</summary>
    long ConnectionClockToInstanceClock(long remoteClock);

    Frame MakeFrame(uint frame);
}
