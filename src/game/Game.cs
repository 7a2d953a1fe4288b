using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.DevTools;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>The game itself: where content comes from, which server it plays on, and the first scene.</summary>
public sealed class Game : IDisposable
{
    /// <summary>The game's own server, if it plays on one.</summary>
    public PracticeServer? Server { get; }

    /// <param name="server">Made for this game alone; without one it plays where the environment file says.</param>
    /// <param name="notices">What the player reads first.</param>
    public Game(PracticeServer? server, string? environmentFile = null, bool isForDevelopers = false, List<Notice>? notices = null)
    {
        // Before anybody listens to a message of theirs.
        DeveloperMode.IsOn = isForDevelopers;
        Server = server;
        server?.UseHere();
        if (environmentFile != null)
            ServerEnvironment.UseFile(environmentFile);
        _ = CompileAhead(FirstMap());
        if (isForDevelopers && environmentFile == null && EnvLister.HasAny)
            EnvSelection.Open(() => Scenes.Load("Entry"));
        else
            Notices.Show(notices ?? [], () => Scenes.Load("Entry"));
    }

    /// <summary>What takes long before the first frame and needs no window, so that both can be made at the same time.</summary>
    /// <param name="accountFile">Another captain than the player's own, who is taught nothing.</param>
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

    /// <summary>Where the player's own captain is kept.</summary>
    public static string AccountFile => Path.Combine(UserFolder.Path, "practice.json");

    /// <summary>So that nothing in a battle has to wait for the compiler, and no screen of the harbour that is opened for the first time.</summary>
    /// <param name="calm">Then comes what would make the start longer; at once if there is none.</param>
    public static Task[] CompileAhead(Task? calm = null) =>
    [
        EarlyCompiler.Run(typeof(SceneObject).Assembly, calm ?? Task.CompletedTask),
        EarlyCompiler.Run(typeof(Frame).Assembly, calm ?? Task.CompletedTask),
        EarlyCompiler.Run(typeof(Boat).Assembly, calm ?? Task.CompletedTask, "Zorth.Client.Startup", "Zorth.Client.Adverts", "Zorth.Client.Platform", "Zorth.Client.DevTools", "Orvex"),
    ];

    private static async Task FirstMap()
    {
        while (InstanceController.Instance is not { ShowMapReceived: true } || LoadingScreen.Instance.IsAlive())
            await Task.Delay(200);
        ReadAhead();
    }

    /// <summary>To read a large template takes longer than a frame.</summary>
    public static void ReadAhead()
    {
        foreach (var dialog in Templates.AllPaths().Select(path => Path.GetFileName(path)).Where(name => name.EndsWith("Dialog", StringComparison.Ordinal)))
            Content.Load<SceneObject>(dialog);
        foreach (var other in (string[])[nameof(DialogAssets.BattleMenu), nameof(CustomizeControls)])
            Content.Load<SceneObject>(other);
    }

    public void Dispose() => Server?.Dispose();
}
