/*
 * Renders each recipe and piece of the sound book, prints a line of figures for it and saves its
 * spectrum as a picture in the given folder. The first and last channels become a middle and a
 * side signal; Spectrum works on the middle.
 */
using Zorth.Engine;

namespace Zorth.Benchmarks;

/// <summary>Figures and pictures of every sound, for judging them where nobody can listen.</summary>
internal static class SoundReport
{
    /// <summary>Hertz between which a share is told.</summary>
    private static readonly double[] s_bands = [30, 120, 300, 600, 1200, 2500, 5000, 10000, 20000];

    public static void Run(string folder)
    {
        Directory.CreateDirectory(folder);
        var book = SoundBook.Read(Path.Combine(Content.Root, "sounds"));
        Console.WriteLine($"{"",-32} loud  peak seconds  width   share of each band in dB: up to {string.Join(' ', s_bands[1..])} Hz");
        foreach (var name in book.RecipeNames.Order().Concat(book.PieceNames.Order()))
        {
            var buffer = book.Render(name).Result[0];
            var channels = buffer.ToFloats();
            // With one channel both are the same, so the side is silent and its level is -120 dB.
            var (left, right) = (channels[0], channels[^1]);
            float[] middle = [.. left.Zip(right, (l, r) => (l + r) / 2)], side = [.. left.Zip(right, (l, r) => (l - r) / 2)];
            var shares = Spectrum.Bands(middle, s_bands);
            var (loud, peak) = (book.IsPiece(name) ? Loudness.Measure(channels, 3000) : Loudness.Measure([left], 400), Decibels.FromGain(channels.Max(c => c.Max(MathF.Abs))));
            Console.WriteLine($"{name,-32} {loud,5:0.0} {peak,5:0.0} {buffer.Seconds,7:0.00} {Level(side) - Level(middle),6:0}   {string.Join(' ', shares.Select(s => $"{10 * Math.Log10(s / shares.Sum() + 1e-9),4:0}"))}");
            // A slash in a name would point into a folder that doesn't exist.
            File.WriteAllBytes(Path.Combine(folder, name.Replace('/', '-') + ".png"), Spectrum.Draw(middle));
        }
    }

    /// <summary>
    /// The mean power in decibels; the small addend keeps silence from giving minus infinity.
    /// </summary>
    private static double Level(float[] samples) => 10 * Math.Log10(samples.Sum(v => (double)v * v) / samples.Length + 1e-12);
}
