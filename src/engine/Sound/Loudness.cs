namespace Zorth.Engine;

/// <summary>How loud people hear it (ITU-R BS.1770), and bringing it to a given loudness.</summary>
internal static class Loudness
{
    /// <summary>The loudest stretch of this length, in decibels. Mono counts once.</summary>
    public static float Measure(float[][] channels, float milliseconds)
    {
        var length = channels[0].Length;
        var window = Synth.Samples(milliseconds);
        var sums = new double[length];
        foreach (var channel in channels)
        {
            double a1 = 0, a2 = 0, b1 = 0, b2 = 0;
            for (var i = 0; i < length; i++)
            {
                var x = channel[i] + 1.66366 * a1 - 0.71260 * a2;
                var y = 1.53084 * x - 2.65098 * a1 + 1.16908 * a2;
                a2 = a1;
                a1 = x;
                var u = y + 1.98917 * b1 - 0.98920 * b2;
                var z = u - 2 * b1 + b2;
                b2 = b1;
                b1 = u;
                sums[i] += z * z;
            }
        }
        double sum = 0, most = 0;
        for (var i = 0; i < length; i++)
        {
            sum += sums[i];
            if (i >= window)
                sum -= sums[i - window];
            most = Math.Max(most, sum);
        }
        return most > 0 ? (float)(10 * Math.Log10(most / window) - 0.691) : -200;
    }

    /// <summary>The limiter takes some loudness back from peaky sounds, so that a few rounds are needed.</summary>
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

    /// <summary>Keeps peaks under -1 dB; it looks 3 ms ahead.</summary>
    public static void Limit(float[][] channels)
    {
        var most = Decibels.ToGain(-1);
        var ahead = Synth.Samples(3);
        var length = channels[0].Length;
        var needs = false;
        foreach (var channel in channels)
        {
            foreach (var sample in channel)
                needs |= MathF.Abs(sample) > most;
        }
        if (!needs)
            return;
        var wanted = new float[length];
        for (var i = 0; i < length; i++)
        {
            var peak = 0f;
            foreach (var channel in channels)
                peak = MathF.Max(peak, MathF.Abs(channel[i]));
            wanted[i] = peak > most ? most / peak : 1;
        }
        // The least gain of the next 3 ms, reached by a ramp and left slowly.
        var least = new float[length];
        var queue = new LinkedList<int>();
        for (var i = length - 1; i >= 0; i--)
        {
            while (queue.Last != null && wanted[queue.Last.Value] >= wanted[i])
                queue.RemoveLast();
            queue.AddLast(i);
            while (queue.First!.Value > i + ahead)
                queue.RemoveFirst();
            least[i] = wanted[queue.First.Value];
        }
        var gain = 1f;
        var release = 1 - MathF.Exp(-1f / Synth.Samples(25));
        for (var i = 0; i < length; i++)
        {
            gain = least[i] < gain ? MathF.Max(least[i], gain - 1f / ahead) : gain + (least[i] - gain) * release;
            gain = MathF.Min(gain, wanted[i]);
            foreach (var channel in channels)
                channel[i] *= gain;
        }
    }
}
