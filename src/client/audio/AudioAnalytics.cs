using System.Globalization;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Reports how loud players play, split at the start and end of battles. A desktop tells nothing of its own volume or headphones.</summary>
public sealed class AudioAnalytics : Behaviour
{
    private const double SampleInterval = 0.0625;
    private const int MediaVolume = 100;

    private static bool m_battle;

    private double m_warmup_timer = 10;
    private double m_flush_timer = 60;
    private double m_update_time;
    private double m_seconds_to_next_audio_sample;
    private bool m_battle_flushed;
    private int m_avg_count;
    private double m_avg_sfx_volume_sum, m_avg_music_volume_sum, m_avg_device_media_volume_sum;
    private double m_session_time, m_audio_measured_time, m_audio_active_time, m_muted_sfx_time, m_muted_music_time;
    private double m_sfxPercentage, m_musicPercentage;

    public static void AnnounceBattle(bool battle) => m_battle = battle;

    protected override void OnStart()
    {
        m_update_time = SoundClock.Now;
        Clear();
        m_session_time = 0;
        m_warmup_timer = 10;
        m_flush_timer = 50;
    }

    protected override void OnUpdate()
    {
        var dt = SoundClock.Now - m_update_time;
        if (dt < 0.1)
            return;
        m_update_time = SoundClock.Now;
        if (m_seconds_to_next_audio_sample > 0)
            m_seconds_to_next_audio_sample -= dt;
        else
            Sample();
        if (m_warmup_timer > 0)
        {
            m_warmup_timer -= dt;
            if (m_warmup_timer <= 0)
                Clear();
            return;
        }
        m_session_time += dt;
        m_audio_measured_time += dt;
        if (m_sfxPercentage > 0 || m_musicPercentage > 0)
            m_audio_active_time += dt;
        if (m_sfxPercentage <= 0)
            m_muted_sfx_time += dt;
        if (m_musicPercentage <= 0)
            m_muted_music_time += dt;
        m_flush_timer -= dt;
        if (m_flush_timer > 0 && m_battle_flushed == m_battle)
            return;
        Report();
        m_battle_flushed = m_battle;
        m_flush_timer = 600;
    }

    private void Sample()
    {
        m_sfxPercentage = Percentage(SoundEvents.EffectsGroup);
        m_musicPercentage = Percentage(SoundEvents.MusicGroup);
        m_seconds_to_next_audio_sample = SampleInterval;
        m_avg_count++;
        m_avg_sfx_volume_sum += m_sfxPercentage;
        m_avg_music_volume_sum += m_musicPercentage;
        m_avg_device_media_volume_sum += MediaVolume;
    }

    private static double Percentage(string group) => SoundEvents.Group(group) is { Mute: false } g ? g.Volume * 100 : 0;

    private void Report()
    {
        if (m_avg_count == 0)
            return;
        Analytics.Log("audio_session", new Dictionary<string, string>
        {
            ["avg_sfx_volume"] = Whole(m_avg_sfx_volume_sum / m_avg_count),
            ["avg_music_volume"] = Whole(m_avg_music_volume_sum / m_avg_count),
            ["avg_device_media_volume"] = Whole(m_avg_device_media_volume_sum / m_avg_count),
            ["session_time"] = Whole(m_session_time),
            ["audio_measured_time"] = Whole(m_audio_measured_time),
            ["audio_active_time"] = Whole(m_audio_active_time),
            ["muted_hardware_time"] = "0",
            ["muted_sfx_time"] = Whole(m_muted_sfx_time),
            ["muted_music_time"] = Whole(m_muted_music_time),
            ["headphones_time"] = "0",
            ["game_context"] = m_battle_flushed ? "battle" : "other",
        }, true);
        Clear();
    }

    private static string Whole(double value) => ((long)value).ToString(CultureInfo.InvariantCulture);

    private void Clear()
    {
        m_avg_count = 0;
        m_avg_sfx_volume_sum = m_avg_music_volume_sum = m_avg_device_media_volume_sum = 0;
        m_audio_measured_time = m_audio_active_time = m_muted_sfx_time = m_muted_music_time = 0;
    }
}
