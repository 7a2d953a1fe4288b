/*
 * Lists the levels of a crew member with their talents, and describes the talent that comes next.
 * Prepare rebuilds the entries for another member and then calls Refresh, which alone is enough
 * when only the member's level has changed.
 */
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>What an officer adds with each level.</summary>
public sealed class TalentsPanel : Behaviour
{
    [Bound] private SceneObject m_entryPrefab = null!;
    [Bound] private SceneObject m_content = null!;
    [Bound] private TextLocalizer m_description = null!;
    private readonly List<TalentEntry> m_entries = [];
    private CrewRow? m_row;

    public void Prepare(CrewRow row)
    {
        m_row = row;
        m_content.DestroyChildren();
        // Emptied together with the children, or Refresh would go on to use entries that have been
        // destroyed.
        m_entries.Clear();
        foreach (var level in StaticData.CrewLevels.Where(level => level.IDText == row.IDText))
        {
            var entry = m_entryPrefab.Copy(m_content).Require<TalentEntry>();
            entry.Prepare(row, level);
            m_entries.Add(entry);
        }
        Refresh();
    }

    public void Refresh()
    {
        if (m_row == null)
            return;
        foreach (var entry in m_entries)
            entry.RefreshState();
        // Level 3 of 10 gives 4, while 10 of 10 stays 10, so the last talent remains described at
        // the highest level.
        var next = Math.Min(CrewController.GetLevel(m_row.ID) + 1, CrewController.GetMaxLevel(m_row.ID));
        if (m_entries.Find(entry => entry.Level == next)?.Talent is { } talent)
            Describe(talent);
    }

    private void Describe(TalentRow talent)
    {
        var perk = talent.PerkID.Count > 0 ? CrewPerksRow.GetOrDefault(talent.PerkID[0]) : null;
        var texts = Localization.Instance;
        // The text takes its arguments by position, so a missing perk, group or icon passes 0 or
        // an empty text to keep the later ones in place.
        m_description.SetTextAndArguments(talent.TalentDescription, perk?.GetDisplayValue() ?? 0, perk?.SkillGroupName is { } group ? texts.Get(group) : "",
            talent.IconDescription is { } icon ? texts.Get(icon) : "", 0, talent.SCCrewBonus, talent.SCItemBonus);
    }
}
