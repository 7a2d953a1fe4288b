using BenchmarkDotNet.Columns;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Zorth.Benchmarks;

// dotnet run -c Release --project benchmarks -- network
// tells what losses cost in made-up time, then measures in real time on real sockets, so it stands by itself.
if (args is ["network"])
{
    NetworkComparison.Run();
    return;
}

// dotnet run -c Release --project benchmarks -- start src/game/bin/play/gullwake.dll
// starts the game as ./play has built it, and tells how long the harbour takes.
if (args is ["start", var program])
{
    StartReport.Run(program);
    return;
}

// dotnet run -c Release --project benchmarks -- maps
// opens a window and tells how long each map takes to load.
if (args is ["maps"])
{
    MapReport.Run();
    return;
}

// dotnet run -c Release --project benchmarks -- frames
// opens a window and tells what a frame costs, by cause.
if (args is ["frames"])
{
    FrameReport.Run();
    return;
}

// dotnet run -c Release --project benchmarks -- yard [window]
// tells the longest frames of the shipyard with 300 things.
if (args is ["yard", ..])
{
    YardReport.Run(args is [_, "window"]);
    return;
}

// dotnet run -c Release --project benchmarks -- doors
// tells the longest frame of each screen of the harbour that is opened for the first time.
if (args is ["doors"])
{
    DoorReport.Run();
    return;
}

// dotnet run -c Release --project benchmarks -- memory [BATTLES]
// opens a window and plays short battles: the last one must end at the memory of the fifth.
if (args is ["memory", ..])
{
    MemoryReport.Run(int.Parse(args.ElementAtOrDefault(1) ?? "20"));
    return;
}

// dotnet run -c Release --project benchmarks -- hand [SHOTS] [FOLDER]
// opens a window and aims by hand: of the shots that were let go on green, how many hit. Into the folder go pictures of a shot.
if (args is ["hand", ..])
{
    HandReport.Run(int.Parse(args.ElementAtOrDefault(1) ?? "20"), args.ElementAtOrDefault(2));
    return;
}

// dotnet run -c Release --project benchmarks -- sounds FOLDER
// tells how loud, long and bright every sound is, and draws it.
if (args is ["sounds", var folder])
{
    SoundReport.Run(folder);
    return;
}

// dotnet run -c Release --project benchmarks -- load
// measures a first load, which happens once a process.
if (args is ["load"])
{
    FirstLoad.Run();
    return;
}

// dotnet run -c Release --project benchmarks -- battles [MODE] [COUNT] [LEVEL] [BATTLES]
// plays bots against bots, to balance the tables by.
if (args is ["battles", ..])
{
    BotBattles.Run(args.ElementAtOrDefault(1) ?? "elimination", int.Parse(args.ElementAtOrDefault(2) ?? "100"), int.Parse(args.ElementAtOrDefault(3) ?? "10"),
        int.Parse(args.ElementAtOrDefault(4) ?? "99"));
    return;
}

// dotnet run -c Release --project benchmarks -- aim [COUNT] [LEVEL]
// tells how often a mere tap hits, and the computer's captains beside it.
if (args is ["aim", ..])
{
    AimReport.Run(int.Parse(args.ElementAtOrDefault(1) ?? "40"), int.Parse(args.ElementAtOrDefault(2) ?? "5"));
    return;
}

// dotnet run -c Release --project benchmarks -- --filter '*Core*'
// What counts are the ratios within one run, and the bytes allocated.
var config = ManualConfig.Create(DefaultConfig.Instance)
    .AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance))
    .AddDiagnoser(new MemoryDiagnoser(new MemoryDiagnoserConfig(displayGenColumns: false)))
    .HideColumns(Column.Error, Column.StdDev)
    .WithArtifactsPath(Path.Combine(Path.GetTempPath(), "gullwake-benchmarks"));
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args, config);
