/*
 * Filters samples in place and carries its state from call to call, so a sound cut into blocks
 * must pass through one instance in order, with the start position counting on.
 */
namespace Zorth.Engine;

internal enum FilterKind
{
    Low,
    High,
    Band,
}

/// <summary>A two-pole state variable filter with a variable cut-off frequency. The band-pass has 0 dB at its centre.</summary>
internal struct SoundFilter(FilterKind kind, Sweep cut, float q)
{
    private float m_s1, m_s2, m_a1, m_a2, m_a3;

    public void Run(Span<float> samples, int from)
    {
        // The lower limit on q keeps the damping k at 20 or less.
        var k = 1 / Math.Max(0.05f, q);
        for (var i = 0; i < samples.Length; i++)
        {
            // The tangent is costly, so a moving cut-off is read only every 16 samples and a fixed
            // one once per call.
            if ((i & 15) == 0 && (i == 0 || cut.Moves))
            {
                // Towards half the sample rate the tangent grows without bound; the upper limit
                // keeps g below about 6.4.
                var hertz = Math.Clamp(cut.At((from + i) * 1000f / Synth.Rate), 10, Synth.Rate * 0.45f);
                var g = MathF.Tan(MathF.PI * hertz / Synth.Rate);
                m_a1 = 1 / (1 + g * (g + k));
                m_a2 = g * m_a1;
                m_a3 = g * m_a2;
            }
            var v0 = samples[i];
            var v3 = v0 - m_s2;
            var v1 = m_a1 * m_s1 + m_a2 * v3;
            var v2 = m_s2 + m_a2 * m_s1 + m_a3 * v3;
            m_s1 = 2 * v1 - m_s1;
            m_s2 = 2 * v2 - m_s2;
            samples[i] = kind switch
            {
                FilterKind.Low => v2,
                FilterKind.High => v0 - k * v1 - v2,
                _ => k * v1,
            };
        }
    }
}
