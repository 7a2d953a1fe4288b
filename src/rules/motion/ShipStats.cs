namespace Zorth.Rules.Motion;

/// <summary>The stats that decide how a ship moves; angles in radians.</summary>
public struct ShipStats
{
    public float AccelerationForce;
    public float DecelerationForce;
    public float WaterVelocityFactor;
    public float Speed;
    public float Agility;
    public float TurretAngularVelocity;
    public float MaxTurretAngularVelocity;
    public float UphillEffect;
    public float DownhillEffect;
    public float SlideFactor;
}
