using System.Globalization;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>A side's score; where the server counts none, the ships that the other side lost.</summary>
public sealed class KillCounter : Behaviour
{
    [Bound] private Label m_text = null!;
    [Bound] private bool m_playerTeam;
    private uint m_count, m_team;
    private bool m_useScore;

    protected override void OnStart()
    {
        m_team = m_playerTeam ? PlayedMap.PlayerTeam : PlayedMap.EnemyTeam;
        if (PlayedMap.ArenaInfo?.teams[(int)m_team] is { scoreSpecified: true } side)
        {
            (m_useScore, m_count) = (true, side.score);
            this.Listen(ArenaController.OnTeamScoreChange, OnTeamScoreChange);
        }
        else
        {
            this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        }
        Show();
    }

    private void OnTeamScoreChange(uint team, uint score)
    {
        if (team != m_team)
            return;
        m_count = score;
        Show();
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player.Team == m_team)
            return;
        m_count++;
        Show();
    }

    private void Show() => m_text.Text = m_count.ToString(CultureInfo.InvariantCulture);
}
