using System.Collections.Concurrent;

namespace Zorth.Engine;

/// <summary>Runs actions of other threads on the game's thread.</summary>
public static class MainThread
{
    private static readonly ConcurrentQueue<Action> s_posted = new();
    private static int s_id = Environment.CurrentManagedThreadId;

    public static bool IsHere => Environment.CurrentManagedThreadId == s_id;

    /// <summary>Runs the action at the beginning of the next frame.</summary>
    public static void Post(Action action) => s_posted.Enqueue(action);

    /// <summary>Makes the current thread the game's thread.</summary>
    internal static void UseCurrent() => s_id = Environment.CurrentManagedThreadId;

    internal static void RunPosted()
    {
        UseCurrent();
        // Actions that are posted by these wait for the next frame.
        for (var left = s_posted.Count; left > 0 && s_posted.TryDequeue(out var action); left--)
        {
            try { action(); }
            catch (Exception e) { Log.Exception(e, "Work of another thread"); }
        }
    }

    internal static void Reset()
    {
        s_posted.Clear();
        UseCurrent();
    }
}
