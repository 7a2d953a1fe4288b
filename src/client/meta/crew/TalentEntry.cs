/*
 * Draws one level in the list of a crew member's talents. Prepare stores the rows and sets what
 * stays the same, and RefreshState compares the entry's level with the member's current one.
 * Prepare has to come first, because Level and RefreshState read the rows it stores.
 */
using System.Globalization;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>One level of an officer with the talent it brings.</summary>
public sealed class TalentEntry : Behaviour
{
    [Bound] private Label m_level = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Label m_value = null!;
    [Bound] private SceneObject m_currentLevel = null!;
    [Bound] private ControlGroup m_fadeOut = null!;
    private CrewRow m_row = null!;
    private CrewLevelRow m_levelRow = null!;

    public int Level => m_levelRow.Level;

    public TalentRow? Talent { get; private set; }

    public void Prepare(CrewRow crewrow, CrewLevelRow crewlevelrow)
    {
        (m_row, m_levelRow) = (crewrow, crewlevelrow);
        m_level.Text = crewlevelrow.Level.ToString();
        // Only the first talent of a level counts, as in CrewController.AddTalent.
        Talent = crewlevelrow.Talents is [var id, ..] ? TalentRow.Get(id) : null;
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(Talent?.Icon);
        m_value.Text = ValueOf(Talent);
    }

    private static string ValueOf(TalentRow? talent)
    {
        // The item bonus goes before the crew bonus, and both before a perk. Only null falls
        // through, so a bonus of 0 is still shown. The format multiplies by 100: 0.125 becomes
        // "+12.5%" and -0.05 becomes "-5%".
        if ((talent?.SCItemBonus ?? talent?.SCCrewBonus) is { } bonus)
            return bonus.ToString("+0.#%;-0.#%", CultureInfo.InvariantCulture);
        if (talent is not { PerkID: [var id, ..] } || CrewPerksRow.GetOrDefault(id) is not { AttributeValue: not null } perk)
            return "";
        return perk.GetDisplayValue().ToString(Localization.Instance.Get(perk.GetDisplayFormat() ?? ""), CultureInfo.InvariantCulture);
    }

    public void RefreshState()
    {
        var level = CrewController.GetLevel(m_row.ID);
        // For a member at level 3, entry 3 is marked as current, entries up to 3 are white and
        // opaque, and entry 4 is grey at 0.7.
        m_currentLevel.Active = level == Level;
        m_level.Colour = level >= Level ? Colour.White : ZorthColors.disabled;
        m_fadeOut.Opacity = level >= Level ? 1 : 0.7f;
    }
}
