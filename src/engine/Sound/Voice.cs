namespace Zorth.Engine;

/// <summary>One sound that plays: a buffer, a place in it, a speed and two gains.</summary>
internal sealed class Voice(string eventName, string recipe, SoundBuffer buffer, SoundGroup group, SceneObject? owner)
{
    public readonly string EventName = eventName;
    public readonly string Recipe = recipe;
    public readonly SoundBuffer Buffer = buffer;
    public readonly SoundGroup Group = group;
    public readonly SceneObject? Owner = owner;
    public double Position;
    public double Speed = 1;

    /// <summary>Samples to wait before it begins.</summary>
    public int Delay;
    public float Gain = 1;
    public float Left, Right;
    public float WantedLeft = 1, WantedRight = 1;
    public bool Paused, HasEnded, Fresh = true;

    /// <summary>Gain lost a sample while it ends.</summary>
    public float Fading;

    /// <summary>Samples until it ends or pauses, or -1.</summary>
    public int StopIn = -1;
    public bool PauseThen;
    private float m_fade = 1;

    public float Loudness => Gain * MathF.Max(WantedLeft, WantedRight) * Group.Gain;

    /// <summary>Adds its samples to interleaved stereo output.</summary>
    public void Mix(Span<float> output)
    {
        var frames = output.Length / 2;
        var groupGain = Group.Gain * Gain / 32768f;
        if (Fresh)
            (Left, Right, Fresh) = (WantedLeft * groupGain, WantedRight * groupGain, false);
        var stepLeft = (WantedLeft * groupGain - Left) / frames;
        var stepRight = (WantedRight * groupGain - Right) / frames;
        var (samples, channels, length) = (Buffer.Samples, Buffer.Channels, Buffer.Length);
        for (var i = 0; i < frames; i++)
        {
            Left += stepLeft;
            Right += stepRight;
            if (Delay > 0)
            {
                Delay--;
                continue;
            }
            if (StopIn >= 0 && StopIn-- == 0)
                Fading = 1f / Synth.Samples(5);
            if (Paused)
                continue;
            if (Fading > 0)
            {
                m_fade -= Fading;
                if (m_fade <= 0)
                {
                    if (PauseThen)
                        (Paused, PauseThen, Fading, m_fade) = (true, false, 0, 1);
                    else
                        HasEnded = true;
                    if (HasEnded)
                        return;
                    continue;
                }
            }
            var at = (int)Position;
            if (at >= length)
            {
                if (!Buffer.Loops)
                {
                    HasEnded = true;
                    return;
                }
                Position -= length;
                at = (int)Position;
            }
            var part = (float)(Position - at);
            var next = at + 1 < length ? at + 1 : Buffer.Loops ? 0 : at;
            float left, right;
            if (channels == 1)
            {
                left = right = samples[at] + (samples[next] - samples[at]) * part;
            }
            else
            {
                left = samples[at * 2] + (samples[next * 2] - samples[at * 2]) * part;
                right = samples[at * 2 + 1] + (samples[next * 2 + 1] - samples[at * 2 + 1]) * part;
            }
            output[i * 2] += left * Left * m_fade;
            output[i * 2 + 1] += right * Right * m_fade;
            Position += Speed;
        }
    }
}
