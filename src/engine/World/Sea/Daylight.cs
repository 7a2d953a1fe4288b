using System.Numerics;

namespace Zorth.Engine;

/// <summary>The direction of the sun and the colours of light and fog, for the names that map files use.</summary>
/// <param name="Thickness">The density of the fog.</param>
/// <param name="Fill">The light that water reflects into the shadows on land.</param>
public readonly record struct Daylight(Vector3 ToSun, Colour Sun, float Strength, Colour Below, Colour Above, Colour Haze, float Thickness = 0.011f, Colour Fill = default)
{
    public static readonly Daylight Day = new(new Vector3(-0.5f, 0.7071f, -0.5f), new Colour(1, 0.93f, 0.78f), 1,
        new Colour(0.34f, 0.56f, 0.64f), new Colour(0.62f, 0.74f, 0.92f), new Colour(0.47f, 0.82f, 0.95f));

    public static Daylight Named(string name) => name switch
    {
        "morning" => new(new Vector3(-0.66f, 0.66f, -0.56f), new Colour(1, 0.88f, 0.66f), 1.25f, new Colour(0.52f, 0.60f, 0.64f), new Colour(0.66f, 0.75f, 0.92f), Colour.Parse("#CCE6F5"),
            0.014f, new Colour(0.26f, 0.25f, 0.25f)),
        "evening" => new(new Vector3(-0.72f, 0.42f, -0.55f), new Colour(1, 0.74f, 0.50f), 1.1f, new Colour(0.44f, 0.46f, 0.60f), new Colour(0.70f, 0.64f, 0.78f), Colour.Parse("#F2BE9C")),
        "grey" => new(new Vector3(-0.4f, 0.85f, -0.35f), new Colour(0.93f, 0.95f, 0.96f), 0.72f, new Colour(0.46f, 0.58f, 0.62f), new Colour(0.72f, 0.80f, 0.86f), Colour.Parse("#BCD4DE")),
        _ => Day,
    };
}
