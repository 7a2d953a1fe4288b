using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>The badge of a league with the mark of its division.</summary>
public sealed class LeagueIcon : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private Image? m_division;

    public void Prepare(uint leagueNumber, uint? divisionNumber = null)
    {
        m_icon.Sprite = SceneAssets.Get<Sprite>($"leagues/league_{leagueNumber}");
        if (m_division == null)
            return;
        m_division.Object.Active = divisionNumber != null;
        if (divisionNumber != null)
            m_division.Sprite = SceneAssets.Get<Sprite>($"leagues/league_div_{divisionNumber}");
    }
}
