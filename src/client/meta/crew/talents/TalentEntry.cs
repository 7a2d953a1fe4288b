using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>One level of a crew member, with the talent that it brings and the player level that it needs.</summary>
public sealed class TalentEntry : Behaviour
{
    /// <summary>The opacity of levels that the crew member has, and of later ones.</summary>
    private const float Reached = 1, Ahead = 0.7f;

    [Bound] private TextLocalizer m_level = null!;
    [Bound] private Label m_captainLevel = null!;
    [Bound] private TalentIcon m_icon = null!;
    [Bound] private SceneObject m_currentLevel = null!;
    [Bound] private ControlGroup m_fadeOut = null!;

    /// <summary>Highlights the next level, or those that are to be bought at once.</summary>
    [Bound] private SceneObject m_next = null!;

    [Bound] private Image m_nextTint = null!;
    [Bound] private SceneObject m_ropeBefore = null!;
    [Bound] private SceneObject m_ropeAfter = null!;
    private CrewRow m_row = null!;
    private CrewLevelRow m_levelRow = null!;
    private bool m_active;
    private int m_bought;

    public TalentIcon Icon => m_icon;

    public void Prepare(TalentsPanel panel, CrewRow crewrow, CrewLevelRow crewlevelrow)
    {
        (m_row, m_levelRow) = (crewrow, crewlevelrow);
        m_level.SetArguments(crewlevelrow.Level);
        m_captainLevel.Text = crewlevelrow.CaptainRequirement.ToString(CultureInfo.InvariantCulture);
        m_icon.Prepare(crewrow, crewlevelrow, TalentRow.Get(crewlevelrow.Talents[0]), panel);
    }

    public void RefreshIconStates()
    {
        m_icon.RefreshState();
        UpdateState();
    }

    private void UpdateState()
    {
        var (level, own) = (m_levelRow.Level, CrewController.GetLevel(m_row.ID));
        m_active = own >= level;
        var isOpen = Captain.Level >= m_levelRow.CaptainRequirement;
        m_currentLevel.Active = own == level;
        m_next.Active = m_bought > 0 ? level > own && level <= own + m_bought : own + 1 == level && isOpen;
        m_nextTint.Colour = m_icon.Talent.Color ?? m_row.Color;
        m_ropeBefore.Active = own + 1 >= level;
        m_ropeAfter.Active = m_active;
        m_level.Object.Active = m_active || isOpen || m_next.Active;
        m_captainLevel.Object.Active = !m_level.Object.Active;
        m_level.Text.Colour = m_next.Active ? Colour.Parse("sun") : m_active ? Colour.White : ZorthColors.disabled;
        m_fadeOut.Opacity = m_active || m_next.Active ? Reached : Ahead;
    }

    /// <param name="levels">How many levels the player is about to buy; 0 for none.</param>
    public void PreviewLevels(int levels)
    {
        m_bought = levels;
        RefreshIconStates();
    }
}
