using System.Numerics;

namespace Zorth.Engine;

/// <summary>A storm around a calm circle: outside of it everything is dark and the water is rough. In shaders "storm".</summary>
public static class Storm
{
    /// <summary>The distance from the circle at which the storm reaches its full strength.</summary>
    private const float Soft = 5;

    /// <summary>Middle, radius and strength, as passed to shaders.</summary>
    internal static Vector4 Shown { get; private set; }

    /// <summary>Sets the calm circle and the strength of the storm, from 0 for none to 1.</summary>
    public static void Set(Vector2 middle, float radius, float strength)
    {
        Shown = new Vector4(middle, radius, strength);
        ShaderValues.Global.Set("storm", Shown);
    }

    public static void Reset() => Set(default, 0, 0);

    /// <summary>The strength of the storm at a place, from 0 to 1.</summary>
    public static float At(float x, float z)
    {
        var storm = Shown;
        if (storm.W == 0)
            return 0;
        var share = Math.Clamp((Vector2.Distance(new Vector2(x, z), new Vector2(storm.X, storm.Y)) - storm.Z) / Soft, 0, 1);
        return storm.W * share * share * (3 - 2 * share);
    }
}
