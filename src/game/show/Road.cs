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
public sealed class Road(Action<string> shoot)
{
    /// <summary>A place is seen once it stands still, and its dialogs too.</summary>
    private const double Settling = 0.8;

    /// <summary>By then the ships have met.</summary>
    private const double IntoBattle = 12;

    /// <summary>By then the pay is counted up.</summary>
    private const double Counting = 5;

    private readonly HashSet<string> m_seen = [];
    private string m_place = "";
    private double m_since;

    /// <summary>In the harbour again, with the battle's pay.</summary>
    public bool HasArrived => m_seen.Contains("home");

    public void Step()
    {
        var place = Place();
        if (place != m_place)
            (m_place, m_since) = (place, GameTime.RealTime);
        if (place == "" || GameTime.RealTime < m_since + (place switch { "battle" or "tutorial" => IntoBattle, "results" => Counting, _ => Settling }) || !m_seen.Add(place))
            return;
        shoot($"{m_seen.Count:00}-{place}");
        // What it teaches has been seen.
        if (place == "tutorial")
            CombatTutorialFlow.Instance?.EnterNameSelection();
    }

    private static string? Results() =>
        Scenes.FindOne<ArenaResultsUI>() is not { } page ? null : page.Object.Find("Page2") is { Active: true } ? "tables" : "results";

    private string Place()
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
            return Results() ?? (ArenaController.Instance is { IsBattleState: true } ? "battle" : "countdown");
        if (DialogManager.Instance?.TopMostDialog is { } dialog)
            return $"{dialog.Object.Name}-{dialog.GetInChildren<TextLocalizer>()?.TextID}";
        return m_seen.Contains("results") ? "home" : MatchMakingView.Instance.IsAlive() ? "matchmaking" : "harbour";
    }
}
