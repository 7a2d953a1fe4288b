namespace Zorth.Engine;

/// <summary>
/// The machine's sound output. It plays what the <see cref="Mixer"/> renders, waits for a device if there is none, and opens it anew when it has stopped.
/// Only its own thread calls the library, and nobody waits for that thread: closing a device whose sound server has ended may never come back.
/// </summary>
internal sealed class SoundDevice(ISoundLibrary library)
{
    /// <summary>
    /// The fewest frames in a block. Two are buffered, so that short delays, as by garbage collection, aren't heard. Headphones that are switched on during
    /// the game may take a little more at once than the device before them.
    /// </summary>
    private const int ShortestBlock = 1764;

    private const int LongestBlock = 4 * Synth.Rate;

    /// <summary>How long to wait, in milliseconds, before asking again whether a block has been played.</summary>
    private const int BlockWait = 4;

    /// <summary>
    /// How long to wait, in milliseconds, before looking for a device again. The wait doubles from try to try: on a Linux machine without a sound server each
    /// leaves a file handle open, of which a program has only some thousands.
    /// </summary>
    private const int ShortestDeviceWait = 4000, LongestDeviceWait = 60_000;

    /// <summary>After so many checks without a played block, some 5 s, the device counts as stopped. One that only pauses is closed too, but then closing comes back as soon as it goes on.</summary>
    private const int MostIdleChecks = 5000 / BlockWait;

    private static Thread? s_thread;
    private static volatile bool s_isOpen;

    [ThreadStatic]
    private static bool s_isOwnThread;

    private readonly ManualResetEvent m_closing = new(false);
    private float[] m_block = [];
    private int m_idleChecks, m_deviceWait = ShortestDeviceWait;
    private string? m_lastLogged;

    /// <summary>Whether a device plays what is mixed. If not, the game's thread mixes, so that sounds and music keep their time.</summary>
    public static bool IsOpen => s_isOpen;

    /// <summary>The length of a block in seconds.</summary>
    public static double BlockSeconds { get; private set; }

    /// <summary>Whether the current thread is a sound device's. It tries out what the library can do and logs itself what came of it.</summary>
    public static bool IsOwnThread => s_isOwnThread;

    public void Open()
    {
        // The library has only one device: a new thread waits until the last one has closed it.
        var last = s_thread;
        s_thread = new Thread(() => Run(last)) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.Highest };
        s_thread.Start();
    }

    private void Run(Thread? last)
    {
        last?.Join();
        s_isOwnThread = true;
        while (!m_closing.WaitOne(Step()))
        {
        }
        Shut();
    }

    /// <summary>Does the next thing that is due, and returns for how many milliseconds there is nothing else to do.</summary>
    internal int Step()
    {
        if (!s_isOpen && !TryStart())
        {
            var wait = m_deviceWait;
            m_deviceWait = Math.Min(2 * wait, LongestDeviceWait);
            return wait;
        }
        if (library.TakesBlock)
        {
            try { Mixer.Render(m_block); }
            catch (Exception e) { Log.Exception(e, "Sound"); }
            library.Write(m_block);
            m_idleChecks = 0;
            return 0;
        }
        if (++m_idleChecks < MostIdleChecks)
            return BlockWait;
        LogOnce("The sound device has stopped; the game goes on without sound until it can be opened again");
        Shut();
        return 0;
    }

    private bool TryStart()
    {
        if (!library.Open())
        {
            LogOnce("There is no sound device; the game goes on without sound until there is one");
            return false;
        }
        var frames = ShortestBlock;
        while (!TryLoad(frames) && frames < LongestBlock)
            frames += frames / 8;
        m_block = new float[2 * frames];
        (m_idleChecks, m_deviceWait) = (0, ShortestDeviceWait);
        BlockSeconds = (double)frames / Synth.Rate;
        library.Play();
        s_isOpen = true;
        return true;
    }

    /// <summary>Makes a stream with blocks of this length; returns false if the library has made them longer, which shows by its taking more. Filled only in part, they would leave gaps.</summary>
    private bool TryLoad(int frames)
    {
        library.Load(frames);
        var tooLong = new float[2 * (frames + 1)];
        library.Write(tooLong);
        library.Write(tooLong);
        return library.TakesBlock;
    }

    internal void Shut()
    {
        if (!s_isOpen)
            return;
        s_isOpen = false;
        library.Close();
    }

    private void LogOnce(string text)
    {
        if (text != m_lastLogged)
            Log.Info(text);
        m_lastLogged = text;
    }

    /// <summary>Closes the device. If that takes longer than usual, it doesn't wait for it.</summary>
    public void Close()
    {
        m_closing.Set();
        s_thread?.Join(500);
    }
}
