namespace Zorth.Meta;

/// <summary>The local captain, as the server last told.</summary>
public static class Captain
{
    public static uint Level { get; set; } = 1;

    /// <summary>The ranked rating; null until it is known.</summary>
    public static uint? Infamy { get; set; }

    public static uint Country { get; set; }

    public static uint Badge { get; set; }

    /// <summary>All experience ever gained.</summary>
    public static uint XP { get; set; }

    public static uint EffectiveInfamy => Infamy ?? 0;
}
