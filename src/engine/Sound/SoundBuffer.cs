/*
 * Quantises float channels once, in the constructor, into one interleaved array of 16-bit samples,
 * from which lengths and float copies are derived on demand.
 */
namespace Zorth.Engine;

/// <summary>A rendered sound with samples of 16 bits, mono or interleaved stereo.</summary>
public sealed class SoundBuffer
{
    internal readonly short[] Samples;
    internal readonly int Channels;

    internal SoundBuffer(float[][] channels, bool loops)
    {
        Loops = loops;
        Channels = channels.Length;
        // The first channel sets the length; a shorter second one would make the indexing below
        // throw.
        var length = channels[0].Length;
        // A loop keeps its full length, since cutting quiet samples would move the point where it
        // starts again.
        if (!loops)
        {
            // The inaudible end is cut off.
            while (length > 1 && channels.All(c => MathF.Abs(c[length - 1]) < 0.0002f))
                length--;
        }
        Samples = new short[length * Channels];
        for (var i = 0; i < length; i++)
        {
            // In stereo, frame 3 fills elements 6 and 7. Clamping keeps 1.2 at 32767 instead of
            // letting it wrap round.
            for (var c = 0; c < Channels; c++)
                Samples[i * Channels + c] = (short)Math.Clamp(MathF.Round(channels[c][i] * 32767), -32768, 32767);
        }
    }

    public bool Loops { get; }

    public int Length => Samples.Length / Channels;

    public double Seconds => (double)Length / Synth.Rate;

    internal float[][] ToFloats()
    {
        var channels = new float[Channels][];
        for (var c = 0; c < Channels; c++)
        {
            channels[c] = new float[Length];
            for (var i = 0; i < Length; i++)
                channels[c][i] = Samples[i * Channels + c] / 32767f;
        }
        return channels;
    }
}
