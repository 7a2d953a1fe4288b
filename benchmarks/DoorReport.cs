using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;

namespace Zorth.Benchmarks;

/// <summary>The longest frame on the way to each screen of the harbour, when it is opened for the first time: our own work, without painting and without the server's.</summary>
internal static class DoorReport
{
    private const int Told = 30;

    /// <summary>So long the runtime takes to compile what is used often once more.</summary>
    private const int Calm = 5000;

    public static void Run()
    {
        using var loop = new HeadlessLoop(1600, 900);
        Preferences.Open(null);
        RealtimeConnection.IsMultiThreaded = false;
        using var server = new PracticeServer(new PracticeOptions { Clock = loop.Time, InMemory = true, Seed = 1, StartsWithTutorial = false });
        server.UseHere();
        RealtimeConnection.OpenPort = to => server.MemoryNetwork.Open(to);
        var serving = 0.0;
        loop.BeforeFrame += () =>
        {
            var start = ThreadClock.Milliseconds;
            server.Step();
            serving += ThreadClock.Milliseconds - start;
        };
        UiAtlas.Texture.Update(UiAtlas.Texture.Read());
        Engine.Scenes.Load("Entry");
        var (longest, found) = ((All: 0.0, Collecting: 0.0), new List<(string Place, double All, double Collecting)>());
        using var tour = new Tour(server, place =>
        {
            if (found.Count == 0)
            {
                Task.WaitAll(Game.Game.CompileAhead());
                Game.Game.ReadAhead();
                Thread.Sleep(Calm);
            }
            found.Add((place, longest.All, longest.Collecting));
            longest = default;
        });
        while (!tour.HasEnded)
        {
            var (start, collected) = (ThreadClock.Milliseconds, GC.GetTotalPauseDuration());
            serving = 0;
            loop.Step();
            longest = Larger(longest, (ThreadClock.Milliseconds - start - serving, (GC.GetTotalPauseDuration() - collected).TotalMilliseconds));
            // Nothing of what the tour itself looks for is in the count.
            tour.Step();
        }
        foreach (var (place, all, collecting) in found.Skip(1).OrderByDescending(stop => stop.All).Take(Told))
            Console.WriteLine($"{place,-90}{all,8:0.0} ms, {collecting:0.0} of them collecting");
        Console.WriteLine($"{found.Count(stop => stop.All > 16)} of {found.Count} screens cost a frame over 16 ms.");
        GameLoop.Reset();
    }

    private static (double, double) Larger((double All, double) a, (double All, double) b) => a.All > b.All ? a : b;
}
