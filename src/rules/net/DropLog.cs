using Zorth.Engine;

namespace Zorth.Rules.Net;

/// <summary>Counts refused datagrams and logs them only from time to time, so that a flood of them can't fill the log.</summary>
internal sealed class DropLog(BootTime clock)
{
    private const long Pause = 10_000_000;

    private long m_spokenAt = -Pause;
    private int m_unspoken;

    public long Count { get; private set; }

    public void Add(string reason, Exception? error = null)
    {
        Count++;
        m_unspoken++;
        var now = clock.Time;
        if (now - m_spokenAt < Pause)
            return;
        Log.Warning($"Realtime connection: {m_unspoken} datagrams refused; the last: {reason}{(error == null ? "" : $" ({error.GetType().Name}: {error.Message})")}");
        m_spokenAt = now;
        m_unspoken = 0;
    }
}
