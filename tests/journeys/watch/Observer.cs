namespace Zorth.Journeys;

/// <summary>Reads the screen as a player does and compares it with what the server holds. Every journey carries each observer from its start.</summary>
public abstract class Observer(Journey journey)
{
    private readonly Dictionary<string, double> m_differsSince = [];

    protected Journey Journey { get; } = journey;

    /// <summary>Game seconds since the journey began.</summary>
    protected double Now { get; private set; }

    /// <summary>Compares what there is to see now. Called after each frame.</summary>
    protected abstract void Look();

    internal void Step()
    {
        Now += Journey.Loop.FrameSeconds;
        Look();
    }

    /// <summary>What is seen must be true. The two may differ for as long as a word takes to arrive and a number to count up.</summary>
    protected void Compare<T>(string what, T seen, T truth, double patience = 1)
    {
        if (EqualityComparer<T>.Default.Equals(seen, truth))
            m_differsSince.Remove(what);
        else if (!m_differsSince.TryGetValue(what, out var since))
            m_differsSince[what] = Now;
        else if (Now - since > patience)
            Assert.Fail($"{GetType().Name}, {Now:0.0} s after the start: {what} shows {seen}, and in truth it is {truth}.");
    }
}
