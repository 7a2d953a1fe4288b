using System.Numerics;

namespace Zorth.Engine;

/// <summary>The sunlight, which shines along its object's forward direction. Only the last enabled one counts.</summary>
public sealed class Light : Behaviour
{
    private static readonly List<Light> s_all = [];

    [Bound] private Colour m_colour = Daylight.Day.Sun;
    [Bound] private float m_strength = 1;
    [Bound] private Colour m_below = Daylight.Day.Below;
    [Bound] private Colour m_above = Daylight.Day.Above;

    public Colour Colour { get => m_colour; set => m_colour = value; }

    public float Strength { get => m_strength; set => m_strength = value; }

    /// <summary>The ambient light from below; <see cref="Above"/> is that from the sky.</summary>
    public Colour Below { get => m_below; set => m_below = value; }

    public Colour Above { get => m_above; set => m_above = value; }

    /// <summary>The light that water reflects into the shadows on land.</summary>
    public Colour Fill { get; set; }

    public static Light? Main => s_all.Count > 0 ? s_all[^1] : null;

    /// <summary>The direction towards the sun. Without a light it is 45° high in the south-west.</summary>
    public static Vector3 ToSun => Main is { } light ? -light.Transform.Forward : Vector3.Normalize(Daylight.Day.ToSun);

    public void Use(Daylight day)
    {
        Transform.Rotation = Angles.Look(-day.ToSun, Vector3.UnitY);
        (m_colour, m_strength, m_below, m_above, Fill) = (day.Sun, day.Strength, day.Below, day.Above, day.Fill);
    }

    protected internal override void OnEnable() => s_all.Add(this);

    protected internal override void OnDisable() => s_all.Remove(this);

    private static Vector3 Rgb(Colour colour) => new(colour.R, colour.G, colour.B);

    internal static void Apply()
    {
        var light = Main;
        ShaderValues.Global.Set("sunDirection", ToSun);
        ShaderValues.Global.Set("sunColour", Rgb(light?.m_colour ?? Daylight.Day.Sun) * (light?.m_strength ?? 1));
        ShaderValues.Global.Set("lightBelow", Rgb(light?.m_below ?? Daylight.Day.Below));
        ShaderValues.Global.Set("lightFill", Rgb(light?.Fill ?? default));
        ShaderValues.Global.Set("lightAbove", Rgb(light?.m_above ?? Daylight.Day.Above));
    }
}
