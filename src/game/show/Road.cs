using Zorth.Battle;
using Zorth.Engine;
using Zorth.Startup;
using Zorth.UI;

namespace Zorth.Game;

/// <summary>Takes a picture of each place on the way from the splash into a battle, while the demonstration plays.</summary>
public sealed class Road(Action<string> shoot)
{
    /// <summary>A place is seen once it stands still, and its dialogs too.</summary>
    private const double Settling = 0.8;

    /// <summary>By then the ships have met.</summary>
    private const double IntoBattle = 12;

    private readonly HashSet<string> m_seen = [];
    private string m_place = "";
    private double m_since;

    public bool HasArrived => m_seen.Contains("battle");

    public void Step()
    {
        var place = Place();
        if (place != m_place)
            (m_place, m_since) = (place, GameTime.RealTime);
        if (place == "" || GameTime.RealTime < m_since + (place == "battle" ? IntoBattle : Settling) || !m_seen.Add(place))
            return;
        shoot($"{m_seen.Count:00}-{place}");
    }

    private static string Place()
    {
        if (Scenes.ActiveName == "Splashes")
            return "splash";
        if (LoadingScreen.Instance.IsAlive())
            return InstanceController.CurrentMap == null ? "loading" : "loading-" + InstanceController.MapData?.FileName;
        if (InstanceController.Instance is not { ShowMapReceived: true })
            return "";
        if (!InstanceController.IsHub)
            return ArenaController.Instance is { IsBattleState: true } ? "battle" : "countdown";
        return DialogManager.Instance?.TopMostDialog is { } dialog ? dialog.Object.Name : Meta.MatchMakingView.Instance.IsAlive() ? "matchmaking" : "harbour";
    }
}
