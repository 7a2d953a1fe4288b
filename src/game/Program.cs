using System.Runtime.InteropServices;
using Zorth.Client.DevTools;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;
using Zorth.Rules.Net;

Options options;
try
{
    options = Options.Parse(args);
}
catch (FormatException e)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
if (options.AsksForHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

// A server of one's own has the captain, and each game that plays there its settings.
var isSecond = !Preferences.Claim([.. options.Serve == null ? (string[])["running"] : [], .. options.Environment == null ? (string[])["serving"] : []]);
if (isSecond)
    Console.WriteLine($"The game runs already. This one has {(options.Environment == null ? "a captain" : "settings")} of its own.");
var logFile = Path.Combine(Preferences.Folder, options.Serve == null ? "gullwake.log" : "server.log");
Log.ToFile(logFile);
AppDomain.CurrentDomain.UnhandledException += (_, end) => Log.Exception((Exception)end.ExceptionObject, "The game ends");
try
{
    return options.Serve != null ? Serve(options.Serve, options) : Play();
}
catch (Exception e)
{
    Log.Exception(e, "The game ends");
    if (options.Serve == null && !options.PlaysByItself)
        Notices.TellOfCrash(logFile);
    return 1;
}

int Play()
{
    // A demonstration begins as a newcomer and leaves the player's own captain alone; a tour takes a copy of him.
    using var scratch = options.Demo || options.Tour != null ? new Scratch() : null;
    Preferences.Open(options.Demo ? scratch!.Folder : Preferences.Folder);
    LaunchURL.URL = options.Link;
    string? visitor = null;
    if (options.Tour != null)
    {
        visitor = Path.Combine(scratch!.Folder, "practice.json");
        if (File.Exists(Game.AccountFile))
            File.Copy(Game.AccountFile, visitor);
        Preferences.Open(null);
    }
    var isGame = !options.Sea || options.Demo;
    // Both take as long as the window, and need none.
    var server = isGame && options.Environment == null ? Task.Run(() => Game.MakeServer(options.Network, options.Battle, options.Developer, visitor)) : null;
    if (isGame)
        Scenes.ReadAhead("Splashes");
    using var window = new GameWindow("Gullwake", options.Size.Width, options.Size.Height);
    QualityOptions.SetResolution = (_, _) => window.DrawScale = QualityOptions.HalfResolution ? 0.5f : 1;
    var pictures = 0;
    if (options.Sea)
    {
        SeaShow.Create();
        var end = options.Demo ? options.Seconds / 8 : options.Seconds;
        window.Run(() => Shoot() && !(GameTime.RealTime > end));
        if (!options.Demo || GameLoop.QuitAsked)
            return 0;
    }
    Game game;
    try
    {
        var own = server?.GetAwaiter().GetResult();
        var there = options.Environment == null ? null : ServerSettings.Load(options.Environment);
        var fate = own?.Account.LoadResult ?? (Enum.TryParse<AccountLoadResult>(there?.AccountFate, out var told) ? told : AccountLoadResult.Whole);
        var notices = options.PlaysByItself ? [] : Notices.Find(fate, isSecond && own != null, there?.AccountFolder);
        game = new Game(own, options.Environment, options.Developer, notices);
        if (options.Developer)
            DebugFeatures.Open();
    }
    catch (FormatException e)
    {
        Console.Error.WriteLine(e.Message);
        return 2;
    }
    Road? road = null;
    using var sounds = options.Listen is { } folder ? new SoundAlbum(folder) : null;
    if (options.Road is { } album)
    {
        Directory.CreateDirectory(album);
        road = new Road(name => window.Screenshot(Path.Combine(album, name + ".png")));
    }
    if (visitor != null)
        return TakeTour(options.Tour!);
    // A system that shuts down doesn't close the window first.
    using var shutdown = PosixSignalRegistration.Create(PosixSignal.SIGTERM, _ => Preferences.Save());
    using (game)
    {
        window.Run(() =>
        {
            if (options.Demo || road != null)
                DemoPlayer.GoOn();
            road?.Step();
            return Shoot() && road?.HasArrived != true && !(GameTime.RealTime > options.Seconds);
        });
        GameLoop.Quit();
        GameLoop.Step(0);
        Preferences.Save();
    }
    if (road is not { HasArrived: false })
        return 0;
    Console.Error.WriteLine("The road ended on the way.");
    return 1;

    int TakeTour(string folder)
    {
        Directory.CreateDirectory(folder);
        using var tour = new Tour(game.Server!, name => window.Screenshot(Path.Combine(folder, name + ".png")));
        using (game)
        {
            window.Run(() =>
            {
                tour.Step();
                return !tour.HasEnded && !(GameTime.RealTime > options.Seconds);
            });
            GameLoop.Quit();
            GameLoop.Step(0);
        }
        foreach (var fault in tour.Faults)
            Console.Error.WriteLine("A door is broken: " + fault);
        if (!tour.HasEnded)
            Console.Error.WriteLine("The tour ended on the way.");
        return tour.Faults.Count > 0 ? 3 : tour.HasEnded ? 0 : 1;
    }

    bool Shoot()
    {
        if (options.Pictures is { } folder && GameTime.RealTime >= pictures * 3 + 1)
            window.Screenshot(Path.Combine(folder, $"{pictures++:00}.png"));
        return true;
    }
}

static int Serve(string settingsFile, Options options)
{
    using var server = new PracticeServer(new PracticeOptions
    {
        AccountFile = Path.Combine(Preferences.Folder, "practice.json"),
        Network = options.Network,
        ForDevelopers = options.Developer,
        MaxBattleSeconds = options.Battle,
    });
    void WriteSettings(AccountLoadResult fate) =>
        (fate == AccountLoadResult.Whole ? server.Settings : server.Settings with { AccountFate = $"{fate}", AccountFolder = Preferences.Folder }).Save(settingsFile);
    try
    {
        WriteSettings(server.Account.LoadResult);
    }
    catch (Exception e) when (e is IOException or UnauthorizedAccessException)
    {
        Console.Error.WriteLine($"The server's settings can't be written: {e.Message}");
        return 2;
    }
    // Who plays on has read what happened to the captain.
    if (server.Account.LoadResult != AccountLoadResult.Whole)
        server.FirstLogin += () => new FileKeeper("The server's settings").Try(() => WriteSettings(AccountLoadResult.Whole));
    Console.WriteLine($"The practice server listens on {server.Address}; its settings are in {settingsFile}. Ctrl+C ends it.");
    using var end = new ManualResetEventSlim();
    void End(PosixSignalContext signal)
    {
        // The account is written before the process ends.
        signal.Cancel = true;
        end.Set();
    }
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    end.Wait(options.Seconds is { } seconds ? TimeSpan.FromSeconds(seconds) : Timeout.InfiniteTimeSpan);
    File.Delete(settingsFile);
    return 0;
}
