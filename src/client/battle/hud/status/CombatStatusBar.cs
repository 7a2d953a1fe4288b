using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Hud;

/// <summary>The bar at the top of a battle's screen. It shows kills or captured points, depending on the rules.</summary>
public sealed class CombatStatusBar : Behaviour
{
    [Bound] private SceneObject[] m_captureProgressCounters = [];
    [Bound] private SceneObject[] m_killCounters = [];

    protected override void OnEnable()
    {
        if (PlayedMap.MapData?.Type != Data.MapType.Type.ARENA)
        {
            Object.Destroy();
            return;
        }
        var captureMode = CombatHUD.CountsCapture;
        foreach (var counter in m_captureProgressCounters)
            counter.Active = captureMode;
        foreach (var counter in m_killCounters)
            counter.Active = !captureMode && PlayedMap.ArenaRules.MatchType() != Match.FFA;
    }
}
