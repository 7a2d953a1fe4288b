namespace Zorth.Battle;

public sealed partial class InstanceController
{
    /// <summary>A player of the map; one object for everybody who asks.</summary>
    public sealed class Player
    {
        public uint ID;
        public string Name = "";
        public uint Team;

        /// <summary>Players with the same number queued together; 0 for none.</summary>
        public uint Fleet;

        public Boat? ActiveBoat;

        // Figures of the ship as the server has them, items and crew included; angles in radians.
        public float Agility;
        public float Speed;
        public uint HP;
        public float TurretAngularVelocity;
        public float MaxTurretAngulerVelocity;

        /// <summary>What keeps all of the player's skills from firing. Change it here, not in a copy.</summary>
        public SkillSystem.GlobalCooldown GlobalCooldown;

        public string? GuildTag;

        /// <summary>A weapon chosen before the player's skills were known.</summary>
        public uint? SelectedWeapon;

        /// <summary>Server frame of the next ship.</summary>
        public uint? RespawnFrame;
        public uint? TotalRespawnFrames;

        /// <summary>Ammunition told before the player's skills were known.</summary>
        public Proto.Ammo? PendingAmmo;

        public override string ToString() => $"{Name} ({ID}, team {Team})";
    }

    /// <summary>Whom a spectator follows.</summary>
    public readonly record struct PlayerToObserver(uint UserID, uint Team);

    public enum DeathReason
    {
        /// <summary>The ship was sunk already when it appeared.</summary>
        INITIAL,
        KILLED,
    }

    /// <param name="amount">Negative for damage.</param>
    public readonly record struct HealthChangeParams(Boat boat, int amount, bool crit, bool sourceIsSelf, bool targetIsSelf, bool isReflect, bool isChargeBackReflect);
}
