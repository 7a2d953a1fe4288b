/*
 * Keeps a row of skill icons and tracks which one is selected. m_skills and m_skillIcons run in
 * parallel, with each icon at the index of its skill, so they must be changed together.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the skills of the watched player, without letting the spectator use them.</summary>
public sealed class ObserverSkills : Behaviour
{
    private const float IconSize = 140;

    private readonly List<Skill> m_skills = [];
    private readonly List<SkillIcon> m_skillIcons = [];
    private Skill? m_selectedSkill;
    private SkillIcon? m_selectedSkillIcon;

    public void ClearSkills()
    {
        // Removes everything below this object, so nothing lasting can be placed there.
        Object.DestroyChildren();
        m_skills.Clear();
        m_skillIcons.Clear();
        (m_selectedSkill, m_selectedSkillIcon) = (null, null);
    }

    public void AddSkill(Skill skill)
    {
        // The same skill is added again when its values change.
        if (m_skills.Contains(skill) || SkillIcon.Create(skill) is not { } icon)
            return;
        icon.Object.SetParent(Object);
        icon.Object.AddComponent<LayoutElement>(size => size.PreferredWidth = size.PreferredHeight = IconSize);
        icon.Object.Active = true;
        m_skills.Add(skill);
        m_skillIcons.Add(icon);
    }

    public void SelectSkill(Skill skill)
    {
        m_selectedSkillIcon?.SetSelected(false, organic: false);
        // A skill that was never added, for example because it has no icon, gives -1 and leaves
        // nothing selected.
        var at = m_skills.IndexOf(skill);
        (m_selectedSkill, m_selectedSkillIcon) = at < 0 ? (null, null) : (skill, m_skillIcons[at]);
        m_selectedSkillIcon?.SetSelected(true, organic: false);
    }

    public void SelectSkill(Skill? skill, SkillIcon? icon, bool activate, bool organic)
    {
        // The selection moves only to an activated skill that needs aiming and isn't selected yet.
        // In other cases the current icon is just marked again.
        if (skill != null && activate && skill.Static.Aiming != SkillAiming.Type.INSTANT && skill != m_selectedSkill)
        {
            m_selectedSkillIcon?.SetSelected(false, organic);
            (m_selectedSkill, m_selectedSkillIcon) = (skill, icon);
        }
        m_selectedSkillIcon?.SetSelected(true, organic);
    }
}
