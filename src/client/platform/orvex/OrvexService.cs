namespace Orvex;

/// <summary>Base of the services that need the identity session. After <see cref="Dispose"/> calls throw an exception.</summary>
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

    /// <summary>Calls back on the main thread, after the current call has returned.</summary>
    protected void Later(Action callback) => Zorth.Engine.MainThread.Post(() =>
    {
        if (!m_disposed)
            callback();
    });
}
