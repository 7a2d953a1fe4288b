using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>A set of battle music: its tempo, the prefix of its event names, and how many bars after the next bar line each step of a transition takes place.</summary>
public sealed class BeatConfiguration : Behaviour
{
    [Bound] private BeatPlayer m_beatPlayer = null!;
    [Bound] private double m_musicBpm = 170;
    [Bound] private int m_musicBeatsPerBar = 4;
    [Bound] private string m_audioEventBase = "";
    [Bound] private double[] m_barFirsts = [];
    [Bound] private double[] m_barSeconds = [];
    [Bound] private double[] m_barThirds = [];
    [Bound] private string m_extraStinger = "";
    [Bound] private double m_extraStingerFirstBar;
    [Bound] private double m_extraStingerSecondBar;
    [Bound] private double m_extraStingerThirdBar;

    /// <summary>Seconds per beat.</summary>
    public double Beat => 60 / m_musicBpm;
    public int BeatsPerBar => m_musicBeatsPerBar;
    public string EventBase => m_audioEventBase;
    public double[] BarFirsts => m_barFirsts;
    public double[] BarSeconds => m_barSeconds;
    public double[] BarThirds => m_barThirds;
    public string ExtraStinger => m_extraStinger;
    public (double First, double Second, double Third) ExtraStingerBars => (m_extraStingerFirstBar, m_extraStingerSecondBar, m_extraStingerThirdBar);

    /// <summary>For developers: the next piece of music is from this set.</summary>
    public void SelectThisConfigurationAndActivateMusicControls() => m_beatPlayer.SelectAndActivateMusicControls(this);
}
