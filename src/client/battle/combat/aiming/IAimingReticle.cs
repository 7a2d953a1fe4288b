namespace Zorth.Battle;

/// <summary>The mark on the screen where the next shot goes; "AimingReticle" carries one.</summary>
public interface IAimingReticle
{
    Skill? CurrentSkill { get; set; }

    /// <summary>How far the target lies outside the weapon's range, in world units; 0 within it.</summary>
    float DistanceToReach { get; set; }

    /// <summary>1 with the aim on the target, less the further it is off.</summary>
    float DistanceAlpha { get; set; }

    /// <summary>What a hit does at this distance; 100 is all.</summary>
    int DamagePercentage { get; set; }
}
