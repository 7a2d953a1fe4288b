/*
 * Converts decibels to amplitude factors and back; 20 dB is tenfold.
 */
namespace Zorth.Engine;

internal static class Decibels
{
    public static float ToGain(float decibels) => MathF.Pow(10, decibels / 20);

    /// <summary>
    /// Zero or less gives -200, not minus infinity or NaN.
    /// </summary>
    public static float FromGain(float gain) => gain > 0 ? 20 * MathF.Log10(gain) : -200;
}
