using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>One music set: its tempo, the start of its event names, and how many bars after the next bar line each step of a change comes.</summary>
public sealed class BeatConfiguration : Behaviour
{
    [Bound] private double m_music_bpm = 170;
    [Bound] private int m_music_beatsPerBar = 4;
    [Bound] private string m_audio_event_base = "";
    [Bound] private double[] m_bar_firsts = [];
    [Bound] private double[] m_bar_seconds = [];
    [Bound] private double[] m_bar_thirds = [];
    [Bound] private string m_extra_stinger = "";
    [Bound] private double m_extra_stinger_first_bar;
    [Bound] private double m_extra_stinger_second_bar;
    [Bound] private double m_extra_stinger_third_bar;

    public double Beat => 60 / m_music_bpm;
    public int BeatsPerBar => m_music_beatsPerBar;
    public string EventBase => m_audio_event_base;
    public double[] BarFirsts => m_bar_firsts;
    public double[] BarSeconds => m_bar_seconds;
    public double[] BarThirds => m_bar_thirds;
    public string ExtraStinger => m_extra_stinger;
    public (double First, double Second, double Third) ExtraStingerBars => (m_extra_stinger_first_bar, m_extra_stinger_second_bar, m_extra_stinger_third_bar);
}
