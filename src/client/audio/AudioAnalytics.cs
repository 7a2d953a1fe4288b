/*
 * Samples the volumes of the effects and music groups and adds up how long each was audible or
 * silent. OnUpdate drives everything: it discards a warm-up, then gathers times until the flush
 * timer runs out or a battle starts or ends, when Report sends the figures and Clear begins a new
 * period.
 */
using System.Globalization;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Reports at which volumes players listen, separately for battles and the rest of the game. The device's own volume and headphones aren't known on a desktop.</summary>
public sealed class AudioAnalytics : Behaviour
{
    private const double SampleInterval = 0.0625;
    private const int MediaVolume = 100;

    private static bool s_battle;

    private double m_warmupTimer = 10;
    private double m_flushTimer = 50;
    private double m_updateTime;
    private double m_secondsToNextAudioSample;
    /// <summary>
    /// The kind of time now being gathered: true for a battle. It follows s_battle only after a
    /// report, so that the report names the period that has just ended.
    /// </summary>
    private bool m_battleFlushed;
    private int m_avgCount;
    private double m_avgSfxVolumeSum, m_avgMusicVolumeSum, m_avgDeviceMediaVolumeSum;
    private double m_sessionTime, m_audioMeasuredTime, m_audioActiveTime, m_mutedSfxTime, m_mutedMusicTime;
    private double m_sfxPercentage, m_musicPercentage;

    /// <summary>Tells whether a battle is running, so that its time is reported separately.</summary>
    public static void AnnounceBattle(bool battle) => s_battle = battle;

    protected override void OnStart()
    {
        m_updateTime = SoundClock.Now;
    }

    protected override void OnUpdate()
    {
        var dt = SoundClock.Now - m_updateTime;
        // m_updateTime stays as it is on this return, so short frames add up: with frames of 0.03
        // s, the fourth passes with dt = 0.12.
        if (dt < 0.1)
            return;
        m_updateTime = SoundClock.Now;
        // A pass takes at least 0.1 s, more than SampleInterval, so one pass uses up the wait and
        // the next one samples.
        if (m_secondsToNextAudioSample > 0)
            m_secondsToNextAudioSample -= dt;
        else
            Sample();
        if (m_warmupTimer > 0)
        {
            m_warmupTimer -= dt;
            // Samples taken during the warm-up are dropped here, so that they don't count in the
            // first averages.
            if (m_warmupTimer <= 0)
                Clear();
            return;
        }
        m_sessionTime += dt;
        m_audioMeasuredTime += dt;
        if (m_sfxPercentage > 0 || m_musicPercentage > 0)
            m_audioActiveTime += dt;
        if (m_sfxPercentage <= 0)
            m_mutedSfxTime += dt;
        if (m_musicPercentage <= 0)
            m_mutedMusicTime += dt;
        m_flushTimer -= dt;
        if (m_flushTimer > 0 && m_battleFlushed == s_battle)
            return;
        Report();
        m_battleFlushed = s_battle;
        m_flushTimer = 600;
    }

    private void Sample()
    {
        m_sfxPercentage = Percentage(SoundEvents.EffectsGroup);
        m_musicPercentage = Percentage(SoundEvents.MusicGroup);
        m_secondsToNextAudioSample = SampleInterval;
        m_avgCount++;
        m_avgSfxVolumeSum += m_sfxPercentage;
        m_avgMusicVolumeSum += m_musicPercentage;
        m_avgDeviceMediaVolumeSum += MediaVolume;
    }

    /// <summary>
    /// A volume of 0.8 gives 80; a muted group gives 0, just like one at zero volume.
    /// </summary>
    private static double Percentage(string group) => SoundEvents.Group(group) is { Mute: false } g ? g.Volume * 100 : 0;

    private void Report()
    {
        // Without samples the averages would be 0/0.
        if (m_avgCount == 0)
            return;
        Analytics.Log("audio_session", new Dictionary<string, string>
        {
            ["avg_sfx_volume"] = Whole(m_avgSfxVolumeSum / m_avgCount),
            ["avg_music_volume"] = Whole(m_avgMusicVolumeSum / m_avgCount),
            ["avg_device_media_volume"] = Whole(m_avgDeviceMediaVolumeSum / m_avgCount),
            ["session_time"] = Whole(m_sessionTime),
            ["audio_measured_time"] = Whole(m_audioMeasuredTime),
            ["audio_active_time"] = Whole(m_audioActiveTime),
            ["muted_hardware_time"] = "0",
            ["muted_sfx_time"] = Whole(m_mutedSfxTime),
            ["muted_music_time"] = Whole(m_mutedMusicTime),
            ["headphones_time"] = "0",
            ["game_context"] = m_battleFlushed ? "battle" : "other",
        }, true);
        Clear();
    }

    private static string Whole(double value) => ((long)value).ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// m_sessionTime is left out on purpose: it runs on over all reports, while the other sums
    /// start again.
    /// </summary>
    private void Clear()
    {
        m_avgCount = 0;
        m_avgSfxVolumeSum = m_avgMusicVolumeSum = m_avgDeviceMediaVolumeSum = 0;
        m_audioMeasuredTime = m_audioActiveTime = m_mutedSfxTime = m_mutedMusicTime = 0;
    }
}
