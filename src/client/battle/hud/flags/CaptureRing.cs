using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>The rings on the water that sides fight for, in the colour of who takes them.</summary>
public sealed class CaptureRing : Behaviour
{
    private static readonly Colour s_free = Colour.Parse("#FAF6E8/0.7"), s_own = Colour.Parse("#5CE6D6/0.85"), s_other = Colour.Parse("#FF8166/0.85");

    [Bound] private SceneObject m_ringPrefab = null!;
    private readonly List<(WaterCircle Circle, float Radius)> m_rings = [];
    private uint? m_side;

    /// <summary>One ring, and more where holding them is what the battle is about.</summary>
    public static IEnumerable<MapArea> Areas
    {
        get
        {
            var rules = PlayedMap.ArenaRules;
            var rings = rules.Capture() ? InstanceController.Instance?.MapFile?.Rings ?? [] : [];
            return rules.GuessGameMode() == ArenaRulesExtensions.GameMode.POINT_CONTROL ? rings : rings.Take(1);
        }
    }

    protected override void OnStart()
    {
        if (ArenaController.Instance == null)
            return;
        foreach (var area in Areas)
        {
            var made = m_ringPrefab.CopyDetached("Ring");
            made.Transform.LocalPosition = new System.Numerics.Vector3(area.Place.X, 0, area.Place.Y);
            made.Active = true;
            made.SetParent(Object);
            m_rings.Add((made.Require<WaterCircle>(), area.Radius));
        }
        Paint();
        this.Listen<CaptureState>(OnCaptureState);
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
    }

    private void OnCaptureState(CaptureState message)
    {
        m_side = message.scores.LastOrDefault()?.team_index;
        Paint();
    }

    private void Paint()
    {
        var colour = m_side == null ? s_free : m_side == PlayedMap.PlayerTeam ? s_own : s_other;
        foreach (var (circle, radius) in m_rings)
            circle.Set(radius, colour);
    }
}
