using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>What holds for all skills of a player at once.</summary>
public sealed class PlayerSkillState
{
    /// <summary>What keeps all of them from firing. Change it here, not in a copy.</summary>
    public SkillSystem.GlobalCooldown GlobalCooldown;

    /// <summary>The one whose weapon was last put on deck.</summary>
    public Skill? ActiveSkill;

    /// <summary>A weapon chosen before the skills were known.</summary>
    public uint? SelectedWeapon;

    /// <summary>Ammunition told before the skills were known.</summary>
    public Ammo? PendingAmmo;
}
