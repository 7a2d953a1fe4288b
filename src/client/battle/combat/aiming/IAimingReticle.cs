namespace Zorth.Client.Battle.Combat;

/// <summary>The mark on the screen where the next shot goes. The template "AimingReticle" has one.</summary>
public interface IAimingReticle
{
    Skill? CurrentSkill { get; set; }

    /// <summary>By how many world units the target is out of range; negative if it is too near, 0 if a shot reaches it.</summary>
    float DistanceToReach { get; set; }

    /// <summary>The percentage of its damage that a hit does at this distance.</summary>
    int DamagePercentage { get; set; }
}
