using System.Globalization;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a team's score, or the number of ships that the other team has lost if the server sends no score.</summary>
public sealed class KillCounter : Behaviour
{
    [Bound] private Label m_text = null!;
    [Bound] private bool m_playerTeam;

    /// <summary>The team of each ship that was sunk.</summary>
    private readonly List<uint> m_lost = [];
    private bool m_useScore;

    protected override void OnStart()
    {
        m_useScore = Side is { scoreSpecified: true };
        if (m_useScore)
            this.Listen(ArenaController.OnTeamScoreChange, OnTeamScoreChange);
        else
            this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(PlayedMap.OnObservedTeamChanged, Show);
        Show();
    }

    private uint Team => m_playerTeam ? PlayedMap.PlayerTeam : PlayedMap.EnemyTeam;

    private ArenaInfo.Team? Side => PlayedMap.ArenaInfo?.teams[(int)Team];

    private void OnTeamScoreChange(uint team, uint score) => Show();

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        m_lost.Add(player.Team);
        Show();
    }

    private void Show() => m_text.Text = (m_useScore ? (int)Side!.score : m_lost.Count(team => team != Team)).ToString(CultureInfo.InvariantCulture);
}
