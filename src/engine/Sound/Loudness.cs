namespace Zorth.Engine;

/// <summary>Measures how loud a sound seems to people (ITU-R BS.1770) and scales it to a given loudness.</summary>
internal static class Loudness
{
    /// <summary>A filter that weights frequencies like the human ear.</summary>
    private struct Ear
    {
        private double m_a1, m_a2, m_b1, m_b2;

        public double Power(double sample)
        {
            var x = sample + 1.66366 * m_a1 - 0.71260 * m_a2;
            var y = 1.53084 * x - 2.65098 * m_a1 + 1.16908 * m_a2;
            (m_a1, m_a2) = (x, m_a1);
            var u = y + 1.98917 * m_b1 - 0.98920 * m_b2;
            var z = u - 2 * m_b1 + m_b2;
            (m_b1, m_b2) = (u, m_b1);
            return z * z;
        }
    }

    /// <summary>Returns the loudness, in decibels, of the loudest part with this length.</summary>
    public static float Measure(float[][] channels, float milliseconds)
    {
        var stretch = new double[Synth.ToSamples(milliseconds)];
        Ear left = default, right = default;
        double sum = 0, loudest = 0;
        for (int i = 0, at = 0; i < channels[0].Length; i++)
        {
            var power = left.Power(channels[0][i]);
            if (channels.Length > 1)
                power += right.Power(channels[1][i]);
            sum += power;
            sum -= stretch[at];
            stretch[at] = power;
            at = at + 1 < stretch.Length ? at + 1 : 0;
            loudest = Math.Max(loudest, sum);
        }
        return loudest > 0 ? (float)(10 * Math.Log10(loudest / stretch.Length) - 0.691) : -200;
    }

    /// <summary>Scales a sound to a loudness. Repeated a few times, since the limiter makes sounds with high peaks quieter again.</summary>
    public static void Scale(float[][] channels, float milliseconds, float wanted)
    {
        for (var round = 0; round < 4; round++)
        {
            var missing = wanted - Measure(channels, milliseconds);
            if (round > 0 && missing < 0.3f)
                return;
            var gain = Decibels.ToGain(missing);
            foreach (var channel in channels)
            {
                for (var i = 0; i < channel.Length; i++)
                    channel[i] *= gain;
            }
            Limit(channels);
        }
    }

    /// <summary>Limits peaks to -1 dB. It lowers the gain 3 ms before each.</summary>
    public static void Limit(float[][] channels)
    {
        var maxPeak = Decibels.ToGain(-1);
        var ahead = Synth.ToSamples(3);
        var length = channels[0].Length;
        var needs = false;
        foreach (var channel in channels)
        {
            foreach (var sample in channel)
                needs |= MathF.Abs(sample) > maxPeak;
        }
        if (!needs)
            return;
        // The lowest gain within the next 3 ms is reached by a ramp and left slowly. The queue holds only gains that aren't followed by a lower one.
        var coming = new (int At, float Gain)[ahead + 2];
        int first = 0, count = 0, seen = 0;
        var gain = 1f;
        var release = 1 - MathF.Exp(-1f / Synth.ToSamples(25));
        for (var i = 0; i < length; i++)
        {
            for (; seen < length && seen <= i + ahead; seen++)
            {
                var next = Wanted(seen);
                while (count > 0 && coming[(first + count - 1) % coming.Length].Gain >= next)
                    count--;
                coming[(first + count++) % coming.Length] = (seen, next);
            }
            if (coming[first].At < i)
                (first, count) = ((first + 1) % coming.Length, count - 1);
            var lowestGain = coming[first].Gain;
            gain = lowestGain < gain ? MathF.Max(lowestGain, gain - 1f / ahead) : gain + (lowestGain - gain) * release;
            gain = MathF.Min(gain, Wanted(i));
            foreach (var channel in channels)
                channel[i] *= gain;
        }

        float Wanted(int i)
        {
            var peak = 0f;
            foreach (var channel in channels)
                peak = MathF.Max(peak, MathF.Abs(channel[i]));
            return peak > maxPeak ? maxPeak / peak : 1;
        }
    }
}
