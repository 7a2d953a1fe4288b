/*
 * Plays casual battles against a server in the same process, with a Marksman who moves the real
 * pointer, until enough shots are fired, then prints the hits for each gun. Each round waits for
 * the harbour, joins a battle, lets the hand shoot, keeps its shots and leaves again. All waiting
 * goes through Until, which alone moves the clock, the server and the window. The hand reads the
 * server's own match, not only what the client shows.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;

namespace Zorth.Benchmarks;

/// <summary>Needs an X display, whose pointer it moves. Of the shots that a hand lets go a moment after green, at half range and beyond, how many hit captains who sail as they like.</summary>
internal static class HandReport
{
    private const float Frame = 1 / 60f;

    /// <param name="folder">For pictures of the steps of each shot.</param>
    public static void Run(int shots, string? folder)
    {
        using var window = new GameWindow("Benchmark", (1600, 900)) { FrameLimit = 0 };
        // Client and server share this clock, which stands still unless Until advances it, so
        // battle time does not depend on how fast frames are painted.
        var time = new MadeUpTime();
        GameTime.Provider = time;
        Preferences.Open(null);
        RealtimeConnection.IsMultiThreaded = false;
        using var server = new PracticeServer(new PracticeOptions { Clock = time, InMemory = true, Seed = 1, StartsWithTutorial = false });
        server.UseHere();
        RealtimeConnection.OpenPort = to => server.MemoryNetwork.Open(to);
        Engine.Scenes.Load("Entry");
        using var mouse = new XMouse();
        // One source of chance with a fixed seed for all battles, so a new hand goes on where the
        // last one stopped.
        var dice = new Random(1);
        var fired = new List<Marksman.Fired>();
        var lasted = 0;
        while (fired.Count < shots)
        {
            // A battle can be joined only from the harbour, once its map has been shown and the
            // loading screen is gone.
            Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive());
            RealtimeConnection.Send(new Proto.JoinMatchmaking { event_id = Events.CasualId }, Proto.Channel.Semantic.Control);
            Until(() => ArenaController.Instance is { IsBattleState: true });
            // Single throws unless exactly one session is connected, which is this client's.
            var map = (BattleMap)server.Realtime.Sessions.Single().Map!;
            var hand = new Marksman(map.Match, map.Player, mouse.Move, dice);
            if (folder != null)
                hand.Did += step => window.Screenshot(Path.Combine(folder, $"{fired.Count + hand.Shots.Count:00} {step}.png"));
            InstanceController.Instance!.CurrentPlayerBoat!.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
            // The first shot whose end has no picture yet; it moves on only when pictures are
            // taken.
            var hit = 0;
            Until(() =>
            {
                // Nobody sinks, so that the battle goes on.
                foreach (var fighter in map.Match.Fighters)
                    fighter.Health = fighter.MaxHealth;
                hand.Step();
                // One picture a frame at most, in the order of firing. The name's number is formed
                // first and raises hit, so the shot in question is then at hit - 1.
                if (folder != null && hand.Shots.Count > hit && hand.Shots[hit].Shot.IsOver)
                    window.Screenshot(Path.Combine(folder, $"{fired.Count + hit++:00} {(hand.Shots[hit - 1].Shot.HasDoneDamage ? "hit" : "missed")}.png"));
                // Ends with the battle, or when there are enough shots and the last is over, so
                // that its result is known. The outer loop began with too few, so enough shots
                // means that this hand has fired at least one.
                return ArenaController.Instance is not { IsBattleState: true } || fired.Count + hand.Shots.Count >= shots && hand.Shots[^1].Shot.IsOver;
            });
            fired.AddRange(hand.Shots);
            lasted += hand.Lasted;
            // The shots are already kept. Without leaving, the wait for the harbour would last as
            // long as the battle.
            RealtimeConnection.Send(new Proto.LeaveMatch(), Proto.Channel.Semantic.Control);
            Until(() => PlayedMap.IsHub);
        }
        foreach (var gun in fired.GroupBy(shot => shot.Gun))
        {
            Console.WriteLine($"{gun.Key,-14} {gun.Count(shot => shot.Shot.HasDoneDamage),3} of {gun.Count(),3} shots that were let go {Marksman.Quick:0.00} to {Marksman.Slow:0.00} s after green hit, "
                + $"from {gun.Min(shot => shot.Share):0.00} to {gun.Max(shot => shot.Share):0.00} of the range");
        }
        Console.WriteLine($"The line was still green at {lasted} of {fired.Count}");
        GameLoop.Reset();

        // Tests first, so nothing moves if the condition already holds. In each frame the clock
        // goes first, then the server, then the window, which can thus show what the server has
        // just done.
        void Until(Func<bool> test)
        {
            while (!test())
            {
                time.Advance(Frame);
                server.Step();
                // Only what is looked at is worth painting.
                window.Draws = folder != null || LoadingScreen.Instance.IsAlive();
                window.Step(Frame);
            }
        }
    }
}
