/*
 * Draws a team's base through its WaterCircle, in a colour that depends on the observed team and
 * is painted again when that changes.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>A team's base in a battle for flags, shown as a circle on the water.</summary>
public sealed class TeamBase : Behaviour, ITeamBase
{
    [Bound] private float m_radius = 3;
    [Bound] private WaterCircle m_indicator = null!;

    public float Radius { get => m_radius; set => m_radius = value; }

    public uint Team { get; set; }

    protected override void OnStart()
    {
        // Bases mean nothing in other modes, so the circle is hidden and this behaviour destroyed
        // before it listens or paints.
        if (!PlayedMap.ArenaRules.CaptureTheFlag())
        {
            m_indicator.Object.Active = false;
            Destroy();
            return;
        }
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
        Paint();
    }

    private void Paint() => m_indicator.Set(m_radius, Team == PlayedMap.PlayerTeam ? ZorthColors.friendly : ZorthColors.enemy);
}
