namespace Zorth.Engine;

/// <summary>Mixes all playing sounds. Called by the sound device's thread, or by the game's thread if there is no device.</summary>
internal static class Mixer
{
    public const int MostVoices = 32;
    private const int MostOfOneRecipe = 4;

    private static readonly List<Voice> s_voices = [];
    private static readonly float[] s_latest = new float[8192];
    private static readonly float[] s_ahead = new float[2 * 132];
    private static int s_latestAt, s_aheadAt, s_hold;
    private static float s_limit = 1, s_wanted = 1;

    public static readonly Lock Gate = new();

    /// <summary>The number of sample frames mixed since the start.</summary>
    public static long Frames { get; private set; }

    public static List<Voice> Voices => s_voices;

    public static SoundRecorder? Recorder { get; set; }

    /// <summary>Adds a sound and returns whether it will be heard. It is dropped if the same sound has just begun. If there are too many, the quietest one ends, but never loops or music.</summary>
    public static bool Add(Voice voice)
    {
        lock (Gate)
        {
            if (!voice.Buffer.Loops)
            {
                var same = s_voices.Where(v => v.Recipe == voice.Recipe && !v.IsLeaving).ToList();
                if (same.Any(v => v.Fresh || v.Position < Synth.ToSamples(40)))
                    return false;
                if (same.Count >= MostOfOneRecipe)
                    same.MinBy(v => v.Loudness)!.StopIn = 0;
                var effects = s_voices.Where(v => !v.Buffer.Loops && v.Group == voice.Group && !v.IsLeaving).ToList();
                if (effects.Count >= MostVoices)
                {
                    var quietest = effects.MinBy(v => v.Loudness)!;
                    if (quietest.Loudness > voice.Loudness)
                        return false;
                    quietest.StopIn = 0;
                }
            }
            s_voices.Add(voice);
            return true;
        }
    }

    /// <summary>Mutes all but the nearest loops of each sound, such as the engines of many ships.</summary>
    public static void MuteFarLoops()
    {
        foreach (var voice in s_voices)
        {
            if (!voice.Buffer.Loops || voice.Owner == null)
                continue;
            var nearer = 0;
            foreach (var other in s_voices)
            {
                if (other != voice && other.Recipe == voice.Recipe && other.Nearness > voice.Nearness)
                    nearer++;
            }
            if (nearer >= MostOfOneRecipe)
                voice.WantedLeft = voice.WantedRight = 0;
        }
    }

    /// <summary>Mixes the next samples into interleaved stereo output.</summary>
    public static void Render(Span<float> output)
    {
        output.Clear();
        // While a device comes or goes, its thread and the game's may both be here.
        lock (Gate)
        {
            foreach (var voice in s_voices)
                voice.Mix(output);
            s_voices.RemoveAll(static v => v.HasEnded);
            Limit(output);
            for (var i = 0; i < output.Length; i += 2)
            {
                s_latest[s_latestAt] = output[i];
                s_latestAt = (s_latestAt + 1) & (s_latest.Length - 1);
            }
            Frames += output.Length / 2;
        }
        Recorder?.Take(output);
    }

    private static void Limit(Span<float> output)
    {
        const float Most = 0.89f;
        for (var i = 0; i < output.Length; i += 2)
        {
            var peak = MathF.Max(MathF.Abs(output[i]), MathF.Abs(output[i + 1]));
            var wanted = peak > Most ? Most / peak : 1;
            // The gain stays low until the peak has passed.
            if (wanted <= s_wanted || s_hold == 0)
                (s_wanted, s_hold) = (wanted, s_ahead.Length / 2);
            else
                s_hold--;
            s_limit = s_wanted < s_limit ? MathF.Max(s_wanted, s_limit - 1f / 66) : s_limit + (s_wanted - s_limit) * 0.0004f;
            var (left, right) = (s_ahead[s_aheadAt], s_ahead[s_aheadAt + 1]);
            (s_ahead[s_aheadAt], s_ahead[s_aheadAt + 1]) = (output[i], output[i + 1]);
            s_aheadAt = (s_aheadAt + 2) % s_ahead.Length;
            output[i] = Math.Clamp(left * s_limit, -1, 1);
            output[i + 1] = Math.Clamp(right * s_limit, -1, 1);
        }
    }

    /// <summary>Copies the latest samples of the left channel, the oldest first.</summary>
    public static void CopyLatest(Span<float> into)
    {
        lock (Gate)
        {
            for (var i = 0; i < into.Length; i++)
                into[i] = s_latest[(s_latestAt - into.Length + i) & (s_latest.Length - 1)];
        }
    }

    public static void Reset()
    {
        lock (Gate)
        {
            s_voices.Clear();
            Array.Clear(s_latest);
            Array.Clear(s_ahead);
            Frames = 0;
            s_limit = s_wanted = 1;
        }
    }
}
