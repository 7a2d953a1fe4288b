using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;

namespace Zorth.Battle;

// What each player has on board, as the server tells it: weapons, clips, pauses.
public sealed partial class InstanceController
{
    /// <summary>A skill is new, or has other figures.</summary>
    public static ZorthEvent<Skill> OnSkillDataChanged = new();

    private readonly Dictionary<uint, Dictionary<uint, Skill>> m_skills = [];

    /// <summary>By player, then by the skill's index.</summary>
    public IReadOnlyDictionary<uint, Dictionary<uint, Skill>> Skills => m_skills;

    private void ListenToSkills()
    {
        this.Listen<SkillData>(OnSkillData);
        this.Listen<Ammo>(OnAmmo);
        this.Listen<ClearSkills>(OnClearSkills);
        this.Listen<SelectedWeapon>(OnSelectedWeapon);
        this.Listen<ActivationRejectedByStun>(OnActivationRejectedByStun);
        this.Listen<CooldownChanged>(OnCooldownChanged);
        this.Listen(BuffSystem.OnStunChanged, UpdateStun);
        ListenToShots();
    }

    private void UpdateStun(uint player)
    {
        if (m_players.TryGetValue(player, out var stunned))
            stunned.GlobalCooldown.UpdateStun(player);
    }

    private IEnumerable<Skill> OwnSkills => m_skills.GetValueOrDefault(PlayerID)?.Values ?? Enumerable.Empty<Skill>();

    private bool FindPlayer(uint id, string message, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Player? player)
    {
        if (m_players.TryGetValue(id, out player))
            return true;
        Log.Warning($"{message} received for player who does not exist! ID: {id}");
        return false;
    }

    private void OnSkillData(SkillData message)
    {
        if (!FindPlayer(message.player_id, "SkillData", out var player))
            return;
        if (!m_skills.TryGetValue(player.ID, out var skills))
            m_skills[player.ID] = skills = [];
        if (skills.TryGetValue(message.index, out var skill))
        {
            skill.Refresh(message);
        }
        else
        {
            skills[message.index] = skill = new Skill(message);
            if (player.ID == PlayerID)
                CombatSkills.Instance?.AddSkill(skill);
        }
        if (player.SelectedWeapon == message.index)
        {
            player.ActiveBoat?.ChangeWeapon(message.item_type_id, skill);
            if (player.ID == PlayerID)
                CombatSkills.Instance?.SelectSkill(message.index);
        }
        else if (player.SelectedWeapon == null && skills.Count == 1)
        {
            player.ActiveBoat?.ChangeWeapon(message.item_type_id, skill);
        }
        if (player.PendingAmmo is { } pending)
        {
            foreach (var clip in pending.skill_ammo.Where(clip => clip.skill_index == message.index))
                skill.OnAmmo(BattleClock.MakeFrame(pending.timestamp), clip);
            pending.skill_ammo.RemoveAll(clip => clip.skill_index == message.index);
            if (pending.skill_ammo.Count == 0)
                player.PendingAmmo = null;
        }
        OnSkillDataChanged.Invoke(skill);
    }

    private void OnSelectedWeapon(SelectedWeapon message)
    {
        if (!FindPlayer(message.player_id, "SelectedWeapon", out var player) || player.ActiveBoat is not { Dead: false } boat)
            return;
        if (!m_skills.TryGetValue(player.ID, out var skills))
        {
            player.SelectedWeapon = message.index;
            return;
        }
        if (!skills.TryGetValue(message.index, out var skill))
            return;
        boat.ChangeWeapon(skill.Dynamic.item_type_id, skill);
        if (player.ID == PlayerID)
            CombatSkills.Instance?.SelectSkill(message.index);
        OnWeaponSelected.Invoke(player, skill);
    }

    /// <summary>Somebody took another weapon, as the server tells it; a spectator's view of his skills follows.</summary>
    public static ZorthEvent<Player, Skill> OnWeaponSelected = new();

    private void OnClearSkills(ClearSkills message)
    {
        if (!message.player_idSpecified || message.player_id == CurrentPlayerBoat?.Player.ID)
            CombatSkills.Instance?.ClearSkills();
        foreach (var (player, skills) in m_skills)
        {
            if (!message.player_idSpecified || message.player_id == player)
                skills.Clear();
        }
        OnSkillsCleared.Invoke(message);
    }

    private void OnAmmo(Ammo message)
    {
        if (!FindPlayer(message.player_id, "Ammo", out var player))
            return;
        if (!m_skills.TryGetValue(player.ID, out var skills))
        {
            player.PendingAmmo = message;
            return;
        }
        foreach (var clip in message.skill_ammo)
            skills.GetValueOrDefault(clip.skill_index)?.OnAmmo(BattleClock.MakeFrame(message.timestamp), clip);
    }

    private void OnCooldownChanged(CooldownChanged message) =>
        m_skills.GetValueOrDefault(PlayerID)?.GetValueOrDefault(message.skill_index)?.SetCooldownFromEnd(message.cooldown_end);

    // Refused, so there is nothing to wait for.
    private void OnActivationRejectedByStun(ActivationRejectedByStun message)
    {
        if (!message.userdataSpecified)
            return;
        foreach (var skill in OwnSkills.Where(s => s.LatestActivationIndex == message.userdata))
            skill.SetCooldownFromEnd(BattleClock.Frame.Id - 1);
    }
}
