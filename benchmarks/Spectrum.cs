/*
 * Splits samples into frequencies with a fast Fourier transform over windows of 4096 samples.
 * Bands adds up the power of half-overlapping windows, while Draw takes one window for each pixel
 * column. Both read just the lower half of what Transform returns, as the upper half mirrors it
 * for real samples.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>What a sound is made of.</summary>
internal static class Spectrum
{
    /// <summary>
    /// Must be a power of two. The shift by 20 in Transform belongs to it: 32 bits less the 12 of
    /// an index, so index 1 goes to place 2048.
    /// </summary>
    private const int Window = 4096;
    private const int Width = 900, Height = 280;

    /// <summary>The picture's darkest level.</summary>
    private const double Floor = -80;

    /// <summary>
    /// The window may begin before the samples or end after them; what is missing counts as zero.
    /// </summary>
    private static Complex[] Transform(float[] samples, int from)
    {
        var values = new Complex[Window];
        for (var i = 0; i < Window; i++)
        {
            var at = from + i;
            // Bits of the place turned round, as the transform wants them.
            var place = (int)(Reverse((uint)i) >> 20);
            // The cosine fades both ends of the window to nothing, or the hard cut would smear
            // each tone over many bins.
            values[place] = at >= 0 && at < samples.Length ? samples[at] * (0.5 - 0.5 * Math.Cos(2 * Math.PI * i / Window)) : 0;
        }
        // Each pass joins pairs of finished transforms into one of twice the length, from 2 up to
        // 4096.
        for (var length = 2; length <= Window; length *= 2)
        {
            var turn = Complex.FromPolarCoordinates(1, -2 * Math.PI / length);
            for (var start = 0; start < Window; start += length)
            {
                var phase = Complex.One;
                for (var i = start; i < start + length / 2; i++)
                {
                    // Both values are read before either is overwritten, since the work is done in
                    // place.
                    var (a, b) = (values[i], values[i + length / 2] * phase);
                    (values[i], values[i + length / 2]) = (a + b, a - b);
                    phase *= turn;
                }
            }
        }
        return values;
    }

    private static uint Reverse(uint value)
    {
        var result = 0u;
        for (var i = 0; i < 32; i++)
            result |= (value >> i & 1) << (31 - i);
        return result;
    }

    private static double Power(Complex value) => value.Real * value.Real + value.Imaginary * value.Imaginary;

    /// <summary>
    /// The edges must ascend. Bins below the first edge or from the last one upwards are dropped.
    /// </summary>
    public static double[] Bands(float[] samples, double[] edges)
    {
        var sums = new double[edges.Length - 1];
        for (var from = 0; from < samples.Length; from += Window / 2)
        {
            var values = Transform(samples, from);
            for (var i = 1; i < Window / 2; i++)
            {
                var band = Array.FindLastIndex(edges, e => e <= (double)i * Synth.Rate / Window);
                if (band >= 0 && band < sums.Length)
                    sums[band] += Power(values[i]);
            }
        }
        return sums;
    }

    /// <summary>Time to the right, pitch upwards from 30 to 18 000 hertz, each octave as high as the next.</summary>
    public static byte[] Draw(float[] samples)
    {
        var pixels = new byte[Width * Height * 4];
        for (var x = 0; x < Width; x++)
        {
            // Centres the window on the column's moment. The product is a long because 900 times a
            // long sound's length overflows an int.
            var values = Transform(samples, (int)((long)x * samples.Length / Width) - Window / 2);
            for (var y = 0; y < Height; y++)
            {
                int Bin(double row) => (int)(30 * Math.Pow(600, row / Height) * Window / Synth.Rate);
                // Low rows can share a bin, so the range is widened to hold at least one.
                var (from, to) = (Math.Max(1, Bin(y)), Math.Max(Bin(y) + 1, Bin(y + 1)));
                // A full-scale sine peaks at a quarter of the window's length here, so this factor
                // brings its power to 1, which is 0 dB.
                var most = values.AsSpan(from..Math.Min(Window / 2, Math.Max(from + 1, to))).ToArray().Max(Power) * 16 / Window / Window;
                // 0 dB gives 255, -40 dB gives 127, and -80 dB or less gives black.
                var light = (byte)(255 * Math.Clamp(1 - 10 * Math.Log10(most + 1e-20) / Floor, 0, 1));
                var at = ((Height - 1 - y) * Width + x) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (light, light, (byte)(40 + light * 5 / 6), 255);
            }
        }
        return PictureFile.ToPng(Width, Height, pixels);
    }
}
