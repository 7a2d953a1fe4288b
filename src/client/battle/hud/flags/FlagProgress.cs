/*
 * Moves two flag icons along a track on the HUD. OnCreate remembers the ends of the track, and
 * FindBases measures the way between the bases on the map, again whenever the observed team
 * changes. Each frame Show turns a flag's place in the world into a share of that way and puts its
 * icon there.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows how far each flag has come on its way to the other team's base.</summary>
public sealed class FlagProgress : Behaviour
{
    [Bound] private RectTransform m_friendlyFlag = null!;
    [Bound] private RectTransform m_enemyFlag = null!;
    [Bound] private SceneObject m_friendlyFlagGlow = null!;
    [Bound] private SceneObject m_enemyFlagGlow = null!;
    [Bound] private RectTransform m_friendlyBase = null!;
    [Bound] private RectTransform m_enemyBase = null!;
    /// <summary>
    /// The starts are HUD positions, read from the icons before these are moved onto their bases;
    /// each is also the end of the other flag's track. The base positions are in map units.
    /// </summary>
    private Vector2 m_friendlyFlagStart, m_enemyFlagStart, m_friendlyBasePos, m_enemyBasePos;
    private float m_distance, m_radius;

    protected override void OnCreate()
    {
        // In other modes it hides itself before it listens to anything, so FindBases never runs
        // without the bases it needs.
        if (!PlayedMap.ArenaRules.CaptureTheFlag())
        {
            Object.Active = false;
            return;
        }
        (m_friendlyFlagStart, m_enemyFlagStart) = (m_friendlyFlag.AnchoredPosition, m_enemyFlag.AnchoredPosition);
        (m_friendlyFlag.AnchoredPosition, m_enemyFlag.AnchoredPosition) = (m_friendlyBase.AnchoredPosition, m_enemyBase.AnchoredPosition);
        this.Listen(PlayedMap.OnObservedTeamChanged, FindBases);
        FindBases();
    }

    private void FindBases()
    {
        var bases = PlayedMap.CurrentMap!.team_bases;
        // Single throws unless the map has exactly one base for each of the two teams.
        var friendly = bases.Single(place => place.team == PlayedMap.PlayerTeam);
        var enemy = bases.Single(place => place.team == PlayedMap.EnemyTeam);
        m_friendlyBasePos = new Vector2(friendly.position_x, friendly.position_y);
        m_enemyBasePos = new Vector2(enemy.position_x, enemy.position_y);
        m_radius = friendly.radius;
        // The way ends at the edge of the far base and not at its middle: bases 100 apart with a
        // radius of 10 give 90.
        m_distance = Vector2.Distance(m_friendlyBasePos, m_enemyBasePos) - m_radius;
    }

    protected override void OnLateUpdate()
    {
        if (ArenaController.Instance is not { Flags: var flags })
            return;
        if (flags.TryGetValue(PlayedMap.PlayerTeam, out var own))
            Show(own, m_friendlyFlag, m_friendlyFlagGlow, m_friendlyBase, m_friendlyFlagStart, m_enemyFlagStart, m_enemyBasePos);
        if (flags.TryGetValue(PlayedMap.EnemyTeam, out var other))
            Show(other, m_enemyFlag, m_enemyFlagGlow, m_enemyBase, m_enemyFlagStart, m_friendlyFlagStart, m_friendlyBasePos);
    }

    private void Show(ArenaController.FlagState state, RectTransform icon, SceneObject glow, RectTransform home, Vector2 from, Vector2 to, Vector2 farBase)
    {
        glow.Active = state.State == ArenaController.FlagState.Status.ON_PLAYER;
        if (state.InBase)
        {
            icon.AnchoredPosition = home.AnchoredPosition;
            return;
        }
        // Without a flag object the icon stays where it was last.
        if (state.Flag?.Object.Transform.Position is not { } at)
            return;
        // With a way of 90 and a radius of 10, a flag 55 from the middle of the far base has 45
        // left to go, so its share is 0.5 and the icon stands halfway.
        icon.AnchoredPosition = from + (to - from) * ShareOfWay(new Vector2(at.X, at.Z), farBase, m_radius, m_distance);
    }

    /// <summary>The share of the way that a flag has come: 0 at its own base, 1 at the edge of the other one.</summary>
    public static float ShareOfWay(Vector2 flag, Vector2 farBase, float radius, float distance) =>
        Math.Clamp(Math.Clamp(distance - (Vector2.Distance(flag, farBase) - radius), 0, distance) / distance, 0, 1);
}
