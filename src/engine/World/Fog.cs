namespace Zorth.Engine;

/// <summary>The fog over distant objects; in shaders "_WSFogColour" and "_WSFogDensity".</summary>
public static class Fog
{
    static Fog() => Reset();

    public static Colour Colour
    {
        get => ShaderValues.Global.GetColour("_WSFogColour");
        set => ShaderValues.Global.Set("_WSFogColour", value);
    }

    /// <summary>How fast the fog thickens: its share at a distance d is .85·(1 - e^(-density·d)).</summary>
    public static float Density
    {
        get => ShaderValues.Global.GetFloat("_WSFogDensity");
        set => ShaderValues.Global.Set("_WSFogDensity", value);
    }

    public static void Reset()
    {
        Colour = new Colour(0.47f, 0.82f, 0.95f);
        Density = 0.0045f;
    }
}
