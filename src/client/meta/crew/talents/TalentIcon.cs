using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>A talent's picture and value. In a crew member's list it can be selected.</summary>
public sealed class TalentIcon : Behaviour
{
    /// <summary>The format for a share as a percentage.</summary>
    private const string Share = "+0.#%;-0.#%";

    [Bound] private Image m_background = null!;
    [Bound] private Image m_image = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Label m_value = null!;
    [Bound] private SceneObject m_selected = null!;
    [Bound] private SceneObject m_active = null!;
    private CrewRow m_row = null!;
    private TalentsPanel? m_panel;

    public TalentRow Talent { get; private set; } = null!;

    public CrewLevelRow LevelRow { get; private set; } = null!;

    public bool IsSelected { get; private set; }

    /// <param name="panel">The list in which the icon can be selected; null if it can't.</param>
    public void Prepare(CrewRow crewrow, CrewLevelRow crewlevelrow, TalentRow talent, TalentsPanel? panel)
    {
        (m_row, LevelRow, Talent, m_panel) = (crewrow, crewlevelrow, talent, panel);
        m_background.Colour = talent.Color ?? crewrow.Color;
        var hasPicture = talent.Type is TalentType.Type.PERK or TalentType.Type.RESOURCE;
        m_image.Object.Active = m_icon.Object.Active = hasPicture;
        m_image.Sprite = SceneAssets.GetOrDefault<Sprite>(talent.Image);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(talent.Icon);
        m_value.SetText(() => ValueOf(talent));
        RefreshState();
    }

    /// <summary>The talent's bonus as text; empty if it has no number.</summary>
    /// <param name="times">On how many levels the crew member has the talent: the bonuses are added up.</param>
    public static string ValueOf(TalentRow talent, int times = 1)
    {
        if (talent.Type == TalentType.Type.RESOURCE)
            return ((talent.SCItemBonus ?? talent.SCCrewBonus ?? 0) * times).ToString(Share, CultureInfo.InvariantCulture);
        if (talent.Type != TalentType.Type.PERK || CrewPerksRow.GetOrDefault(talent.PerkID.FirstOrDefault()) is not { AttributeValue: not null, AttributeOperation: not null } perk)
            return "";
        return (perk.GetDisplayValue() * times).ToString(Localization.Instance.Get(perk.GetDisplayFormat() ?? ""), StringUtils.Culture);
    }

    public void RefreshState()
    {
        m_active.Active = CrewController.GetLevel(m_row.ID) >= LevelRow.Level;
        var isSelected = m_panel != null && m_panel.SelectedTalentLevel == LevelRow.Level;
        if (isSelected != IsSelected)
            Select(isSelected);
        m_selected.Active = isSelected && m_panel is not { IsBuying: true };
    }

    public void Select(bool selected)
    {
        IsSelected = m_selected.Active = selected;
        if (!selected)
            return;
        CrewController.OnTalentSelected.Invoke();
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.SELECT_TALENT);
    }

    public void Clicked() => m_panel?.SelectTalent(this);
}
