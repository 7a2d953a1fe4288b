namespace Zorth.Engine;

/// <summary>Work of other threads whose end the game looks out for, frame by frame.</summary>
public static class SideWork
{
    /// <summary>In made-up time a frame lasts until the work is done, else the machine would decide how many frames it takes.</summary>
    internal static bool IsAwaited { get; set; }

    public static bool IsOver(Task work)
    {
        if (IsAwaited)
            ((IAsyncResult)work).AsyncWaitHandle.WaitOne();
        return work.IsCompleted;
    }
}
