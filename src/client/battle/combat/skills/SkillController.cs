/*
 * Holds one Skill object per player and skill index and routes the server's messages to it.
 * OnCreate subscribes to everything, including the messages about shots and buffs, and OnSkillData
 * creates or refreshes the skills that the other handlers look up. Ammo and weapon choices can
 * arrive before a player's first SkillData, so they wait in PlayerSkillState until OnSkillData
 * takes them up. Cooldowns of single skills live in Skill, and those that a player's skills share
 * live in PlayerSkillState.GlobalCooldown.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>Keeps the skills of all players as the server reports them: weapons, clips, cooldowns and shots.</summary>
public sealed partial class SkillController : SingletonBehaviour<SkillController>
{
    /// <summary>Raised when a skill is new or has changed.</summary>
    public static ZorthEvent<Skill> OnSkillDataChanged = new();

    /// <summary>Raised when the server reports that a player has selected a weapon.</summary>
    public static ZorthEvent<InstanceController.Player, Skill> OnWeaponSelected = new();

    public static ZorthEvent<ClearSkills> OnSkillsCleared = new();

    /// <summary>
    /// A player's entry appears with the first SkillData, and clearing the skills empties it
    /// without removing it. OnAmmo and OnSelectedWeapon take a missing entry as the sign to store
    /// their message for later.
    /// </summary>
    private readonly Dictionary<uint, Dictionary<uint, Skill>> m_skills = [];

    /// <summary>The skills by player id, then by the skill's index.</summary>
    public IReadOnlyDictionary<uint, Dictionary<uint, Skill>> Skills => m_skills;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<SkillData>(OnSkillData);
        this.Listen<Ammo>(OnAmmo);
        this.Listen<ClearSkills>(OnClearSkills);
        this.Listen<SelectedWeapon>(OnSelectedWeapon);
        this.Listen<ActivationRejectedByStun>(OnActivationRejectedByStun);
        this.Listen<CooldownChanged>(OnCooldownChanged);
        this.Listen(BuffSystem.OnStunChanged, UpdateStun);
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        ListenToShots();
        ListenToBuffs();
    }

    protected override void OnStart() => StartRoutine(ResetCooldownsWhenShown());

    /// <summary>
    /// Waits until the map is to be shown, then resets the shared cooldowns of the players known by
    /// then. Those whose ship is added later are reset in OnBoatAdded.
    /// </summary>
    private static IEnumerator ResetCooldownsWhenShown()
    {
        while (InstanceController.Instance is not { ShowMapReceived: true })
            yield return null;
        foreach (var player in InstanceController.Instance.Players.Values)
            player.Get<PlayerSkillState>().GlobalCooldown.ResetCooldowns();
    }

    private static InstanceController.Player? Find(uint player) => InstanceController.Instance?.Players.GetValueOrDefault(player);

    /// <summary>The skill whose weapon is on a ship's deck; null if it isn't known.</summary>
    public static Skill? ActiveSkill(Boat boat) =>
        boat.Player.Get<PlayerSkillState>().ActiveSkill is { } skill && skill.Dynamic.item_type_id == boat.ActiveWeaponID ? skill : null;

    /// <summary>Puts a skill's weapon on a ship's deck.</summary>
    public static void ChangeWeapon(Boat boat, Skill skill)
    {
        // ActiveSkill returns the stored skill only while its item type equals the ship's
        // ActiveWeaponID, so the two have to change together. A different weapon put on the ship
        // alone would make it return null.
        boat.Player.Get<PlayerSkillState>().ActiveSkill = skill;
        boat.ChangeWeapon(skill.Dynamic.item_type_id);
    }

    /// <summary>Resets all cooldowns of a player who comes with a new ship.</summary>
    private void OnBoatAdded(Boat boat)
    {
        boat.Player.Get<PlayerSkillState>().GlobalCooldown.ResetCooldowns();
        foreach (var skill in m_skills.GetValueOrDefault(boat.Player.ID)?.Values ?? Enumerable.Empty<Skill>())
            skill.ResetForNewShip();
    }

    /// <summary>
    /// Gets the player's id from BuffSystem.OnStunChanged, so a stun reaches the shared cooldown by
    /// way of the buffs.
    /// </summary>
    private void UpdateStun(uint player) => Find(player)?.Get<PlayerSkillState>().GlobalCooldown.UpdateStun(player);

    private IEnumerable<Skill> OwnSkills => m_skills.GetValueOrDefault(PlayedMap.PlayerID)?.Values ?? Enumerable.Empty<Skill>();

    private static bool FindPlayer(uint id, string message, [NotNullWhen(true)] out InstanceController.Player? player)
    {
        player = Find(id);
        if (player != null)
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
        // A known skill is refreshed in place. Its cooldown and latest activation number survive,
        // and references such as the player's ActiveSkill stay valid; a new object would lose all
        // that.
        if (skills.TryGetValue(message.index, out var skill))
            skill.Refresh(message);
        else
            skills[message.index] = skill = new Skill(message);
        var state = player.Get<PlayerSkillState>();
        var isSelected = state.SelectedWeapon == message.index;
        // The && binds tighter than the ||: either this weapon was selected, or none was and this
        // is the player's only skill. With nothing selected, the first skill to arrive goes on
        // deck, and the second makes the count 2 and changes nothing.
        if ((isSelected || state.SelectedWeapon == null && skills.Count == 1) && player.ActiveBoat is { } boat)
            ChangeWeapon(boat, skill);
        // Has to follow the refresh or construction above, which sets the clip itself and would
        // overwrite the count. If counts for indices 0 and 1 are waiting, the data for 0 uses up
        // one and leaves the other, and the data for 1 then empties the list and drops the
        // message.
        if (state.PendingAmmo is { } pending)
        {
            foreach (var clip in pending.skill_ammo.Where(clip => clip.skill_index == message.index))
                skill.OnAmmo(BattleClock.MakeFrame(pending.timestamp), clip);
            pending.skill_ammo.RemoveAll(clip => clip.skill_index == message.index);
            if (pending.skill_ammo.Count == 0)
                state.PendingAmmo = null;
        }
        // The events come last, so that listeners find the weapon on deck and the clip already up
        // to date.
        OnSkillDataChanged.Invoke(skill);
        if (isSelected)
            OnWeaponSelected.Invoke(player, skill);
    }

    private void OnSelectedWeapon(SelectedWeapon message)
    {
        if (!FindPlayer(message.player_id, "SelectedWeapon", out var player) || player.ActiveBoat is not { Dead: false } boat)
            return;
        // The player has no skills yet, so the index is kept, and OnSkillData puts the weapon on
        // deck and raises OnWeaponSelected when that skill arrives.
        if (!m_skills.TryGetValue(player.ID, out var skills))
        {
            player.Get<PlayerSkillState>().SelectedWeapon = message.index;
            return;
        }
        if (!skills.TryGetValue(message.index, out var skill))
            return;
        ChangeWeapon(boat, skill);
        OnWeaponSelected.Invoke(player, skill);
    }

    private void OnClearSkills(ClearSkills message)
    {
        foreach (var (player, skills) in m_skills)
        {
            // A message without a player id clears the skills of all players.
            if (!message.player_idSpecified || message.player_id == player)
                skills.Clear();
        }
        OnSkillsCleared.Invoke(message);
    }

    private void OnAmmo(Ammo message)
    {
        if (!FindPlayer(message.player_id, "Ammo", out var player))
            return;
        // A later message replaces one that is still waiting.
        if (!m_skills.TryGetValue(player.ID, out var skills))
        {
            player.Get<PlayerSkillState>().PendingAmmo = message;
            return;
        }
        // Skill.OnAmmo ignores a count that is no newer than its last known shot, so a late
        // message can't give back shots already fired. Indices without a skill are skipped.
        foreach (var clip in message.skill_ammo)
            skills.GetValueOrDefault(clip.skill_index)?.OnAmmo(BattleClock.MakeFrame(message.timestamp), clip);
    }

    /// <summary>
    /// Applies to the skills of this client's player. The begin is counted back from the given end
    /// by the skill's cooldown length.
    /// </summary>
    private void OnCooldownChanged(CooldownChanged message) =>
        m_skills.GetValueOrDefault(PlayedMap.PlayerID)?.GetValueOrDefault(message.skill_index)?.SetCooldownFromEnd(message.cooldown_end);

    // The server refused the activation, so its cooldown ends.
    private void OnActivationRejectedByStun(ActivationRejectedByStun message)
    {
        if (!message.userdataSpecified)
            return;
        // An end one frame back is already past: at frame 500 the cooldown ends at 499. A skill
        // that has fired again since has a higher number and keeps its cooldown.
        foreach (var skill in OwnSkills.Where(s => s.LatestActivationIndex == message.userdata))
            skill.SetCooldownFromEnd(BattleClock.Frame.Id - 1);
    }
}
