using System.Numerics;

namespace Zorth.Engine;

/// <summary>The sun: it shines along its object's forward direction. The last one switched on counts.</summary>
public sealed class Light : Behaviour
{
    private static readonly List<Light> s_all = [];

    [Bound] private Colour m_colour = new(1, 0.93f, 0.78f);
    [Bound] private float m_strength = 1;

    public Colour Colour { get => m_colour; set => m_colour = value; }

    public float Strength { get => m_strength; set => m_strength = value; }

    public static Light? Main => s_all.Count > 0 ? s_all[^1] : null;

    /// <summary>From the world towards the sun. Without a light it stands 45° high in the south-west.</summary>
    public static Vector3 ToSun => Main is { } light ? -light.Transform.Forward : Vector3.Normalize(new Vector3(-0.5f, 0.7071f, -0.5f));

    protected internal override void OnEnable() => s_all.Add(this);

    protected internal override void OnDisable() => s_all.Remove(this);

    internal static void Apply()
    {
        var colour = Main is { } light ? light.m_colour.ToVector() * light.m_strength : new Vector4(1, 0.93f, 0.78f, 1);
        ShaderValues.Global.Set("sunDirection", ToSun);
        ShaderValues.Global.Set("sunColour", new Vector3(colour.X, colour.Y, colour.Z));
    }
}
