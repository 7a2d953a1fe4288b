/*
 * Drives SoundDevice against a fake sound library that counts what is asked of it. Most tests call
 * Step themselves through Run and add up the waiting times it returns, so an hour passes without
 * sleeping. The last test uses the device's real thread, because it is about a library that hangs
 * while closing. SoundDevice.IsOpen is static, so Dispose shuts the device after each test.
 */
namespace Zorth.Engine.Tests;

public sealed class SoundDeviceTests : IDisposable
{
    /// <summary>A sound library with one device, which buffers two blocks like the real one and plays as fast as it is asked.</summary>
    private sealed class FakeLibrary : ISoundLibrary
    {
        /// <summary>
        /// Length of a block in frames, and how many of at most two blocks are waiting to be
        /// played.
        /// </summary>
        private int m_length, m_filled;
        private bool m_plays;

        /// <summary>The number of frames that the device takes at once.</summary>
        public int Period = 441;

        public bool HasDevice = true, HasStopped, IsOpenedTwice;
        public int Tries, Openings, Closings, Blocks, Gaps;

        /// <summary>Set while closing comes back.</summary>
        public readonly ManualResetEventSlim ComesBack = new(true);

        public int Length => m_length;

        public bool Open()
        {
            Tries++;
            // Compared before the new opening is counted: a difference means that an earlier
            // device is still open. Once set, the flag stays.
            IsOpenedTwice |= Openings != Closings;
            if (HasDevice)
                Openings++;
            return HasDevice;
        }

        public void Load(int frames) => (m_length, m_filled, m_plays) = (Math.Max(frames, Period), 0, false);

        public void Play() => m_plays = true;

        /// <summary>
        /// Asking has an effect: while the device plays, each question uses up one block. That is
        /// how time passes here. A stopped device keeps its blocks and soon takes no more.
        /// </summary>
        public bool TakesBlock
        {
            get
            {
                if (m_plays && !HasStopped)
                    m_filled = Math.Max(0, m_filled - 1);
                return m_filled < 2;
            }
        }

        public void Write(float[] samples)
        {
            var frames = samples.Length / 2;
            // A block that is too long or comes too early is dropped without being counted, so Run
            // returns 0 if nothing else arrives.
            if (frames > m_length || m_filled == 2)
                return;
            m_filled++;
            Blocks++;
            // A block shorter than the buffer leaves the rest of it silent, which would be heard
            // as a gap once the device plays.
            if (m_plays && frames < m_length)
                Gaps++;
        }

        public void Close()
        {
            ComesBack.Wait();
            Closings++;
        }
    }

    private readonly FakeLibrary m_library = new();
    private readonly SoundDevice m_device;

    public SoundDeviceTests() => m_device = new SoundDevice(m_library);

    public void Dispose() => m_device.Shut();

    /// <summary>Does what the device's thread does in so many seconds, and returns how many blocks were taken.</summary>
    private int Run(double seconds)
    {
        // Step returns the milliseconds until it wants to be called again. At least one is counted
        // each time, or a Step that returns 0 would keep the loop from ending.
        var before = m_library.Blocks;
        for (var left = seconds * 1000; left > 0;)
            left -= Math.Max(1, m_device.Step());
        return m_library.Blocks - before;
    }

    [Theory]
    [InlineData(441)]
    [InlineData(2205)]
    [InlineData(44100)]
    public void BlocksAreFilledWholeHoweverMuchTheDeviceTakesAtOnce(int period)
    {
        m_library.Period = period;
        Assert.NotEqual(0, Run(1));
        Assert.Equal(0, m_library.Gaps);
        // The buffer may exceed the period by 13 percent at most, with 2048 frames allowed in any
        // case: 441 may give up to 2048, and 44100 up to 49833.
        Assert.InRange(m_library.Length, period, Math.Max(2048, period * 1.13));
    }

    [Fact]
    public void ADeviceThatComesLaterIsFoundAndItsLackLoggedOnce()
    {
        var logged = new List<string>();
        void Keep(LogLevel level, string text) => logged.Add(text);
        Log.Written += Keep;
        m_library.HasDevice = false;
        // An hour with 60 to 65 tries is about one a minute, with a few quicker ones at first.
        Assert.Equal(0, Run(3600));
        Log.Written -= Keep;
        Assert.Single(logged);
        // Each may cost a file handle, and yet a device that comes is heard within a minute.
        Assert.InRange(m_library.Tries, 60, 65);
        Assert.False(SoundDevice.IsOpen);
        m_library.HasDevice = true;
        Assert.NotEqual(0, Run(5));
        Assert.True(SoundDevice.IsOpen);

        // One that is gone for a moment only is looked for as often as at first.
        (m_library.HasDevice, m_library.HasStopped, m_library.Tries) = (false, true, 0);
        // Two tries in ten seconds are far more than one a minute: the success before must have
        // set the waiting time back.
        Run(10);
        Assert.Equal(2, m_library.Tries);
    }

    [Fact]
    public void ADeviceThatPausesGoesOnAndOneThatHasStoppedIsOpenedAnew()
    {
        Run(1);
        m_library.HasStopped = true;
        // Three seconds of standstill must be borne without closing, six seconds below must not.
        // The limit lies between them.
        Run(3);
        m_library.HasStopped = false;
        Assert.NotEqual(0, Run(1));
        Assert.Equal(0, m_library.Closings);

        m_library.HasStopped = true;
        Run(6);
        m_library.HasStopped = false;
        Assert.NotEqual(0, Run(1));
        Assert.Equal((2, 1), (m_library.Openings, m_library.Closings));
    }

    [Fact]
    public void NobodyWaitsForALibraryThatHangsButTheNextDevice()
    {
        m_library.ComesBack.Reset();
        m_device.Open();
        Assert.True(SpinWait.SpinUntil(() => SoundDevice.IsOpen, 60_000));
        // Closing runs in a task, so that a Close that waits for the hanging library fails the
        // test after a minute and doesn't block it for good.
        var closing = Task.Run(m_device.Close, TestContext.Current.CancellationToken);
        Assert.True(closing.Wait(60_000, TestContext.Current.CancellationToken), "Closing waits for the library");

        var next = new SoundDevice(m_library);
        next.Open();
        // Gives the next device time to open too early, while the first still hangs in Close.
        // IsOpenedTwice would record it.
        Thread.Sleep(50);
        m_library.ComesBack.Set();
        Assert.True(SpinWait.SpinUntil(() => SoundDevice.IsOpen, 60_000));
        next.Close();
        Assert.True(SpinWait.SpinUntil(() => m_library.Closings == 2, 60_000));
        Assert.False(m_library.IsOpenedTwice);
    }
}
