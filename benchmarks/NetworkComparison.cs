/*
 * Measures OurEcho and LiteNetEcho through the same IEcho calls and prints them side by side. Run
 * first prints the made-up-time report, then counts round trips straight over loopback, then
 * measures a row for each mix of loss, delay and reordering. For a row, both transports run at
 * once, each through its own Relay with the same conditions and seed. Measure writes the time of
 * sending into a message and reads it back from the echo.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Zorth.Practice;
using Trace = Zorth.Rules.Net.Trace;

namespace Zorth.Benchmarks;

/// <summary>
/// Our transport beside another: how many messages go round on a good network, and how long one takes on bad ones.
/// Both run at the same time through relays with the same accidents, so the columns of one row can be compared.
/// </summary>
internal static class NetworkComparison
{
    private const int MessageBytes = 32;
    private const int PerSecond = 30;
    private const double SecondsOfRow = 4;
    private const int Outstanding = 24;

    public static void Run()
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        Trace.Listener = new Quiet();
        LossReport.Run();
        var ours = CountRounds(new OurEcho());
        var theirs = CountRounds(new LiteNetEcho());
        Console.WriteLine($"Round trips a second on loopback, {Outstanding} under way: ours {ours:N0} (encrypted), LiteNetLib {theirs:N0} (clear), ratio {ours / theirs:0.00}");
        Console.WriteLine();
        Console.WriteLine("Milliseconds of a round trip, 30 messages a second, reliable and in order");
        Console.WriteLine(" loss delay reord. |  ours: mean    95 %  longest | LiteNetLib: mean    95 %  longest | ratio of means");
        foreach (var reordering in (double[])[0, 0.04])
        {
            foreach (var loss in (double[])[0, 0.01, 0.05, 0.2])
            {
                foreach (var delay in (double[])[0, 0.025, 0.05, 0.1])
                    RunRow(new NetworkConditions { Loss = loss, Delay = delay, Reordering = reordering, Seed = 3 });
            }
        }
    }

    private static void RunRow(NetworkConditions conditions)
    {
        double[] ours = [], theirs = [];
        // Both run at the same moment, so whatever else loads the machine falls on both. Invoke
        // returns when both arrays are filled.
        Parallel.Invoke(() => ours = Measure(new OurEcho(), conditions), () => theirs = Measure(new LiteNetEcho(), conditions));
        Console.WriteLine($"{conditions.Loss,5:P0} {conditions.Delay * 1000,5:0} {conditions.Reordering,6:P0} |{ours.Average(),12:0.0} {At(ours, 0.95),7:0.0} {ours[^1],8:0.0} |"
            + $"{theirs.Average(),17:0.0} {At(theirs, 0.95),7:0.0} {theirs[^1],8:0.0} | {ours.Average() / theirs.Average(),8:0.00}");
    }

    /// <summary>
    /// Needs a sorted array that isn't empty. With 120 times and a share of 0.95 it reads index
    /// 113, as 119 × 0.95 is cut down to a whole number.
    /// </summary>
    private static double At(double[] sorted, double share) => sorted[(int)((sorted.Length - 1) * share)];

    private static double CountRounds(IEcho echo)
    {
        using (echo)
        {
            var count = 0;
            // Every echo sends the next message, so the 24 sent below keep going round and the
            // count shows how fast. It is raised on a transport's thread and read on this one,
            // hence Interlocked and Volatile.
            echo.Returned = message =>
            {
                Interlocked.Increment(ref count);
                echo.Send(message);
            };
            echo.Connect(echo.ServerPort);
            for (var i = 0; i < Outstanding; i++)
                echo.Send(new byte[MessageBytes]);
            Thread.Sleep(1000);
            // What was counted in the first second, while connections and code warm up, is
            // subtracted. The real elapsed time divides the rest, as Sleep may take longer than
            // asked.
            var before = Volatile.Read(ref count);
            var start = Stopwatch.GetTimestamp();
            Thread.Sleep(3000);
            return (Volatile.Read(ref count) - before) / Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
    }

    /// <summary>Milliseconds of every round trip, the shortest first.</summary>
    private static double[] Measure(IEcho echo, NetworkConditions conditions)
    {
        using (echo)
        {
            using var relay = new Relay(echo.ServerPort, conditions);
            var times = new ConcurrentBag<double>();
            echo.Returned = message => times.Add(Stopwatch.GetElapsedTime(BitConverter.ToInt64(message)).TotalMilliseconds);
            // Connects to the relay instead of the server, so both ways pass through its
            // accidents.
            echo.Connect(relay.Port);
            // The first seconds teach both how long the way is.
            for (var i = 0; i < PerSecond; i++)
                Send();
            times.Clear();
            var count = (int)(PerSecond * SecondsOfRow);
            for (var i = 0; i < count; i++)
                Send();
            // Gives late echoes some 20 seconds at least to come, then goes on with those that
            // did.
            for (var wait = 0; wait < 2000 && times.Count < count; wait++)
                Thread.Sleep(10);
            return [.. times.Order()];

            void Send()
            {
                var message = new byte[MessageBytes];
                BitConverter.TryWriteBytes(message, Stopwatch.GetTimestamp());
                echo.Send(message);
                // A whole-number division: 33 ms between messages, so the 120 of a row take about
                // four seconds.
                Thread.Sleep(1000 / PerSecond);
            }
        }
    }

    private sealed class Quiet : Trace.IListener
    {
        public void LogFormat(string format, params object?[] args) { }
        public void LogWarningFormat(string format, params object?[] args) { }
        public void LogErrorFormat(string format, params object?[] args) { }
    }
}
