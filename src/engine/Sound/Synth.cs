/*
 * Turns one sound layer at a time into samples and adds them to a mono buffer that the caller
 * owns. Add places the notes of the layer in time; Note renders each into its own array, first the
 * source (tone, noise or pluck), then envelope and tremolo, drive and filters. For a loop, the
 * caller passes a buffer of two loops and keeps the second, in which tails and filters have
 * settled. Randomness comes from the seed alone, so equal arguments give equal samples.
 */
namespace Zorth.Engine;

/// <summary>Renders the layers of recipes to samples.</summary>
internal static class Synth
{
    public const int Rate = 44100;

    /// <summary>
    /// Fractions are cut off: 5 ms are 220.5 samples and give 220.
    /// </summary>
    public static int ToSamples(float milliseconds) => (int)(milliseconds * Rate / 1000);

    /// <summary>Adds a layer to a mono buffer.</summary>
    /// <param name="loop">The length of a loop in samples; 0 for none. Frequencies are rounded so that they fit into it, and noise repeats with it. The caller renders it twice in a row.</param>
    /// <param name="held">The length of the note in milliseconds.</param>
    /// <param name="note">The pitch of the note in hertz, for relative pitches.</param>
    public static void Add(SoundLayer layer, float[] buffer, int loop, float tune, int seed, float held = 0, float note = 0, float gain = 1, int start = 0)
    {
        // A layer without an envelope sounds through the whole buffer and uses only its first
        // pitch. It gets the loop length, so that its waves can be fitted to the loop.
        if (!layer.HasEnvelope)
        {
            var steady = new float[buffer.Length];
            Note(layer, steady, layer.Pitches.FirstOrDefault(), loop, tune, seed, held, note);
            Mix(steady, buffer, start, layer.Gain * gain);
            return;
        }
        // The pitches are played in turn, Times times over: 3 pitches and Times 2 give 6 notes,
        // and note 4 has pitch 4 % 3 = 1.
        var notes = Math.Max(1, layer.Pitches.Length);
        var count = Math.Max(1, layer.Times) * notes;
        // In a loop each note is added again one loop later. The second half then also holds the
        // tails of notes from the first, as it will when the sound repeats.
        for (var pass = 0; pass < (loop > 0 ? 2 : 1); pass++)
        {
            for (var i = 0; i < count; i++)
            {
                var at = start + ToSamples(layer.At + i * layer.Every) + pass * loop;
                // Notes are cut at the end of the buffer, and those that would begin after it are
                // skipped.
                var length = Math.Min(ToSamples(layer.NoteLength(held)) + 1, buffer.Length - at);
                if (length <= 0)
                    continue;
                var one = new float[length];
                // Each note has its own seed, so repeated noise differs, but both passes use the
                // same one. The loop is 0 because a note that fades needn't fit into it.
                Note(layer, one, layer.Pitches.Length == 0 ? default : layer.Pitches[i % notes], 0, tune, seed + i * 7919, held, note);
                Mix(one, buffer, at, layer.Gain * gain);
            }
        }
    }

    private static void Mix(float[] from, float[] into, int at, float gain)
    {
        var count = Math.Min(from.Length, into.Length - at);
        for (var i = 0; i < count; i++)
            into[at + i] += from[i] * gain;
    }

    /// <summary>The length of a layer in samples.</summary>
    public static int Length(SoundLayer layer, float held = 0) =>
        ToSamples(layer.At + (Math.Max(1, layer.Times) * Math.Max(1, layer.Pitches.Length) - 1) * layer.Every + layer.NoteLength(held)) + 1;

    /// <summary>
    /// The order matters: drive follows the envelope, so loud parts are distorted more than quiet
    /// ones, and the filters also dampen the overtones that drive adds.
    /// </summary>
    private static void Note(SoundLayer layer, float[] output, Sweep pitch, int loop, float tune, int seed, float held, float note)
    {
        var sweep = layer.Relative ? pitch.Times(note) : pitch;
        sweep = sweep.Times(tune);
        switch (layer.Source)
        {
            case SoundSource.Noise or SoundSource.Pink or SoundSource.Dust:
                AddNoise(layer.Source, output, sweep.To, loop, seed);
                break;
            case SoundSource.Pluck:
                AddPluck(layer, output, sweep.To, seed);
                break;
            default:
                if (layer.Wide > 0)
                {
                    // Wide is in cents, 1200 to the octave: 12 gives a factor of about 1.007. One
                    // tone goes up and one down by it, each at half gain and with its own phase.
                    var off = MathF.Pow(2, layer.Wide / 1200);
                    AddTone(layer, output, sweep.Times(off), loop, 0.5f, 0.13f);
                    AddTone(layer, output, sweep.Times(1 / off), loop, 0.5f, 0.61f);
                }
                else
                {
                    AddTone(layer, output, sweep, loop, 1, 0);
                }
                break;
        }
        Shape(layer, output, loop, held);
        if (layer.Drive > 0)
        {
            // Scales the curve so that an input of 1 still gives 1, whatever the drive.
            var scale = 1 / MathF.Tanh(layer.Drive);
            for (var i = 0; i < output.Length; i++)
                output[i] = MathF.Tanh(layer.Drive * output[i]) * scale;
        }
        Filter(FilterKind.Low, layer.Low);
        Filter(FilterKind.High, layer.High);
        Filter(FilterKind.Band, layer.Band);

        void Filter(FilterKind kind, (Sweep Cut, bool Relative)? given)
        {
            // A relative cutoff is multiplied by the note's pitch, any other by the tuning of the
            // sound.
            if (given is { } cut)
                new SoundFilter(kind, cut.Cut.Times(cut.Relative ? note : tune), layer.Q).Run(output, 0);
        }
    }

    private static void AddTone(SoundLayer layer, float[] output, Sweep pitch, int loop, float gain, float phase)
    {
        var steady = pitch.To;
        // Rounds to whole cycles per loop, at least one, so that the end meets the beginning. With
        // a loop of 22050 samples, 440.6 Hz would be 220.3 cycles; 220 are used, which is 440 Hz.
        if (loop > 0 && !pitch.Moves)
            steady = MathF.Max(1, MathF.Round(steady * loop / Rate)) * Rate / loop;
        double p = phase;
        var step = steady / Rate;
        var fm = layer.FmIndex.At(0);
        for (var i = 0; i < output.Length; i++)
        {
            // Pitch, vibrato and FM depth are updated only every 16 samples, about 0.36 ms, to
            // save costly calls of Pow and Sin.
            if ((i & 15) == 0)
            {
                var ms = i * 1000f / Rate;
                if (pitch.Moves)
                    step = pitch.At(ms) / Rate;
                if (layer.VibRate > 0)
                {
                    // Vibrato grows to its full depth, given in semitones, within the first 250
                    // ms.
                    var depth = layer.VibDepth * Math.Min(1, ms / 250);
                    step = (pitch.Moves ? pitch.At(ms) : steady) / Rate * MathF.Pow(2, depth / 12 * MathF.Sin(2 * MathF.PI * layer.VibRate * ms / 1000));
                }
                fm = layer.FmIndex.At(ms);
            }
            var at = p;
            // The modulator needs the unwrapped phase: with a ratio of 1.5 it would jump if p went
            // back to 0 after each cycle.
            if (layer.FmRatio > 0)
                at += fm / (2 * Math.PI) * Math.Sin(2 * Math.PI * layer.FmRatio * p);
            at -= Math.Floor(at);
            output[i] += gain * Wave(layer.Source, (float)at, step);
            p += step;
            // Taking off a whole number of cycles keeps p small without moving the carrier's
            // phase.
            if (p > 1e6)
                p -= 1e6;
        }
    }

    /// <summary>
    /// The default is a square wave, made of two saws half a cycle apart: at 0.25 it is -0.5 - 0.5
    /// = -1, at 0.75 it is 1.
    /// </summary>
    private static float Wave(SoundSource source, float p, float step) => source switch
    {
        SoundSource.Sine => MathF.Sin(2 * MathF.PI * p),
        SoundSource.Tri => 1 - 4 * MathF.Abs(p - 0.5f),
        SoundSource.Saw => Saw(p, step),
        _ => Saw(p, step) - Saw(p < 0.5f ? p + 0.5f : p - 0.5f, step),
    };

    /// <summary>A sawtooth wave with a rounded jump, to avoid aliasing in high notes.</summary>
    private static float Saw(float p, float step)
    {
        // The plain saw jumps from 1 to -1. Within one step on either side a parabola is taken
        // off, so that both sides meet at 0.
        var value = 2 * p - 1;
        if (p < step)
        {
            var x = p / step;
            value -= 2 * x - x * x - 1;
        }
        else if (p > 1 - step)
        {
            var x = (p - 1) / step;
            value -= x * x + 2 * x + 1;
        }
        return value;
    }

    private static void AddNoise(SoundSource source, float[] output, float perSecond, int loop, int seed)
    {
        var random = new Noise(seed);
        float a = 0, b = 0, c = 0;
        for (var i = 0; i < output.Length; i++)
        {
            // Restarting the noise makes the second loop repeat the first, while the pink filters
            // keep their state and so pass the seam without a click.
            if (loop > 0 && i == loop)
                random = new Noise(seed);
            var w = random.Next();
            switch (source)
            {
                case SoundSource.Pink:
                    a = 0.99765f * a + 0.099f * w;
                    b = 0.963f * b + 0.2965f * w;
                    c = 0.57f * c + 1.0526f * w;
                    output[i] = (a + b + c) / 3 + 0.06f * w;
                    break;
                case SoundSource.Dust:
                    // The chance per sample: 441 per second give a grain in one of 100 samples on
                    // average.
                    output[i] = random.Next01() < perSecond / Rate ? w : 0;
                    break;
                default:
                    output[i] = w;
                    break;
            }
        }
    }

    private struct Noise(int seed)
    {
        /// <summary>
        /// The last bit is set because a xorshift state of 0 would stay 0 for good.
        /// </summary>
        private uint m_state = (uint)seed * 2654435761u ^ 0x9E3779B9u | 1;

        public float Next() => Next01() * 2 - 1;

        public float Next01()
        {
            m_state ^= m_state << 13;
            m_state ^= m_state >> 17;
            m_state ^= m_state << 5;
            // The upper 24 bits fit exactly into a float, so the result is at least 0 and below 1.
            return (m_state >> 8) / 16777216f;
        }
    }

    /// <summary>Adds a plucked string (Karplus-Strong): noise in a delay line, which is smoothed in each round.</summary>
    private static void AddPluck(SoundLayer layer, float[] output, float hertz, int seed)
    {
        // The averaging in each round delays by half a sample, which is taken off here. 440 Hz
        // need 99.73 samples: 99 come from the line, the rest from the all-pass filter.
        var period = Rate / hertz - 0.5f;
        var whole = Math.Max(2, (int)period);
        var fraction = period - whole;
        var allPass = (1 - fraction) / (1 + fraction);
        var line = new float[whole];
        var random = new Noise(seed);
        var smooth = 1 - MathF.Exp(-2 * MathF.PI * layer.Tone / Rate);
        var low = 0f;
        for (var i = 0; i < whole; i++)
            line[i] = low += (random.Next() - low) * smooth;
        // A constant offset would pass the averaging undamped and shift the whole note, so it is
        // removed.
        var mean = line.Average();
        for (var i = 0; i < whole; i++)
            line[i] -= mean;
        // The factor per round that lowers the string by 60 dB within Fall, but no faster than in
        // 20 ms. At 440 Hz and 1000 ms it is 10^(-3/440), about 0.984.
        var loss = MathF.Pow(10, -3 / (hertz * Math.Max(0.02f, layer.Fall / 1000)));
        float last = 0, lastIn = 0, lastOut = 0;
        for (int i = 0, at = 0; i < output.Length; i++)
        {
            var value = line[at];
            output[i] += value;
            var round = (value + last) / 2 * loss;
            last = value;
            lastOut = allPass * (round - lastOut) + lastIn;
            lastIn = round;
            line[at] = lastOut;
            at = at + 1 == whole ? 0 : at + 1;
        }
    }

    private static void Shape(SoundLayer layer, float[] output, int loop, float held)
    {
        if (layer.HasEnvelope)
        {
            var (rise, hold) = layer.GetEnvelope(held);
            var attack = ToSamples(rise);
            var falls = attack + ToSamples(hold);
            // A plucked string already fades by Fall in AddPluck; fading it here too would shorten
            // it.
            var ownFall = layer.Source == SoundSource.Pluck;
            // Falls by 60 dB within Fall; with a Fall of 0 the note is silent right after the
            // hold.
            var perSample = layer.Fall > 0 ? MathF.Pow(10, -3f / ToSamples(layer.Fall)) : 0;
            var gain = 1f;
            for (var i = 0; i < output.Length; i++)
            {
                if (i < attack)
                    output[i] *= (float)i / attack;
                else if (i >= falls && !ownFall)
                    output[i] *= gain *= perSample;
            }
            // The last 4 ms are faded to 0, so that a note cut off early ends without a click.
            var end = Math.Min(output.Length, ToSamples(4));
            for (var i = 0; i < end; i++)
                output[^(i + 1)] *= (float)i / end;
        }
        if (layer.TremRate <= 0)
            return;
        // Like a steady tone, the tremolo is rounded to whole cycles per loop. The volume swings
        // between 1 and 1 - TremDepth, beginning at 1.
        var rate = loop > 0 ? MathF.Max(1, MathF.Round(layer.TremRate * loop / Rate)) * Rate / loop : layer.TremRate;
        for (var i = 0; i < output.Length; i++)
            output[i] *= 1 - layer.TremDepth * (0.5f - 0.5f * MathF.Cos(2 * MathF.PI * rate * i / Rate));
    }
}
