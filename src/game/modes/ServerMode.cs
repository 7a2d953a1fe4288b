using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Runs the practice server alone, for games that are started with the settings file that it writes.</summary>
internal static class ServerMode
{
    public static int Run(Options options, string settingsFile)
    {
        using var signals = new EndSignals();
        using var server = new PracticeServer(new PracticeOptions
        {
            AccountFile = Game.AccountFile,
            Network = options.Network,
            ForDevelopers = options.Developer,
            MaxBattleSeconds = options.Battle,
        });
        void WriteSettings(AccountLoadResult loadResult) =>
            (loadResult == AccountLoadResult.Whole ? server.Settings : server.Settings with { AccountLoadResult = $"{loadResult}", AccountFolder = UserFolder.Path }).Save(settingsFile);
        try
        {
            WriteSettings(server.Account.LoadResult);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The server's settings can't be written: {e.Message}");
            return 2;
        }
        // The game of the first login has told the player what happened to their captain: later ones needn't.
        if (server.Account.LoadResult != AccountLoadResult.Whole)
            server.FirstLogin += () => new WriteErrorReporter("The server's settings").Try(() => WriteSettings(AccountLoadResult.Whole));
        Console.WriteLine($"The practice server listens on {server.Address}; its settings are in {settingsFile}. Ctrl+C ends it.");
        signals.Wait(options.Seconds is { } seconds ? TimeSpan.FromSeconds(seconds) : Timeout.InfiniteTimeSpan);
        AtomicFile.WaitForReaders(() => File.Delete(settingsFile));
        return 0;
    }
}
