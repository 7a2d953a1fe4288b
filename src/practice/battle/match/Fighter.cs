using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;
using Operation = Zorth.Data.PerksAttributeOperation.Operation;

namespace Zorth.Practice;

/// <summary>One captain in a match, a player or a bot, with the ship of the moment and what was achieved.</summary>
public sealed class Fighter(uint id, uint team, string name, int captainLevel, Fitting fitting)
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Highest speed that the packed updates of positions can carry.</summary>
    private const float FastestPacked = 3.98f;

    public uint Id { get; } = id;

    public uint Team { get; } = team;

    public string Name { get; } = name;

    public int CaptainLevel { get; } = captainLevel;

    public uint Country { get; init; }

    public uint Badge { get; init; }

    /// <summary>Names the captain in links to the battle; crews of the computer have none.</summary>
    public string Tag { get; init; } = "";

    public uint? Infamy { get; set; }

    /// <summary>True if the captain had premium when the battle began, and is paid so.</summary>
    public bool HasPremium { get; init; }

    /// <summary>True if the player left a ship that was afloat: for this one the battle is lost, whoever wins it.</summary>
    public bool HasDeserted { get; set; }

    /// <summary>Number of battles that the player began after this one and ended before it, while the crew fought on alone here.</summary>
    public int LaterBattles { get; set; }

    /// <summary>The captain's guild, whose tag stands before the name.</summary>
    public Guild? Guild { get; init; }

    /// <summary>A number shared by captains who came together; null for who came alone.</summary>
    public uint? FleetId { get; set; }

    /// <summary>The league that the infamy belongs to.</summary>
    public LeagueTierRow? League => Infamy is { } infamy ? StaticData.LeagueTiers.Where(tier => tier.MinInfamy <= infamy).MaxBy(tier => tier.MinInfamy) : null;

    public Fitting Fitting { get; set; } = fitting;

    /// <summary>Where the captain's ship begins, if not at the side's start.</summary>
    public MapSpawnPoint? SpawnPoint { get; init; }

    /// <summary>The ship's full health, if not the fitting's.</summary>
    public int? FixedMaxHealth { get; init; }

    /// <summary>No hit takes the health below this.</summary>
    public int MinHealth { get; init; }

    /// <summary>The ship for the captain's next launch, where the rules let players choose.</summary>
    public Fitting? NextFitting { get; set; }

    /// <summary>The ship, also when it has sunk; null before the first.</summary>
    public ServerShip? Ship { get; set; }

    public ServerSkill[] Skills { get; private set; } = [];

    public List<ServerBuff> Buffs { get; } = [];

    public uint Selected { get; set; }

    public int Health { get; set; }

    public int MaxHealth { get; private set; }

    public float Defence { get; private set; }

    public bool IsAfloat => Ship != null && Health > 0;

    /// <summary>Steers and fires for the captain; null while a player does.</summary>
    public IComputerCaptain? Bot { get; set; }

    /// <summary>Moves a player's ship for one frame, in place of the simulation.</summary>
    public Action? Helm { get; set; }

    /// <summary>The frame in which a sunk captain comes back.</summary>
    public uint? RespawnAt { get; set; }

    /// <summary>The frame in which the pause ends that all weapons have after a shot.</summary>
    public uint GlobalReadyAt { get; set; }

    /// <summary>The clip weapon that began the pause of all weapons, and isn't held up by it.</summary>
    public ServerSkill? GlobalExempt { get; set; }

    /// <summary>The side whose flag is on board; 0 for none.</summary>
    public uint CarriedFlag { get; set; }

    /// <summary>Damage that a charge-back shield has stored.</summary>
    public float StoredDamage { get; set; }

    public uint LastHitAt { get; set; }

    public int Kills { get; set; }

    public int Deaths { get; set; }

    public int DamageDone { get; set; }

    public int HealingDone { get; set; }

    public int DamageTaken { get; set; }

    /// <summary>Damage by the skill that did it.</summary>
    public Dictionary<string, int> DamageBy { get; } = [];

    /// <summary>How often each skill was used.</summary>
    public Dictionary<string, int> Uses { get; } = [];

    public Fighter? LastVictim { get; set; }

    public uint LastVictimAt { get; set; }

    public float CapturePoints { get; set; }

    public int Score { get; set; }

    public uint FramesAfloat { get; set; }

    /// <summary>The share of its full health that the ship has.</summary>
    public float HealthShare => MaxHealth == 0 ? 0 : Health / (float)MaxHealth;

    public bool IsStunned => Buffs.Exists(buff => buff.Perk.Type == PerksType.Type.STUN_BUFF);

    public bool HasBuff(string perk) => Buffs.Exists(buff => buff.Perk.IDText == perk);

    public ServerSkill? Weapon => Skills.FirstOrDefault(skill => skill.Index == Selected) ?? Skills.FirstOrDefault();

    /// <summary>Puts the captain on a new ship, with its skills and full health. The gun that was in hand is so again, if this one carries it.</summary>
    public void Equip(ServerShip ship, MatchTables tables)
    {
        Ship = ship;
        var (held, place) = (Weapon?.Row.ID, Selected);
        Skills = [.. Fitting.SkillItems.Select((item, i) => new ServerSkill(Fitting, item, (uint)i, tables))];
        int Likeness(ServerSkill skill) => skill.Row.ID != held ? 0 : skill.Index != place ? 1 : 2;
        Selected = Skills.Where(skill => skill.IsAimed).MaxBy(Likeness)?.Index ?? 0;
        Buffs.Clear();
        StoredDamage = 0;
        (GlobalReadyAt, GlobalExempt) = (0, null);
        MaxHealth = Health = FixedMaxHealth ?? (int)Fitting.HitPoints;
        RefreshStats();
    }

    /// <summary>Works out the ship's figures anew from its fitting and its buffs. Returns true if any that clients are sent have changed.</summary>
    public bool RefreshStats()
    {
        var row = Fitting.Ship;
        ref var stats = ref Ship!.Stats;
        var before = (stats.Speed, stats.Agility, stats.TurretAngularVelocity);
        stats.Speed = Math.Clamp(Buffed(Attribute.SPEED, Fitting.Compute(Attribute.SPEED, row.Speed, row.MaxSpeed)), 0.1f, FastestPacked / 1.1f);
        stats.Agility = Buffed(Attribute.AGILITY, Fitting.Compute(Attribute.AGILITY, row.Agility, row.MaxAgility)) * ToRadians;
        stats.TurretAngularVelocity = Buffed(Attribute.TURRET_ANGULAR_VELOCITY,
            Fitting.Compute(Attribute.TURRET_ANGULAR_VELOCITY, row.TurretAngularVelocity, row.MaxTurretAngularVelocity)) * ToRadians;
        stats.MaxTurretAngularVelocity = row.MaxTurretAngularVelocity * ToRadians;
        Defence = Math.Clamp(Buffed(Attribute.DEFENCE, Fitting.Compute(Attribute.DEFENCE, row.Defence, row.MaxDefence)), 0, 90);
        return before != (stats.Speed, stats.Agility, stats.TurretAngularVelocity);
    }

    private float Buffed(Attribute attribute, float basis)
    {
        var (plus, share) = (0f, 0f);
        foreach (var buff in Buffs)
        {
            if (buff.Perk.Attribute != attribute)
                continue;
            if (buff.Perk.AttributeOperation == Operation.MULTIPLICATIVE)
                share += buff.Perk.AttributeValue ?? 0;
            else
                plus += buff.Perk.AttributeValue ?? 0;
        }
        return (basis + plus) * MathF.Max(1 + share, 0.1f);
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
