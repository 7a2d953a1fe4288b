/*
 * Maps the share of a movement's time to the share of its way, by a formula for each EaseKind.
 */
namespace Zorth.Engine;

/// <summary>Easing functions, from 0 to 1, for movements.</summary>
public static class Ease
{
    public static float Apply(EaseKind kind, float t)
    {
        t = Math.Clamp(t, 0, 1);
        // OutElastic passes 0 and 1 through because its formula ends at about 1.0005. Kinds
        // without a case, such as Linear, return t.
        return kind switch
        {
            EaseKind.In => t * t,
            EaseKind.Out => 1 - (1 - t) * (1 - t),
            EaseKind.InOut => t * t * (3 - 2 * t),
            EaseKind.InCubic => t * t * t,
            EaseKind.OutCubic => 1 - (1 - t) * (1 - t) * (1 - t),
            EaseKind.OutBack => Back(t),
            EaseKind.InBack => 1 - Back(1 - t),
            EaseKind.OutElastic => t is 0 or 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t * 10 - 0.75f) * 2 * MathF.PI / 3) + 1,
            EaseKind.OutBounce => Bounce(t),
            EaseKind.Step => t < 1 ? 0 : 1,
            _ => t,
        };
    }

    /// <summary>Overshoots a little and comes back.</summary>
    private static float Back(float t)
    {
        const float Beyond = 1.70158f;
        // Runs from -1 to 0; halfway, at -0.5, the result is already about 1.09.
        var left = t - 1;
        return 1 + (Beyond + 1) * left * left * left + Beyond * left * left;
    }

    /// <summary>Bounces at 1 like a falling ball.</summary>
    private static float Bounce(float t)
    {
        const float Width = 2.75f;
        // Each parabola reaches 1 where the next begins: at t = 2 / Width, 0.5 * 0.5 + 0.75 = 1.
        var (centre, height) = t < 1 / Width ? (0f, 0f)
            : t < 2 / Width ? (1.5f / Width, 0.75f)
            : t < 2.5f / Width ? (2.25f / Width, 0.9375f)
            : (2.625f / Width, 0.984375f);
        return Width * Width * (t - centre) * (t - centre) + height;
    }
}
