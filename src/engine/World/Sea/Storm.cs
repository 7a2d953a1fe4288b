using System.Numerics;

namespace Zorth.Engine;

/// <summary>Bad weather round a calm circle: sea, land and sky outside are dark, the water is rough. Shaders see it as "storm".</summary>
public static class Storm
{
    /// <summary>So far outside it is at its full strength.</summary>
    private const float Soft = 5;

    /// <summary>Middle, radius and strength, as the shaders know it.</summary>
    internal static Vector4 Shown { get; private set; }

    /// <summary>The strength runs from 0, nothing, to 1.</summary>
    public static void Set(Vector2 middle, float radius, float strength)
    {
        Shown = new Vector4(middle, radius, strength);
        ShaderValues.Global.Set("storm", Shown);
    }

    public static void Reset() => Set(default, 0, 0);

    /// <summary>How strong it is at a place.</summary>
    public static float At(float x, float z)
    {
        var storm = Shown;
        if (storm.W == 0)
            return 0;
        var share = Math.Clamp((Vector2.Distance(new Vector2(x, z), new Vector2(storm.X, storm.Y)) - storm.Z) / Soft, 0, 1);
        return storm.W * share * share * (3 - 2 * share);
    }
}
