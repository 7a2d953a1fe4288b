/*
 * Takes one sample and returns one of pure reverb, without the dry sound. Next feeds the input to
 * four parallel loops, averages what they return and sends it through two all-pass filters in
 * turn. The delay lines hold state between calls, so each channel needs its own instance.
 */
namespace Zorth.Engine;

/// <summary>A reverb effect: four feedback loops with a low-pass filter, then two all-pass filters.</summary>
internal sealed class Reverb
{
    private static readonly float[] s_loops = [29.7f, 37.1f, 41.1f, 43.7f];
    private readonly (float[] Line, float Gain)[] m_loops;
    private readonly float[] m_low = new float[4];
    private readonly int[] m_at = new int[4];
    private readonly float[][] m_passes = [new float[Synth.ToSamples(5)], new float[Synth.ToSamples(1.7f)]];
    private readonly int[] m_passAt = new int[2];

    /// <summary>
    /// The gain makes a loop fall to a thousandth after the given time: 29.7 ms at 1400 ms gives
    /// about 0.86 a round.
    /// </summary>
    public Reverb(float milliseconds, float longer = 0) =>
        m_loops = [.. s_loops.Select(delay => (new float[Synth.ToSamples(delay + longer)], MathF.Pow(10, -3 * (delay + longer) / milliseconds)))];

    public float Next(float input)
    {
        const float Smooth = 0.473f; // 4500 hertz
        var sum = 0f;
        for (var i = 0; i < 4; i++)
        {
            var (line, gain) = m_loops[i];
            var value = line[m_at[i]];
            sum += value;
            m_low[i] += (value - m_low[i]) * Smooth;
            // The oldest value was read above, before this overwrites it.
            line[m_at[i]] = input + m_low[i] * gain;
            m_at[i] = m_at[i] + 1 == line.Length ? 0 : m_at[i] + 1;
        }
        sum /= 4;
        for (var i = 0; i < 2; i++)
        {
            var line = m_passes[i];
            var late = line[m_passAt[i]];
            var fresh = sum + 0.7f * late;
            line[m_passAt[i]] = fresh;
            m_passAt[i] = m_passAt[i] + 1 == line.Length ? 0 : m_passAt[i] + 1;
            // Both factors of 0.7 must match, or the filter would colour the sound.
            sum = late - 0.7f * fresh;
        }
        return sum;
    }
}
