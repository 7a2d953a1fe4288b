namespace Zorth.Rules.Tables;

public sealed partial class ShipRow : BaseItemRow
{
    /// <summary>What is added to the ID in the file.</summary>
    internal const uint Offset = 100000;

    public string? Description;
    public bool InShipyard;
    public string? Prefab;
    public string? DeadPrefab;
    public string? DeathEffect;
    public string? Icon;
    public List<string> Group = [];
    public float Speed;
    public float Agility;
    public float TurretAngularVelocity;
    public float AccelerationForce;
    public float DecelerationForce;
    public float WaveFactor;
    public float SlideFactor;
    public float UphillEffect;
    public float DownhillEffect;
    public int CaptainRequirement;
    public int Defence;
    public float MaxSpeed;
    public float MaxAgility;
    public float MaxTurretAngularVelocity;
    public float MaxDefence;
    public float Mass;
    public uint? ShopIndex;
    public uint? ShopFirePower;
    public uint? ShopHealth;
    public uint? ShopSpeed;
    public uint? ShopAgility;
    public uint? ShopUtility;
    public uint? ShopHealing;
    public bool? ShopIsNew;

    /// <summary>Half the ship's length and width, and the distance from which its crew sees others, in metres. Only the server needs them.</summary>
    public float? HalfLength;
    public float? HalfWidth;
    public float? Sight;

    /// <summary>The skills whose items lie in the slots of a new ship and of a bot's, in the order of the slots; passive items come with the level. Only the server needs them.</summary>
    public List<string> Skills = [];

    public static void PostProcess(DataTable<ShipRow> table) => Register(table, Offset, ItemCategory.Ship);
}
