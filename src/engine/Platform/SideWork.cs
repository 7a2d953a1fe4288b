namespace Zorth.Engine;

/// <summary>Lets the game ask in each frame whether work on another thread is done.</summary>
public static class SideWork
{
    /// <summary>Whether <see cref="IsOver"/> waits for the work. It does so in simulated time, since there the number of frames must not depend on the machine's speed.</summary>
    internal static bool WaitsForWork { get; set; }

    public static bool IsOver(Task work)
    {
        if (WaitsForWork)
            ((IAsyncResult)work).AsyncWaitHandle.WaitOne();
        return work.IsCompleted;
    }
}
