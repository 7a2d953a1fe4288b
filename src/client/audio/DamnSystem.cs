/*
 * Averages the absolute values of the latest sound samples, scales that by the sensitivity and
 * blends it into a running loudness. OnUpdate counts down the wait between measurements and passes
 * each new level to Follow, which updates the static Volume and its per-instance copies. OnStart
 * resets Volume, so smoothing starts again from silence.
 */
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Measures sixteen times a second how loud all sounds together are, so that <see cref="DamnAttenuator"/> can lower some.</summary>
public sealed class DamnSystem : Behaviour
{
    private const int SamplesPerSecond = 44100;
    private const double Interval = 0.0625;

    [Bound] private double m_trackedVolumeSeconds = 2;
    [Bound] private double m_sensitivity = 1;
    /// <summary>
    /// Holds one interval of samples: 44100 / 16 gives 2756, rounded down.
    /// </summary>
    private readonly float[] m_data = new float[SamplesPerSecond / 16];
    private double m_sampledSeconds;
    private double m_previousTime;

    public static DamnSystem? Instance { get; private set; }

    /// <summary>The smoothed loudness.</summary>
    public static double Volume { get; private set; }

    public double TrackedVolumeSeconds
    {
        get => m_trackedVolumeSeconds;
        set => m_trackedVolumeSeconds = value;
    }

    public double Sensitivity
    {
        get => m_sensitivity;
        set => m_sensitivity = value;
    }

    public double TrackedVolume { get; private set; }

    public double TrackedVolumeAvg { get; private set; }

    protected override void OnStart()
    {
        Instance = this;
        Volume = 0;
    }

    protected override void OnDestroy()
    {
        // A later instance may have taken over; it must stay registered.
        if (Instance == this)
            Instance = null;
    }

    protected override void OnUpdate()
    {
        var now = SoundClock.Now;
        var elapsed = now - m_previousTime;
        m_previousTime = now;
        if (m_sampledSeconds > 0)
        {
            m_sampledSeconds -= elapsed;
            return;
        }
        m_sampledSeconds = Interval;
        SoundEvents.CopyLatest(m_data);
        var sum = 0.0;
        foreach (var sample in m_data)
            sum += Math.Abs(sample);
        Follow(sum * m_sensitivity / m_data.Length);
    }

    /// <summary>Updates the smoothed loudness with a new measurement.</summary>
    internal void Follow(double level)
    {
        // With the defaults, 0.0625 / 2 gives a weight of 0.03125, so a level of 1 after silence
        // raises Volume to 0.03125.
        var weight = Math.Min(1, m_sampledSeconds / m_trackedVolumeSeconds);
        // Written as a negation so that NaN, from 0 / 0, is rejected too.
        if (!(weight > 0))
            return;
        Volume = weight * level + (1 - weight) * Volume;
        TrackedVolume = level;
        TrackedVolumeAvg = Volume;
    }
}
