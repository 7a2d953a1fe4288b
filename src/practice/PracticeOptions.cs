using Zorth.Engine;

namespace Zorth.Practice;

public sealed record PracticeOptions
{
    /// <summary>Where tables, texts and maps lie.</summary>
    public string ContentFolder { get; init; } = Content.Root;

    /// <summary>The file that keeps the player's account; null keeps nothing.</summary>
    public string? AccountFile { get; init; }

    /// <summary>Also hears debug messages.</summary>
    public bool ForDevelopers { get; init; }

    /// <summary>The tests that the player is in, each with the letter of the half.</summary>
    public IReadOnlyCollection<(uint Test, char Half)> Tests { get; init; } = [];

    /// <summary>The same seed and the same made-up time give the same session.</summary>
    public int Seed { get; init; } = Environment.TickCount;

    /// <summary>A new captain begins at sea, in a battle that teaches.</summary>
    public bool TeachesNewcomers { get; init; } = true;

    /// <summary>Ends battles sooner than their rules.</summary>
    public float? BattleSeconds { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    public NetworkConditions Network { get; init; } = new();

    /// <summary>Stays within the process: no socket, no thread; the caller steps the server.</summary>
    public bool InMemory { get; init; }

    /// <summary>Other processes of this machine can log in, over http. Else only the client in this process can, and no such port is opened.</summary>
    public bool ServesOthers { get; init; } = true;

    /// <summary>UDP and http port; 0 takes any that is free.</summary>
    public int Port { get; init; }
}
