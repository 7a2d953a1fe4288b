namespace Zorth.Engine;

/// <summary>
/// Runs the same work once in each frame on a thread of its own. Between <see cref="Start"/> and <see cref="Finish"/> the main thread must not use the data of
/// the work.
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

    /// <summary>Starts the work, after waiting for the last run if <see cref="Finish"/> wasn't called.</summary>
    public void Start()
    {
        Finish();
        m_isBusy = true;
        m_start.Set();
    }

    /// <summary>Waits until the work is done, if it is running.</summary>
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
