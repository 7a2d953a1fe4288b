using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>The bar with the skills of the player's ship: it selects weapons, and fires abilities that need no aim.</summary>
public sealed class CombatSkills : SingletonBehaviour<CombatSkills>
{
    private readonly List<Skill> m_skills = [];
    private readonly List<ISkillIcon?> m_skillIcons = [];
    private Skill? m_selectedSkill;
    private ISkillIcon? m_selectedSkillIcon;

    /// <summary>Whether the server was told of the weapon that was selected automatically. That is necessary only once in a battle.</summary>
    private bool m_hasReported;

    /// <summary>An ability that was pressed during the cooldown that all skills share: it is used when that is over.</summary>
    private Skill? m_waitingAbility;

    /// <summary>The skills in the order in which the server sent them.</summary>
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
                KeepDuringCooldown(skill);
            SelectSkill(skill, icon, activate: true, organic: true, notifyServer: true);
        });
        m_skills.Add(skill);
        m_skillIcons.Add(icon);
        if (m_selectedSkill != null)
            return;
        SelectSkill(skill, icon, activate: false, organic: true, notifyServer: !m_hasReported);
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
        m_waitingAbility = null;
    }

    /// <summary>Remembers a pressed ability if only the shared cooldown prevents it now. It replaces one that waits already.</summary>
    private void KeepDuringCooldown(Skill skill)
    {
        if (skill.Static.Aiming == SkillAiming.Type.INSTANT && skill.IsOnlyPaused)
            m_waitingAbility = skill;
    }

    protected override void OnUpdate()
    {
        if (m_waitingAbility is not { } ability || ability.IsOnlyPaused)
            return;
        m_waitingAbility = null;
        if (ArenaController.Instance is not { IsBattleState: false } && InstanceController.Instance?.CurrentPlayerBoat is { Dead: false })
            Aiming.Instance?.Fire(ability);
    }

    /// <summary>Forgets a waiting ability when the bar is hidden, since the ship or the battle has ended.</summary>
    protected override void OnDisable() => m_waitingAbility = null;

    /// <summary>Selects a weapon, or fires an ability that needs no aim.</summary>
    /// <param name="activate">Whether to fire it if it needs no aim.</param>
    /// <param name="organic">Whether the player chose it. The server's choice is applied even if it is selected already.</param>
    public void SelectSkill(Skill skill, ISkillIcon? icon, bool activate, bool organic, bool notifyServer)
    {
        if (activate && skill.Static.Aiming == SkillAiming.Type.INSTANT)
        {
            Aiming.Instance?.Fire(skill);
        }
        else if (skill != m_selectedSkill || !organic)
        {
            // Nobody has changed a weapon when a ship gets her first one, or the server tells which one is in hand.
            if (organic && m_selectedSkill != null)
                AudioPlayerWrapper.PostEvent("sfx/weapons/weapon_change");
            m_selectedSkillIcon?.SetSelected(false, organic);
            (m_selectedSkill, m_selectedSkillIcon) = (skill, icon);
            Aiming.Instance?.SetSelectedSkill(skill);
            if (InstanceController.Instance?.CurrentPlayerBoat is { } boat)
                SkillController.ChangeWeapon(boat, skill);
            if (notifyServer)
                RealtimeConnection.Send(new SelectedWeapon { index = skill.Dynamic.index });
        }
        m_selectedSkillIcon?.SetSelected(true, organic);
    }

    /// <summary>Selects the skill that the server has chosen, by the server's index.</summary>
    public void SelectSkill(uint index)
    {
        var at = m_skills.FindIndex(s => s.Dynamic.index == index);
        if (at >= 0)
            SelectSkill(m_skills[at], m_skillIcons[at], activate: false, organic: false, notifyServer: false);
    }

    /// <summary>Selects the next weapon that is aimed.</summary>
    /// <param name="direction">1 for the one after the selected weapon, -1 for the one before it.</param>
    public void SelectNextActivatable(int direction)
    {
        var selected = m_selectedSkill == null ? -1 : m_skills.IndexOf(m_selectedSkill);
        for (var i = 0; i < m_skills.Count; i++)
        {
            var at = Maths.WrapIndex(selected + direction + i, m_skills.Count);
            if (m_skills[at].Static.Aiming == SkillAiming.Type.INSTANT)
                continue;
            ClickSkill(at);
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
            ClickSkill(at);
            return;
        }
    }

    /// <summary>Does what a click on a skill's button does.</summary>
    /// <param name="at">The button's index on the bar.</param>
    public void ClickSkill(int at)
    {
        KeepDuringCooldown(m_skills[at]);
        SelectSkill(m_skills[at], m_skillIcons[at], activate: true, organic: true, notifyServer: true);
    }
}
