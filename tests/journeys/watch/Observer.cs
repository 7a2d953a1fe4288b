namespace Zorth.Journeys;

/// <summary>Reads the screen as a player does and compares it with what the server holds. Every journey carries each observer from its start.</summary>
public abstract class Observer(Journey journey) : IDisposable
{
    /// <summary>What isn't compared for so long is something new when it is again.</summary>
    private const double Memory = 1;

    private readonly Dictionary<string, (double Since, double Last)> m_differs = [];

    protected Journey Journey { get; } = journey;

    /// <summary>Game seconds since the journey began.</summary>
    protected double Now { get; private set; }

    /// <summary>Compares what there is to see now. Called after each frame.</summary>
    protected abstract void Look();

    /// <summary>The server is about to hear what the client sent, and has done so: what changes in between is its own doing, all else a test's.</summary>
    internal virtual void BeforeServer() { }

    internal virtual void AfterServer() { }

    internal void Step()
    {
        Now += Journey.Loop.FrameSeconds;
        Look();
    }

    /// <summary>What is seen must be true. The two may differ for as long as a word takes to arrive and a number to count up.</summary>
    protected void Compare<T>(string what, T seen, T truth, double patience = 1)
    {
        if (LastsTooLong(what, !EqualityComparer<T>.Default.Equals(seen, truth), patience))
            Fail($"{what} shows {seen}, and in truth it is {truth}.");
    }

    /// <summary>A number that is seen nearly right is right.</summary>
    protected void CompareNearly(string what, double seen, double truth, double tolerance, double patience = 1) =>
        Compare(what, Math.Abs(seen - truth) <= tolerance ? truth : seen, truth, patience);

    /// <summary>The same for what can be wrong in many ways: null is right.</summary>
    protected void Deny(string what, string? fault, double patience = 1)
    {
        if (LastsTooLong(what, fault != null, patience))
            Fail($"{what}: {fault}");
    }

    /// <summary>Nothing is to be compared now: when it is again, patience begins anew.</summary>
    protected void LookAway() => m_differs.Clear();

    protected void Fail(string what) => Assert.Fail($"{GetType().Name}, {Now:0.0} s after the start: {what}");

    private bool LastsTooLong(string what, bool differs, double patience)
    {
        if (!differs)
        {
            m_differs.Remove(what);
            return false;
        }
        var since = m_differs.TryGetValue(what, out var known) && Now - known.Last <= Memory ? known.Since : Now;
        m_differs[what] = (since, Now);
        return Now - since > patience;
    }

    public virtual void Dispose() => GC.SuppressFinalize(this);
}
