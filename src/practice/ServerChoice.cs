using System.Runtime.InteropServices;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Which server a run of the program plays on, as its command line says.</summary>
public static class ServerChoice
{
    public const string Help = """
          --environment FILE   play on the server that this settings file names
          --serve FILE         only run the practice server, and write its settings to FILE
          --network CONDITIONS make the practice server's network bad: loss=0.2,delay=0.1,reordering=0.04,doubling=0.04,seed=7
        """;

    /// <summary>
    /// Points the game at its server. Without an environment that is a practice server in this process, which the caller disposes of at the end.
    /// Throws a <see cref="FormatException"/> that tells the user what is wrong.
    /// </summary>
    public static PracticeServer? Start(IReadOnlyList<string> args)
    {
        if (ValueOf(args, "--environment") is { } file)
        {
            ServerSettings.Load(file).Use();
            return null;
        }
        var server = Make(args);
        server.UseHere();
        return server;
    }

    /// <summary>Runs the practice server alone until the process is told to end; false if the command line doesn't ask for it.</summary>
    public static bool Serve(IReadOnlyList<string> args)
    {
        if (ValueOf(args, "--serve") is not { } file)
            return false;
        using var server = Make(args);
        server.Settings.Save(file);
        using var end = new ManualResetEventSlim();
        void End(PosixSignalContext signal)
        {
            // The account is written before the process ends.
            signal.Cancel = true;
            end.Set();
        }
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        Console.WriteLine($"The practice server runs at {server.Address}; play on it with --environment {file}");
        end.Wait();
        File.Delete(file);
        return true;
    }

    private static PracticeServer Make(IReadOnlyList<string> args) => new(new PracticeOptions
    {
        AccountFile = Path.Combine(Preferences.Folder, "practice.json"),
        Network = NetworkConditions.Parse(ValueOf(args, "--network") ?? ""),
    });

    private static string? ValueOf(IReadOnlyList<string> args, string name)
    {
        for (var i = 0; i < args.Count; i++)
        {
            if (args[i] == name)
                return i + 1 < args.Count ? args[i + 1] : throw new FormatException($"{name} needs a value");
        }
        return null;
    }
}
