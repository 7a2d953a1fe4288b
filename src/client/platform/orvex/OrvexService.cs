namespace Orvex;

/// <summary>A service on the identity session. Its owner releases it; later calls fail.</summary>
public abstract class OrvexService : IDisposable
{
    private bool m_disposed;

    protected void ThrowIfDisposed()
    {
        if (m_disposed)
            throw new ObjectDisposedException(GetType().Name, GetType().Name + " was disposed!");
    }

    public bool IsDisposed => m_disposed;

    public virtual void Dispose()
    {
        m_disposed = true;
        GC.SuppressFinalize(this);
    }

    /// <summary>Calls back on the main thread, never inside the asking call.</summary>
    protected void Later(Action callback) => Zorth.Engine.MainThread.Post(() =>
    {
        if (!m_disposed)
            callback();
    });
}
