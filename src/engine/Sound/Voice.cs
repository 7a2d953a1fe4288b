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

    /// <summary>Its gain by distance alone.</summary>
    public float Nearness = 1;

    /// <summary>How much of a change gets through from one sample to the next: below 1 the air between takes the brightness.</summary>
    public float Clearness = 1;

    public bool Paused, HasEnded, Fresh = true;

    /// <summary>Samples that it takes to come and to go.</summary>
    public int FadeLength = Synth.Samples(5);

    /// <summary>Samples until it ends or pauses, or -1.</summary>
    public int StopIn = -1;
    public bool PauseThen;
    private float m_fade = 1, m_fading;
    private float m_airLeft, m_airRight;

    public float Loudness => Gain * MathF.Max(WantedLeft, WantedRight) * Group.Gain;

    /// <summary>On its way out, or soon to be.</summary>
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
            // It was about to pause.
            (StopIn, PauseThen) = (-1, false);
            return;
        }
        Paused = false;
        FadeIn(Synth.Samples(5));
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
            GoOnUnheard(frames);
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

    /// <summary>Muted, or too far away: only its place moves on.</summary>
    private void GoOnUnheard(int frames)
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
