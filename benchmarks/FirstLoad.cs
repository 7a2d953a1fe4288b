/*
 * Times the loading of tables and texts in a fresh process and prints milliseconds. Run reads all
 * built-in files into memory, then measures three loads one after another on a single new thread
 * and waits for it.
 */
using System.Diagnostics;
using System.Text;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Benchmarks;

/// <summary>What the tables and texts take when a program has just started, on a worker thread as at login.</summary>
internal static class FirstLoad
{
    public static void Run()
    {
        Log.ConsoleLevel = LogLevel.Error + 1;
        // Read and decoded beforehand, so that the times below hold only the parsing.
        var files = Assets.GetBuiltInNames().ToDictionary(name => name, name => Encoding.UTF8.GetString(Assets.ReadBuiltIn(name)!));
        var worker = new Thread(() =>
        {
            // Must come first: only this load pays for compiling the code, and the second shows
            // what remains without that.
            Measure("tables, cold", () => StaticData.Load(name => files.GetValueOrDefault(name)));
            Measure("tables, again", () => StaticData.Load(name => files.GetValueOrDefault(name)));
            Measure("texts", () => Localization.Instance.Load("localization", name => files.GetValueOrDefault(name), false));
        });
        worker.Start();
        worker.Join();
    }

    private static void Measure(string what, Action load)
    {
        var watch = Stopwatch.StartNew();
        load();
        Console.WriteLine(FormattableString.Invariant($"{what}: {watch.Elapsed.TotalMilliseconds:0.0} ms"));
    }
}
