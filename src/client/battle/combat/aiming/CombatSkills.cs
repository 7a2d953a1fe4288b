using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>The own ship's skills in a battle: which weapon is selected, and what fires at once.</summary>
public sealed class CombatSkills : SingletonBehaviour<CombatSkills>
{
    private readonly List<Skill> m_skills = [];
    private readonly List<ISkillIcon?> m_skillIcons = [];
    private Skill? m_selectedSkill;
    private ISkillIcon? m_selectedSkillIcon;

    /// <summary>The first choice after each clearing is silent.</summary>
    private bool m_playWeaponChangeSfx;

    /// <summary>The server knows what is in hand: of the bar's own choices it hears the battle's first.</summary>
    private bool m_hasReported;

    /// <summary>A tool that was pressed in the pause after a shot or another tool: it is used when that is over.</summary>
    private Skill? m_nextTool;

    /// <summary>In the order in which the server named them.</summary>
    public IReadOnlyList<Skill> Skills => m_skills;

    public Skill? SelectedSkill => m_selectedSkill;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen(SkillController.OnSkillDataChanged, OnSkillDataChanged);
        this.Listen(SkillController.OnWeaponSelected, OnWeaponSelected);
        this.Listen(SkillController.OnSkillsCleared, OnSkillsCleared);
    }

    private void OnSkillDataChanged(Skill skill)
    {
        if (skill.Player == PlayedMap.PlayerID && !m_skills.Contains(skill))
            AddSkill(skill);
    }

    private void OnWeaponSelected(InstanceController.Player player, Skill skill)
    {
        if (player.ID == PlayedMap.PlayerID)
            SelectSkill(skill.Dynamic.index);
    }

    private void OnSkillsCleared(ClearSkills message)
    {
        if (!message.player_idSpecified || message.player_id == InstanceController.Instance?.CurrentPlayerBoat?.Player.ID)
            ClearSkills();
    }

    public void AddSkill(Skill skill)
    {
        var icon = MakeIcon(skill);
        icon?.SetClickAction(() =>
        {
            if (icon.IsBeingPressed)
                KeepIfPaused(skill);
            SelectSkill(skill, icon, true, true, true);
        });
        m_skills.Add(skill);
        m_skillIcons.Add(icon);
        if (m_selectedSkill != null)
            return;
        SelectSkill(skill, icon, false, true, !m_hasReported);
        m_hasReported = true;
    }

    private ISkillIcon? MakeIcon(Skill skill)
    {
        if (ResourcesCache.Load<SceneObject>("SkillIcon")?.CopyDetached() is not { } made || made.Get<ISkillIcon>() is not { } icon)
            return null;
        icon.SetSkill(skill);
        made.SetParent(Object);
        made.Active = true;
        return icon;
    }

    public void ClearSkills()
    {
        Object.DestroyChildren();
        m_skills.Clear();
        m_skillIcons.Clear();
        m_selectedSkill = null;
        m_selectedSkillIcon = null;
        m_nextTool = null;
        m_playWeaponChangeSfx = false;
    }

    /// <summary>Keeps the press on a tool that only the common pause holds back, in place of a tool that waits already.</summary>
    private void KeepIfPaused(Skill skill)
    {
        if (skill.Static.Aiming == SkillAiming.Type.INSTANT && skill.IsOnlyPaused)
            m_nextTool = skill;
    }

    protected override void OnUpdate()
    {
        if (m_nextTool is not { } tool || tool.IsOnlyPaused)
            return;
        m_nextTool = null;
        if (ArenaController.Instance is not { IsBattleState: false } && InstanceController.Instance?.CurrentPlayerBoat is { Dead: false })
            Aiming.Instance?.Fire(tool);
    }

    /// <summary>The bar goes with the ship and with the battle.</summary>
    protected override void OnDisable() => m_nextTool = null;

    /// <param name="activate">Fire it if it needs no aim.</param>
    /// <param name="organic">The player's choice. The server's is applied anew even if nothing changed.</param>
    public void SelectSkill(Skill skill, ISkillIcon? icon, bool activate, bool organic, bool notifyServer)
    {
        if (activate && skill.Static.Aiming == SkillAiming.Type.INSTANT)
        {
            Aiming.Instance?.Fire(skill);
        }
        else if (skill != m_selectedSkill || !organic)
        {
            m_selectedSkillIcon?.SetSelected(false, organic);
            (m_selectedSkill, m_selectedSkillIcon) = (skill, icon);
            Aiming.Instance?.SetSelectedSkill(skill);
            if (InstanceController.Instance?.CurrentPlayerBoat is { } boat)
                SkillController.ChangeWeapon(boat, skill);
            if (notifyServer)
                RealtimeConnection.Send(new SelectedWeapon { index = skill.Dynamic.index });
            if (m_playWeaponChangeSfx)
                AudioPlayerWrapper.PostEvent("sfx/weapons/weapon_change");
            m_playWeaponChangeSfx = true;
        }
        m_selectedSkillIcon?.SetSelected(true, organic);
    }

    /// <summary>The server's choice, by the skill's own index.</summary>
    public void SelectSkill(uint index)
    {
        var at = m_skills.FindIndex(s => s.Dynamic.index == index);
        if (at >= 0)
            SelectSkill(m_skills[at], m_skillIcons[at], false, false, false);
    }

    /// <summary>The next weapon to aim; 1 for the one behind, -1 for the one before.</summary>
    public void SelectNextActivatable(int direction)
    {
        var selected = m_selectedSkill == null ? -1 : m_skills.IndexOf(m_selectedSkill);
        for (var i = 0; i < m_skills.Count; i++)
        {
            var at = Maths.WrapIndex(selected + direction + i, m_skills.Count);
            if (m_skills[at].Static.Aiming == SkillAiming.Type.INSTANT)
                continue;
            Choose(at);
            return;
        }
    }

    /// <summary>Fires the n-th ability that needs no aim.</summary>
    public void SelectInstant(int n)
    {
        for (var at = 0; at < m_skills.Count; at++)
        {
            if (m_skills[at].Static.Aiming != SkillAiming.Type.INSTANT || n-- > 0)
                continue;
            Choose(at);
            return;
        }
    }

    /// <summary>As a tap on the button at that place of the bar.</summary>
    public void Choose(int at)
    {
        KeepIfPaused(m_skills[at]);
        SelectSkill(m_skills[at], m_skillIcons[at], true, true, true);
    }
}
