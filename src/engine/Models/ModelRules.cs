namespace Zorth.Engine;

/// <summary>The limits of one level of detail.</summary>
internal sealed record ModelRules(ModelLevel Level, float SidesPerRoot, int LeastSides, int MostSides, float Step, int Stations, float Stripe)
{
    private static readonly ModelRules[] s_all =
    [
        new(ModelLevel.Picture, 80, 8, 48, 0.03f, 40, 1),
        new(ModelLevel.Near, 36, 5, 22, 0.06f, 20, 1),
        new(ModelLevel.Middle, 26, 4, 12, 0.13f, 12, 1.25f),
        new(ModelLevel.Far, 17, 4, 8, float.PositiveInfinity, 6, 1.5f),
    ];

    public static ModelRules For(ModelLevel level) => s_all[(int)level];

    /// <summary>Whether it is one of the two lowest levels, which have no bevels, simple windows, and only some of the parts.</summary>
    public bool Coarse => Level >= ModelLevel.Middle;

    public int Sides(float radius, int most) =>
        Math.Min(most, Math.Clamp((int)(SidesPerRoot * MathF.Sqrt(radius)), LeastSides, MostSides));

    /// <summary>How many pieces a part of a curve with this length gets.</summary>
    public int Pieces(float length) =>
        float.IsInfinity(Step) ? 1 : Math.Clamp((int)MathF.Ceiling(length / Step), 1, Level switch { ModelLevel.Picture => 16, ModelLevel.Near => 8, _ => 4 });

    /// <summary>The maximum number of triangles of a model; weapons have less.</summary>
    public int Limit(bool weapon) => Level switch
    {
        ModelLevel.Picture => int.MaxValue,
        ModelLevel.Near => weapon ? 800 : 3200,
        ModelLevel.Middle => weapon ? 240 : 960,
        _ => weapon ? 68 : 232,
    };

    /// <summary>Parts whose <see cref="ModelPart.ComputeVisibility"/> is lower are left out.</summary>
    public float MinVisibility => Level == ModelLevel.Far ? 0.008f : 0.003f;
}
