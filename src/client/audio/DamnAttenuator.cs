using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Lowers the volume of one mixer group while the game as a whole is loud. The factor is multiplied with the player's own volume.</summary>
public sealed class DamnAttenuator : Behaviour
{
    [Bound] private string m_group = "";
    [Bound] private double[] m_thresholds = [];
    [Bound] private double[] m_attenuations = [];
    [Bound] private double m_changeSeconds = 1;
    [Bound] private bool m_sliding;
    private double m_attenuation = 1;
    private double m_targetAttenuation = 1;
    private double m_sourceAttenuation = 1;
    private double m_changeSecondsCurrent;
    private double m_previousTime;

    public double Attenuation => m_attenuation;

    protected override void OnUpdate()
    {
        var now = SoundClock.Now;
        var elapsed = now - m_previousTime;
        m_previousTime = now;
        if (DamnSystem.Instance != null)
            Retarget(DamnSystem.Volume);
        if (m_attenuation == m_targetAttenuation)
            return;
        m_changeSecondsCurrent += elapsed;
        var f = m_changeSeconds > 0 ? Math.Clamp(m_changeSecondsCurrent / m_changeSeconds, 0, 1) : 1;
        var a = m_targetAttenuation * f + m_sourceAttenuation * (1 - f);
        if (a == m_attenuation)
            return;
        if (m_group.Length > 0)
            SoundEvents.Group(m_group).Attenuation = (float)a;
        m_attenuation = a;
    }

    private void Retarget(double volume)
    {
        var wanted = Wanted(volume, m_attenuation, m_thresholds, m_attenuations, m_sliding);
        if (wanted == m_targetAttenuation)
            return;
        m_targetAttenuation = wanted;
        m_sourceAttenuation = m_attenuation;
        m_changeSecondsCurrent = 0;
    }

    /// <summary>The attenuation for a loudness: that of the highest threshold reached, or the current one below the first.</summary>
    /// <param name="sliding">Whether to interpolate towards the next threshold's attenuation.</param>
    internal static double Wanted(double volume, double current, double[] thresholds, double[] attenuations, bool sliding)
    {
        var (wanted, lower, i) = (current, 0.0, 0);
        while (i < thresholds.Length && i < attenuations.Length && volume >= thresholds[i])
        {
            wanted = attenuations[i];
            lower = thresholds[i++];
        }
        var x = volume - lower;
        return sliding && i < thresholds.Length && i < attenuations.Length && x > 0 ? wanted * (1 - x) + x * attenuations[i] : wanted;
    }
}
