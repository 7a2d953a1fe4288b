using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.DevTools;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Sets a game up: connects it to its server, shows the notices, then loads the first scene. Disposing of it ends its own server.</summary>
public sealed class Game : IDisposable
{
    /// <summary>The game's own server, if it plays on one.</summary>
    public PracticeServer? Server { get; }

    /// <param name="server">The practice server of this game alone; without one it plays on the server that the environment file describes.</param>
    /// <param name="notices">Alerts that the player reads before the first scene.</param>
    public Game(PracticeServer? server, string? environmentFile = null, bool isForDevelopers = false, List<Notice>? notices = null)
    {
        // Set this first: registering a listener for a message of developers checks it.
        DeveloperMode.IsOn = isForDevelopers;
        Server = server;
        server?.UseHere();
        if (environmentFile != null)
            ServerEnvironment.UseFile(environmentFile);
        _ = CompileAhead(ReadAheadOnFirstMap());
        if (isForDevelopers && environmentFile == null && EnvLister.HasAny)
            EnvSelection.Open(() => Scenes.Load("Entry"));
        else
            Notices.Show(notices ?? [], () => Scenes.Load("Entry"));
    }

    /// <summary>Makes the game's own practice server. That takes long and needs no window, so it can be done on another thread while the window opens.</summary>
    /// <param name="accountFile">The file of another captain than the player's own; that one starts without the tutorial.</param>
    public static PracticeServer MakeServer(NetworkConditions network, float? battleSeconds = null, bool isForDevelopers = false, string? accountFile = null) => new(new PracticeOptions
    {
        AccountFile = accountFile ?? AccountFile,
        StartsWithTutorial = accountFile == null,
        Network = network,
        MaxBattleSeconds = battleSeconds,
        ForDevelopers = isForDevelopers,
        AcceptsOtherProcesses = false,
        Clock = new AwakeTime(TimeProvider.System),
    });

    /// <summary>The file with the account of the player's own captain.</summary>
    public static string AccountFile => Path.Combine(UserFolder.Path, "practice.json");

    /// <summary>Compiles the code on other threads, so that neither a battle nor a screen that is opened for the first time has to wait for the compiler.</summary>
    /// <param name="calm">Ends when the start is over: what would make that longer is compiled only then, or at once without a task.</param>
    public static Task[] CompileAhead(Task? calm = null) =>
    [
        EarlyCompiler.Run(typeof(SceneObject).Assembly, calm ?? Task.CompletedTask),
        EarlyCompiler.Run(typeof(Frame).Assembly, calm ?? Task.CompletedTask),
        EarlyCompiler.Run(typeof(Boat).Assembly, calm ?? Task.CompletedTask, "Zorth.Client.Startup", "Zorth.Client.Adverts", "Zorth.Client.Platform", "Zorth.Client.DevTools", "Orvex"),
    ];

    /// <summary>Waits until the first map is shown, then reads the templates of dialogs.</summary>
    private static async Task ReadAheadOnFirstMap()
    {
        while (InstanceController.Instance is not { ShowMapReceived: true } || LoadingScreen.Instance.IsAlive())
            await Task.Delay(200);
        ReadAhead();
    }

    /// <summary>Reads the templates of all dialogs, since reading a large one takes longer than a frame.</summary>
    public static void ReadAhead()
    {
        foreach (var dialog in Templates.AllPaths().Select(path => Path.GetFileName(path)).Where(name => name.EndsWith("Dialog", StringComparison.Ordinal)))
            Content.Load<SceneObject>(dialog);
        foreach (var other in (string[])[nameof(DialogAssets.BattleMenu), nameof(CustomizeControls)])
            Content.Load<SceneObject>(other);
    }

    public void Dispose() => Server?.Dispose();
}
