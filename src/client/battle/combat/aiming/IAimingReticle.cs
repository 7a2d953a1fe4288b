namespace Zorth.Client.Battle.Combat;

/// <summary>The mark on the screen where the next shot goes; "AimingReticle" carries one.</summary>
public interface IAimingReticle
{
    Skill? CurrentSkill { get; set; }

    /// <summary>How much too far off the target is for the weapon, in world units; negative if it is too near, 0 if a shot reaches it.</summary>
    float DistanceToReach { get; set; }

    /// <summary>What a hit does at this distance; 100 is all.</summary>
    int DamagePercentage { get; set; }
}
