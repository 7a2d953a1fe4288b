/*
 * Replaces the system clock with a tick counter that Advance moves, so code that takes a
 * TimeProvider runs in simulated time. Timers wait in a list; Advance repeatedly picks the one due
 * first, sets the counter to its due time and runs its callback on the calling thread. The UTC
 * time is a start date plus the counter, so SetAhead can shift the date without making a timer
 * due.
 */
namespace Zorth.Engine;

/// <summary>A simulated clock that moves only when <see cref="Advance(TimeSpan)"/> is called, for tests and sessions without a window.</summary>
public sealed class MadeUpTime(DateTimeOffset? start = null) : TimeProvider
{
    private DateTimeOffset m_start = start ?? new DateTimeOffset(2026, 6, 1, 12, 0, 0, TimeSpan.Zero);
    private long m_ticks;
    private readonly List<MadeUpTimer> m_timers = [];

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public override long GetTimestamp() => Interlocked.Read(ref m_ticks);

    public override DateTimeOffset GetUtcNow() => m_start.AddTicks(GetTimestamp());

    /// <summary>Moves only the date and time of day, as after a sleep of the machine: timers and time stamps don't notice it.</summary>
    public void SetAhead(TimeSpan by) => m_start += by;

    public void Advance(double seconds) => Advance(TimeSpan.FromSeconds(seconds));

    public void Advance(TimeSpan by)
    {
        var to = GetTimestamp() + by.Ticks;
        // Each round searches the list anew, since a callback may add, change or dispose of
        // timers. A timer first due at 2 seconds with a period of 2, advanced from 0 to 5, fires
        // at 2 and 4.
        while (true)
        {
            MadeUpTimer? next;
            lock (m_timers)
                next = m_timers.Where(t => t.At <= to).MinBy(t => t.At);
            if (next == null)
                break;
            // A timer that is already overdue must not turn the clock back.
            Interlocked.Exchange(ref m_ticks, Math.Max(next.At, GetTimestamp()));
            next.Fire();
        }
        Interlocked.Exchange(ref m_ticks, to);
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new MadeUpTimer(this, callback, state);
        timer.Change(dueTime, period);
        lock (m_timers)
            m_timers.Add(timer);
        return timer;
    }

    private sealed class MadeUpTimer(MadeUpTime owner, TimerCallback callback, object? state) : ITimer
    {
        private long m_period = -1;

        /// <summary>
        /// The tick at which the timer is due; long.MaxValue while it is idle.
        /// </summary>
        public long At = long.MaxValue;

        public void Fire()
        {
            // Set before the callback runs, so that a Change made in there isn't overwritten. A
            // period of zero fires once.
            At = m_period > 0 ? At + m_period : long.MaxValue;
            callback(state);
        }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            m_period = period == Timeout.InfiniteTimeSpan ? -1 : period.Ticks;
            At = dueTime == Timeout.InfiniteTimeSpan ? long.MaxValue : owner.GetTimestamp() + dueTime.Ticks;
            return true;
        }

        public void Dispose()
        {
            lock (owner.m_timers)
                owner.m_timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
