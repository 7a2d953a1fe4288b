namespace Zorth.Engine;

/// <summary>
/// A thread that does the same work once a frame beside the main one. What the work touches is the thread's between <see cref="Start"/> and
/// <see cref="Finish"/>, and the main thread's otherwise.
/// </summary>
internal sealed class FrameWorker : IDisposable
{
    private readonly AutoResetEvent m_start = new(false), m_done = new(false);
    private readonly Thread m_thread;
    private volatile bool m_isRunning = true;
    private bool m_isBusy;

    public FrameWorker(string name, Action work)
    {
        m_thread = new Thread(() =>
        {
            while (true)
            {
                m_start.WaitOne();
                if (!m_isRunning)
                    return;
                try { work(); }
                catch (Exception e) { Log.Exception(e, name); }
                m_done.Set();
            }
        })
        { IsBackground = true, Name = name };
        m_thread.Start();
    }

    /// <summary>Nobody may have asked for what was done last.</summary>
    public void Start()
    {
        Finish();
        m_isBusy = true;
        m_start.Set();
    }

    /// <summary>Waits until the work is done, if any is under way.</summary>
    public void Finish()
    {
        if (m_isBusy)
            m_done.WaitOne();
        m_isBusy = false;
    }

    public void Dispose()
    {
        Finish();
        m_isRunning = false;
        m_start.Set();
        m_thread.Join();
        m_start.Dispose();
        m_done.Dispose();
    }
}
