using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Takes a picture of each place on the way from the splash through a battle and back, while the demonstration plays.</summary>
public sealed class Road(Action<string> savePicture)
{
    /// <summary>Seconds until a place and its dialogs have stopped moving and the picture can be taken.</summary>
    private const double UsualDelay = 0.8;

    /// <summary>Seconds until the ships of a battle have met.</summary>
    private const double BattleDelay = 12;

    /// <summary>Seconds until the results are counted up.</summary>
    private const double ResultsDelay = 5;

    private readonly HashSet<string> m_pictured = [];
    private string m_place = "";
    private double m_since;

    /// <summary>Whether the game is back in the harbour after its battle.</summary>
    public bool HasArrived => m_pictured.Contains("home");

    /// <summary>Takes the picture of the present place if it is due; call it in every frame.</summary>
    public void Step()
    {
        var place = FindPlace();
        if (place != m_place)
            (m_place, m_since) = (place, GameTime.RealTime);
        if (place == "" || GameTime.RealTime < m_since + (place switch { "battle" or "tutorial" => BattleDelay, "results" => ResultsDelay, _ => UsualDelay }) || !m_pictured.Add(place))
            return;
        savePicture($"{m_pictured.Count:00}-{place}");
        // One picture of the tutorial's battle is enough: go on to its last step.
        if (place == "tutorial")
            CombatTutorialFlow.Instance?.EnterNameSelection();
    }

    /// <summary>Which page of the results is open; null if none is.</summary>
    private static string? ResultsPage() =>
        Scenes.FindOne<ArenaResultsUI>() is not { } page ? null : page.Object.Find("Page2") is { Active: true } ? "tables" : "results";

    /// <summary>A name for what the game shows now; empty while nothing is to be pictured.</summary>
    private string FindPlace()
    {
        if (Scenes.ActiveName == "Splashes")
            return "splash";
        if (LoadingScreen.Instance.IsAlive())
            return PlayedMap.CurrentMap == null ? "loading" : "loading-" + PlayedMap.MapData?.FileName;
        if (InstanceController.Instance is not { ShowMapReceived: true })
            return "";
        if (CombatTutorialFlow.Instance != null && DialogManager.Instance is not { TopMostDialog: not null })
            return "tutorial";
        if (!PlayedMap.IsHub && CombatTutorialFlow.Instance == null)
            return ResultsPage() ?? (ArenaController.Instance is { IsBattleState: true } ? "battle" : "countdown");
        if (DialogManager.Instance?.TopMostDialog is { } dialog)
            return $"{dialog.Object.Name}-{dialog.GetInChildren<TextLocalizer>()?.TextID}";
        return m_pictured.Contains("results") ? "home" : MatchMakingView.Instance.IsAlive() ? "matchmaking" : "harbour";
    }
}
