/*
 * Checks how server time, frames and seconds turn into one another, with a fake clock in place of
 * a connection. SyncedTime finds its connection in a static property, so the constructor puts the
 * fake there and Dispose gives back what stood there before. The tests set the fake's fields and
 * compare counts of microseconds, at 30 frames to the second.
 */
namespace Zorth.Client.Tests;

public sealed class TimeTests : IDisposable
{
    private sealed class Clock : IConnectionClock
    {
        public long Local, Delta, Created;

        public long ConnectionLocalClock => Local;
        /// <summary>
        /// Lies 5 behind Local, so a test can tell which of the two clocks was read.
        /// </summary>
        public long FrameFixedConnectionLocalClock => Local - 5;
        public long LocalToRemote(long localClock) => localClock + Delta;
        public long ConnectionClockToInstanceClock(long remoteClock) => remoteClock - Created;
        /// <summary>
        /// Widening to ulong before the multiplication keeps large frame numbers from overflowing
        /// 32 bits; the division then cuts, so frame 1 starts at 33,333.
        /// </summary>
        public Frame MakeFrame(uint frame) => new(frame, SyncedTime.FromRemoteClock(Created + (long)((ulong)frame * 1_000_000 / 30)));
    }

    private readonly Clock m_clock = new();
    /// <summary>
    /// Field initializers run before the constructor's body, so this still sees the old connection.
    /// </summary>
    private readonly IConnectionClock? m_before = SyncedTime.Connection;

    public TimeTests() => SyncedTime.Connection = m_clock;

    public void Dispose() => SyncedTime.Connection = m_before;

    [Fact]
    public void WithoutAConnectionEveryTimeIs0()
    {
        SyncedTime.Connection = null;
        Assert.Equal(0, SyncedTime.Now.RemoteConnectionClock);
        Assert.Equal(0, SyncedTime.FrameFixedNow.RemoteConnectionClock);
        var time = SyncedTime.FromRemoteClock(5_000_000);
        Assert.Equal(0, time.SecondsWrapped);
        Assert.Equal("0", time.ToString());
        // A frame has no neutral value here, so asking for one throws where the other members give
        // 0.
        Assert.Throws<InvalidOperationException>(() => time.Frame);
    }

    [Fact]
    public void NowIsTheServersClock()
    {
        (m_clock.Local, m_clock.Delta) = (1000, 500);
        Assert.Equal(1500, SyncedTime.Now.RemoteConnectionClock);
        Assert.Equal(1495, SyncedTime.FrameFixedNow.RemoteConnectionClock);
    }

    [Fact]
    public void ArithmeticTruncates()
    {
        var time = SyncedTime.FromRemoteClock(1_000_000);
        Assert.Equal(1_033_333, time.PlusFrames(1).RemoteConnectionClock);
        // Three frames are exactly 100,000. Adding 33,333 three times would give 99,999, so the
        // product must be formed before the division.
        Assert.Equal(1_100_000, time.PlusFrames(3).RemoteConnectionClock);
        Assert.Equal(966_667, time.PlusFrames(-1).RemoteConnectionClock);
        Assert.Equal(1_500_000, (time + 0.5f).RemoteConnectionClock);
        Assert.Equal(500_000, (time - 0.5f).RemoteConnectionClock);
        // 15 ticks are 1.5 microseconds, of which one counts.
        Assert.Equal(1_000_001, (time + TimeSpan.FromTicks(15)).RemoteConnectionClock);
        Assert.Equal(0.033333f, time.PlusFrames(1) - time, 6);
        Assert.True(time < time.PlusFrames(1) && time == SyncedTime.FromRemoteClock(1_000_000));
    }

    [Fact]
    public void SecondsCountFromTheInstancesStart()
    {
        m_clock.Created = 7_000_000;
        SyncedTime At(long instanceClock) => SyncedTime.FromRemoteClock(7_000_000 + instanceClock);
        // Seconds wrap after a day of 86,400, which leaves one microsecond; times before the start
        // stay negative.
        Assert.Equal(1e-6f, At(86_400_000_001).SecondsWrapped, 1e-9f);
        Assert.Equal(-1, At(-1_000_000).SecondsWrapped);
        Assert.Equal("1", At(1_999_999).ToString());
    }

    /// <summary>
    /// A frame number is cut, not rounded: 1,033,333 × 30 / 1,000,000 is just below 31 and gives
    /// 30. One second before the start is frame -30, which as a uint is 0xFFFFFFE2.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1_000_000, 30)]
    [InlineData(1_033_333, 30)]
    [InlineData(1_033_334, 31)]
    [InlineData(-1_000_000, 0xFFFFFFE2)]
    public void ATimeLiesInAFrame(long instanceClock, uint frame)
    {
        m_clock.Created = 2_000_000;
        Assert.Equal(frame, SyncedTime.FromRemoteClock(2_000_000 + instanceClock).Frame.Id);
    }

    [Fact]
    public void FramesAreCountedIn32Bits()
    {
        var frame = m_clock.MakeFrame(30);
        Assert.Equal(1_000_000, frame.Time.RemoteConnectionClock);
        // 0.7f lies slightly below 0.7, and the result must still be 21, not 20.
        Assert.Equal(21, Frame.SecondsToFrames(0.7f));
        Assert.Equal((51u, 1_700_000), (frame.AddSeconds(0.7f).Id, frame.AddSeconds(0.7f).Time.RemoteConnectionClock));
        // uint.MaxValue - 1 stands for -2, so the difference to frame 1 is -3 across the wrap.
        Assert.Equal(-3, m_clock.MakeFrame(uint.MaxValue - 1) - m_clock.MakeFrame(1));
        Assert.Equal(-1f, Frame.FramesToSeconds(uint.MaxValue - 29), 5);
        // A day has 2,592,000 frames; the 30 beyond it make one second.
        Assert.Equal(1, Frame.FramesToSecondsWrapped(2_592_030), 5);
    }
}
