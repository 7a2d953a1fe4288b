using System.Diagnostics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;
using Zorth.Proto;

namespace Zorth.Benchmarks;

/// <summary>
/// What the whole game holds after many short battles with the harbour between them, in a window but in made-up time: the last battle's
/// memory against the fifth's. Needs a screen, if only a virtual one.
/// </summary>
internal static class MemoryReport
{
    private const float Frame = 1 / 20f;
    private const int First = 5, Drawn = 6;

    public static void Run(int battles)
    {
        using var window = new GameWindow("Benchmark", (1280, 720)) { FrameLimit = 0 };
        var time = new MadeUpTime();
        GameTime.Provider = time;
        Preferences.Open(null);
        RealtimeConnection.IsMultiThreaded = false;
        // As for a player, replays lie in files.
        var folder = Directory.CreateTempSubdirectory("gullwake-memory").FullName;
        using var server = new PracticeServer(new PracticeOptions
        {
            AccountFile = Path.Combine(folder, "practice.json"),
            Clock = time,
            InMemory = true,
            Seed = 1,
            MaxBattleSeconds = 15,
            StartsWithTutorial = false,
        });
        server.UseHere();
        RealtimeConnection.OpenPort = to => server.MemoryNetwork.Open(to);
        Engine.Scenes.Load("Entry");
        void Until(Func<bool> test)
        {
            while (!test())
            {
                time.Advance(Frame);
                server.Step();
                // Without a card, drawing takes longer than all else, and one picture in a few shows as much.
                window.Draws = GameTime.Frame % Drawn == 0 || LoadingScreen.Instance.IsAlive();
                window.Step(Frame);
            }
        }

        // The collector keeps some twenty megabytes more after every other battle: only two together tell.
        (long Managed, long All) fifth = default, now = default, last = default;
        for (var battle = 0; battle <= battles; battle++)
        {
            Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive());
            var end = GameTime.Time + 5;
            Until(() => GameTime.Time > end);
            // Textures and buffers of the last scene go to the card's library in the frame after their finalisers.
            now = (Measure(), 0);
            Until(() => GameTime.Time > end + 1);
            now = (Measure(), Process.GetCurrentProcess().WorkingSet64);
            var kept = GC.GetGCMemoryInfo().TotalCommittedBytes / 1e6;
            Console.WriteLine($"after battle {battle,2}: {now.Managed / 1e6,6:0} MB of objects, {kept,6:0} MB kept for them, {now.All / 1e6,6:0} MB in all");
            var pair = (now.Managed + last.Managed, now.All + last.All);
            if (battle == First)
                fifth = pair;
            last = now;
            if (battle == battles)
            {
                now = pair;
                break;
            }
            RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId }, Proto.Channel.Semantic.Control);
            Until(() => ArenaController.Instance is { ArenaResult: not null });
            RealtimeConnection.Send(new LeaveMatch(), Proto.Channel.Semantic.Control);
            Until(() => PlayedMap.IsHub);
        }
        if (battles > First)
        {
            var (objects, all) = ((double)now.Managed / fifth.Managed, (double)now.All / fifth.All);
            Console.WriteLine($"Battles {battles - 1} and {battles} end at {objects:0.00} of the objects and {all:0.00} of the memory of battles {First - 1} and {First} (wanted: 1.05 at most).");
        }
        Console.WriteLine("Most of the objects' memory is held by:");
        foreach (var (root, size) in Journeys.HeldObjects.Largest().Take(12))
            Console.WriteLine($"  {size,6:0.0} MB  {root}");
        GameLoop.Reset();
        Directory.Delete(folder, true);
    }

    private static long Measure()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return GC.GetTotalMemory(true);
    }
}
