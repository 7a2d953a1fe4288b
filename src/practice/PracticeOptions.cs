using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Settings with which a practice server is started.</summary>
public sealed record PracticeOptions
{
    /// <summary>The folder with tables, texts and maps.</summary>
    public string ContentFolder { get; init; } = Content.Root;

    /// <summary>The file in which the player's account is saved; null saves nothing.</summary>
    public string? AccountFile { get; init; }

    /// <summary>Accepts debug messages and gives the player a moderator's privileges.</summary>
    public bool ForDevelopers { get; init; }

    /// <summary>The A/B tests that the player takes part in, each with the letter of the player's cohort.</summary>
    public IReadOnlyCollection<(uint TestId, char Cohort)> AbTests { get; init; } = [];

    /// <summary>Seed of all random numbers: with the same seed and a simulated clock a session repeats exactly.</summary>
    public int Seed { get; init; } = Environment.TickCount;

    /// <summary>Gives new players the tutorial battle first, and then the harbour's tutorials.</summary>
    public bool StartsWithTutorial { get; init; } = true;

    /// <summary>Ends battles after this many seconds, if their rules don't end them sooner.</summary>
    public float? MaxBattleSeconds { get; init; }

    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>How long a closing server waits for a step that still lasts. Then it closes without a last save: the account stays as it was saved before that step.</summary>
    public TimeSpan ClosePatience { get; init; } = TimeSpan.FromSeconds(5);

    /// <summary>Simulates a bad network between client and server.</summary>
    public NetworkConditions Network { get; init; } = new();

    /// <summary>Runs without sockets and threads: the client connects within the process, and the caller steps the server.</summary>
    public bool InMemory { get; init; }

    /// <summary>Opens an HTTP port where other processes of this machine can log in. Without it only the client in this process can.</summary>
    public bool AcceptsOtherProcesses { get; init; } = true;

    /// <summary>The number of both the UDP and the HTTP port; 0 takes any free ones.</summary>
    public int Port { get; init; }
}
