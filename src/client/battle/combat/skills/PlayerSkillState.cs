using Zorth.Proto;

namespace Zorth.Client.Battle.Combat;

/// <summary>The state that all skills of a player share.</summary>
public sealed class PlayerSkillState
{
    /// <summary>The cooldown of all skills. This is a struct: change it here, not in a copy.</summary>
    public SkillSystem.GlobalCooldown GlobalCooldown;

    /// <summary>The skill whose weapon was last put on the ship's deck.</summary>
    public Skill? ActiveSkill;

    /// <summary>The index of a weapon that was selected before the skills were known.</summary>
    public uint? SelectedWeapon;

    /// <summary>The ammunition that was received before the skills were known.</summary>
    public Ammo? PendingAmmo;
}
