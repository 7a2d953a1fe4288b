using Zorth.Engine;
using Zorth.Net;
using Zorth.Practice;

namespace Zorth.Journeys;

/// <summary>A whole game without a window: client and practice server in one process and in made-up time.</summary>
public sealed class Journey : IDisposable
{
    private readonly bool m_wasThreaded = RealtimeConnection.IsMultiThreaded;
    private readonly List<string> m_errors = [];

    /// <param name="frameSeconds">Long journeys may take longer steps.</param>
    public Journey(string? accountFile = null, NetworkConditions? network = null, float frameSeconds = 1 / 60f)
    {
        Loop = new HeadlessLoop(frameSeconds: frameSeconds);
        Preferences.Open(null);
        Log.Written += Hear;
        RealtimeConnection.IsMultiThreaded = false;
        Server = new PracticeServer(new PracticeOptions { AccountFile = accountFile, Clock = Loop.Time, InMemory = true, Seed = 1, Network = network ?? new NetworkConditions() });
        Server.UseHere();
        Loop.Before += Server.Step;
        Scenes.Load("Entry");
    }

    public HeadlessLoop Loop { get; }

    public PracticeServer Server { get; }

    /// <summary>What was logged as an error since the start.</summary>
    public IReadOnlyList<string> Errors => m_errors;

    private void Hear(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            m_errors.Add(text);
    }

    /// <summary>Runs until the test holds; real work of other threads gets its time.</summary>
    public void Until(Func<bool> test, string what, double seconds = 30)
    {
        for (var left = (int)(seconds / Loop.FrameSeconds); left > 0; left--)
        {
            if (test())
                return;
            Loop.Step();
            if (left % 4 == 0)
                Thread.Sleep(1);
        }
        Assert.Fail($"{what} did not come within {seconds} s. Scene {Scenes.ActiveName}; errors:\n{string.Join("\n", m_errors.Take(12))}");
    }

    public void Dispose()
    {
        Log.Written -= Hear;
        Server.Dispose();
        Loop.Dispose();
        RealtimeConnection.IsMultiThreaded = m_wasThreaded;
    }
}
