using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A line between two rows of a league's leaderboard, with the name of the league to which players on one side of it will move.</summary>
public sealed class LeagueLeaderboardSpacer : Behaviour
{
    [Bound] private List<Graphic> m_tinted = [];
    [Bound] private SceneObject m_upArrow = null!;
    [Bound] private SceneObject m_downArrow = null!;
    [Bound] private Label m_name = null!;

    public void Prepare(LeagueLine line)
    {
        (m_upArrow.Active, m_downArrow.Active) = (line.IsUp, !line.IsUp);
        m_name.SetText(() => SeasonController.NameOf(line.Tier));
        foreach (var part in m_tinted)
            part.Colour = line.IsUp ? line.Tier.Color : ZorthColors.red;
    }
}
