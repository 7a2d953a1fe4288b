namespace Zorth.Engine;

/// <summary>A playing sound: its samples, the position in them, the speed, and the volumes of both channels.</summary>
internal sealed class Voice(string eventName, string recipe, SoundBuffer buffer, SoundGroup group, SceneObject? owner)
{
    public readonly string EventName = eventName;
    public readonly string Recipe = recipe;
    public readonly SoundBuffer Buffer = buffer;
    public readonly SoundGroup Group = group;
    public readonly SceneObject? Owner = owner;
    public double Position;
    public double Speed = 1;

    /// <summary>The number of samples to wait before it begins.</summary>
    public int Delay;
    public float Gain = 1;
    public float Left, Right;
    public float WantedLeft = 1, WantedRight = 1;

    /// <summary>The volume that results from its distance.</summary>
    public float Nearness = 1;

    /// <summary>The coefficient of a low-pass filter: below 1 distant sounds get duller.</summary>
    public float Clearness = 1;

    public bool Paused, HasEnded, Fresh = true;

    /// <summary>The number of samples for fading in and out.</summary>
    public int FadeLength = Synth.ToSamples(5);

    /// <summary>The number of samples until it ends or pauses; -1 if it goes on.</summary>
    public int StopIn = -1;
    public bool PauseThen;
    private float m_fade = 1, m_fading;
    private float m_airLeft, m_airRight;

    public float Loudness => Gain * MathF.Max(WantedLeft, WantedRight) * Group.Gain;

    /// <summary>Whether it is fading out or will end soon.</summary>
    public bool IsLeaving => HasEnded || m_fading < 0 || StopIn >= 0 && !PauseThen;

    public void FadeIn(int samples) => (m_fade, m_fading) = (0, 1f / Math.Max(1, samples));

    public void FadeOut(int samples)
    {
        PauseThen = false;
        m_fading = -1f / Math.Max(1, samples);
    }

    public void Resume()
    {
        if (!Paused)
        {
            // Cancel a pause that hasn't begun.
            (StopIn, PauseThen) = (-1, false);
            return;
        }
        Paused = false;
        FadeIn(Synth.ToSamples(5));
    }

    /// <summary>Adds its samples to interleaved stereo output.</summary>
    public void Mix(Span<float> output)
    {
        var frames = output.Length / 2;
        var groupGain = Group.Gain * Gain / 32768f;
        if (Fresh)
            (Left, Right, Fresh) = (WantedLeft * groupGain, WantedRight * groupGain, false);
        var stepLeft = (WantedLeft * groupGain - Left) / frames;
        var stepRight = (WantedRight * groupGain - Right) / frames;
        if (Left == 0 && Right == 0 && stepLeft == 0 && stepRight == 0 && Delay == 0 && StopIn < 0 && m_fading == 0)
        {
            Skip(frames);
            return;
        }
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
                m_fading = -1f / FadeLength;
            if (Paused)
            {
                if (m_fading < 0)
                {
                    HasEnded = true;
                    return;
                }
                continue;
            }
            if (m_fading != 0)
            {
                m_fade += m_fading;
                if (m_fade >= 1)
                    (m_fade, m_fading) = (1, 0);
                if (m_fade <= 0)
                {
                    m_fading = 0;
                    if (!PauseThen)
                    {
                        HasEnded = true;
                        return;
                    }
                    (Paused, PauseThen) = (true, false);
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
            if (Clearness < 1)
            {
                left = m_airLeft += (left - m_airLeft) * Clearness;
                right = m_airRight += (right - m_airRight) * Clearness;
            }
            output[i * 2] += left * Left * m_fade;
            output[i * 2 + 1] += right * Right * m_fade;
            Position += Speed;
        }
        (Left, Right) = (WantedLeft * groupGain, WantedRight * groupGain);
    }

    /// <summary>Only moves the position on, for sounds that are muted or too far away.</summary>
    private void Skip(int frames)
    {
        if (Paused)
            return;
        Position += Speed * frames;
        if (Position < Buffer.Length)
            return;
        if (Buffer.Loops)
            Position %= Buffer.Length;
        else
            HasEnded = true;
    }
}
