/*
 * Computes the normal (X, Y, Z) and height (W) of the sea directly from a place and the game time,
 * without stored state.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>The sum of four waves, for scenes in which no simulation computes the sea.</summary>
public sealed class SeaWaves(float strength = 1) : ISeaHeights
{
    private static readonly (Vector2 Along, float Speed, float Height)[] s_waves =
        [Wave(9.5f, 0.085f, 0.5f), Wave(5.6f, 0.055f, -0.35f), Wave(3.7f, 0.034f, 1.25f), Wave(2.4f, 0.018f, 2.3f)];

    private static (Vector2, float, float) Wave(float length, float height, float heading)
    {
        var k = MathF.Tau / length;
        return (new Vector2(MathF.Sin(heading), MathF.Cos(heading)) * k, 0.42f * MathF.Sqrt(9.8f * k), height);
    }

    public Vector4 At(float x, float z)
    {
        var time = (float)(GameTime.Time % 3600);
        var (height, slope) = (0f, Vector2.Zero);
        foreach (var (along, speed, a) in s_waves)
        {
            var (sin, cos) = MathF.SinCos(along.X * x + along.Y * z - speed * time);
            var s = 0.5f + 0.5f * sin;
            // With s from 0 to 1, a wave lies between -0.75 and 1.25 times its height. Crests are
            // narrow and troughs wide, yet the average is 0, since s * s averages 0.375. The slope
            // below is the exact derivative of this.
            height += a * (2 * s * s - 0.75f);
            slope += along * (a * 2 * s * cos);
        }
        slope *= strength;
        return new Vector4(Vector3.Normalize(new Vector3(-slope.X, 1, -slope.Y)), height * strength);
    }
}
