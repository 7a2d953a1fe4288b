using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;
using Operation = Zorth.Data.PerksAttributeOperation.Operation;

namespace Zorth.Practice;

/// <summary>A captain in a match, the player or a bot, with the present ship and the statistics of the battle.</summary>
public sealed class Fighter(uint id, uint team, string name, int captainLevel, Fitting fitting)
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Highest speed that the compressed position messages can hold.</summary>
    private const float MaxPackedSpeed = 3.98f;

    public uint Id { get; } = id;

    public uint Team { get; } = team;

    public string Name { get; } = name;

    public int CaptainLevel { get; } = captainLevel;

    public uint Country { get; init; }

    public uint Badge { get; init; }

    /// <summary>The text by which links name this captain; empty if there is none.</summary>
    public string Tag { get; init; } = "";

    public uint? Infamy { get; set; }

    /// <summary>True if the captain had premium when the battle began, which raises the reward.</summary>
    public bool HasPremium { get; init; }

    /// <summary>True if the player left the battle while the ship was afloat: it counts as a defeat, whichever side wins.</summary>
    public bool HasDeserted { get; set; }

    /// <summary>Number of battles that the player began after leaving this one to a bot, and that ended before it.</summary>
    public int LaterBattles { get; set; }

    /// <summary>The captain's guild, whose tag stands before the name.</summary>
    public Guild? Guild { get; init; }

    /// <summary>A number shared by captains who joined the battle together; null for one who came alone.</summary>
    public uint? FleetId { get; set; }

    /// <summary>The league that the infamy belongs to.</summary>
    public LeagueTierRow? League => Infamy is { } infamy ? LeagueTierRow.ForInfamy(infamy) : null;

    public Fitting Fitting { get; set; } = fitting;

    /// <summary>Where the captain's first ship starts; null for the side's usual place.</summary>
    public MapSpawnPoint? SpawnPoint { get; init; }

    /// <summary>The ship's full health; null to take it from the fitting.</summary>
    public int? FixedMaxHealth { get; init; }

    /// <summary>No hit takes the health below this.</summary>
    public int MinHealth { get; init; }

    /// <summary>The ship for the captain's next launch, where the rules let players choose.</summary>
    public Fitting? NextFitting { get; set; }

    /// <summary>The present ship, also after it has sunk; null until the captain has joined the match.</summary>
    public ServerShip? Ship { get; set; }

    public ServerSkill[] Skills { get; private set; } = [];

    public List<ServerBuff> Buffs { get; } = [];

    /// <summary>The index of the selected weapon in <see cref="Skills"/>.</summary>
    public uint SelectedIndex { get; set; }

    public int Health { get; set; }

    public int MaxHealth { get; private set; }

    /// <summary>Percentage by which damage to the ship is reduced.</summary>
    public float Defence { get; private set; }

    public bool IsAfloat => Ship != null && Health > 0;

    /// <summary>Steers and fires in place of a player; null while a player does.</summary>
    public IComputerCaptain? Bot { get; set; }

    /// <summary>Moves the ship for one frame by a client's messages; null if the match simulates the ship itself.</summary>
    public Action? StepHelm { get; set; }

    /// <summary>The frame in which a sunk captain gets a new ship; null if none will come.</summary>
    public uint? RespawnAt { get; set; }

    /// <summary>The frame in which the global cooldown ends, which all skills have after one was used.</summary>
    public uint GlobalReadyAt { get; set; }

    /// <summary>The weapon that ignores the present global cooldown, since its own clip began it.</summary>
    public ServerSkill? GlobalExempt { get; set; }

    /// <summary>The side whose flag this ship carries; 0 for none.</summary>
    public uint CarriedFlag { get; set; }

    /// <summary>Damage that a charge-back shield has stored.</summary>
    public float StoredDamage { get; set; }

    /// <summary>The frame in which the ship was last hit; 0 if it never was.</summary>
    public uint LastHitAt { get; set; }

    public int Kills { get; set; }

    public int Deaths { get; set; }

    /// <summary>The captain who sank this one last; null for nobody.</summary>
    public Fighter? SunkBy { get; set; }

    public int DamageDone { get; set; }

    public int HealingDone { get; set; }

    public int DamageTaken { get; set; }

    /// <summary>The damage done with each skill, by the skill's id.</summary>
    public Dictionary<string, int> DamageBySkill { get; } = [];

    /// <summary>How often each skill was used, by the skill's id.</summary>
    public Dictionary<string, int> UsesBySkill { get; } = [];

    /// <summary>The captain whom this one damaged last.</summary>
    public Fighter? LastVictim { get; set; }

    public uint LastVictimAt { get; set; }

    /// <summary>This captain's share of the side's points in capture rings.</summary>
    public float CapturePoints { get; set; }

    /// <summary>Enemy flags that this captain has brought home.</summary>
    public int FlagsCaptured { get; set; }

    public uint FramesAfloat { get; set; }

    /// <summary>The ship's health as a share of its full health, from 0 to 1.</summary>
    public float HealthShare => MaxHealth == 0 ? 0 : Health / (float)MaxHealth;

    public bool IsStunned => Buffs.Exists(buff => buff.Perk.Type == PerksType.Type.STUN_BUFF);

    public bool HasBuff(string perk) => Buffs.Exists(buff => buff.Perk.IDText == perk);

    /// <summary>The selected weapon, or the first skill if none is selected.</summary>
    public ServerSkill? Weapon => Skills.FirstOrDefault(skill => skill.Index == SelectedIndex) ?? Skills.FirstOrDefault();

    /// <summary>Gives the captain a new ship, with its skills and full health. The weapon that was selected stays so if the new ship has it.</summary>
    public void Equip(ServerShip ship, MatchTables tables)
    {
        Ship = ship;
        var (previousWeapon, previousIndex) = (Weapon?.Row.ID, SelectedIndex);
        Skills = [.. Fitting.SkillItems.Select((item, i) => new ServerSkill(Fitting, item, (uint)i, tables))];
        int Similarity(ServerSkill skill) => skill.Row.ID != previousWeapon ? 0 : skill.Index != previousIndex ? 1 : 2;
        SelectedIndex = Skills.Where(skill => skill.IsAimed).MaxBy(Similarity)?.Index ?? 0;
        Buffs.Clear();
        StoredDamage = 0;
        (GlobalReadyAt, GlobalExempt) = (0, null);
        MaxHealth = Health = FixedMaxHealth ?? (int)Fitting.HitPoints;
        RefreshStats();
    }

    /// <summary>Computes the ship's stats from its fitting and its buffs. Returns true if any that clients are sent have changed.</summary>
    public bool RefreshStats()
    {
        var row = Fitting.Ship;
        ref var stats = ref Ship!.Stats;
        var previous = (stats.Speed, stats.Agility, stats.TurretAngularVelocity);
        stats.Speed = Math.Clamp(ApplyBuffs(Attribute.SPEED, Fitting.Compute(Attribute.SPEED, row.Speed, row.MaxSpeed)), 0.1f, MaxPackedSpeed / 1.1f);
        stats.Agility = ApplyBuffs(Attribute.AGILITY, Fitting.Compute(Attribute.AGILITY, row.Agility, row.MaxAgility)) * ToRadians;
        stats.TurretAngularVelocity = ApplyBuffs(Attribute.TURRET_ANGULAR_VELOCITY,
            Fitting.Compute(Attribute.TURRET_ANGULAR_VELOCITY, row.TurretAngularVelocity, row.MaxTurretAngularVelocity)) * ToRadians;
        stats.MaxTurretAngularVelocity = row.MaxTurretAngularVelocity * ToRadians;
        Defence = Math.Clamp(ApplyBuffs(Attribute.DEFENCE, Fitting.Compute(Attribute.DEFENCE, row.Defence, row.MaxDefence)), 0, 90);
        return previous != (stats.Speed, stats.Agility, stats.TurretAngularVelocity);
    }

    /// <summary>Returns a value with what the present buffs add to this attribute.</summary>
    private float ApplyBuffs(Attribute attribute, float value)
    {
        var (addition, increase) = (0f, 0f);
        foreach (var buff in Buffs)
        {
            if (buff.Perk.Attribute != attribute)
                continue;
            if (buff.Perk.AttributeOperation == Operation.MULTIPLICATIVE)
                increase += buff.Perk.AttributeValue ?? 0;
            else
                addition += buff.Perk.AttributeValue ?? 0;
        }
        return (value + addition) * MathF.Max(1 + increase, 0.1f);
    }

    public ShipStatsData MakeStats()
    {
        var stats = Ship!.Stats;
        return new ShipStatsData
        {
            id = Id,
            speed = stats.Speed,
            agility = stats.Agility,
            hp = (uint)MaxHealth,
            turret_angular_velocity = stats.TurretAngularVelocity,
            max_turret_angular_velocity = stats.MaxTurretAngularVelocity,
        };
    }

    public NewBoat MakeBoat()
    {
        var message = Ship!.MakeNewBoat((uint)Health);
        message.boat_skin_id = Fitting.Skin;
        if (Weapon is { } weapon)
            message.weapon_item_id = weapon.Item.TypeID;
        return message;
    }

    public ArenaInfo.Player MakeInfo()
    {
        var info = new ArenaInfo.Player
        {
            user_id = Id,
            ship = Fitting.Ship.ID,
            name = Name,
            captain_level = (uint)CaptainLevel,
            country = Country,
            badge = Badge,
            ship_level = (uint)Fitting.Level,
        };
        if (Tag.Length > 0)
            info.tag = Tag;
        if (FleetId is { } fleet)
            info.fleet_id = fleet;
        if (Infamy is { } infamy)
            (info.infamy, info.border) = (infamy, League?.TierID ?? 0);
        if (Guild is { } guild)
            (info.guild, info.guild_tag) = (guild.Name, guild.Tag);
        return info;
    }
}
