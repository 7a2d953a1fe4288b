namespace Zorth.Rules.Tables;

public sealed partial class ShipRow : BaseItemRow
{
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

    public static void PostProcess(DataTable<ShipRow> table) => Register(table, 100000, ItemCategory.Ship);
}
