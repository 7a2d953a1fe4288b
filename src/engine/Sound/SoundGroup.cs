namespace Zorth.Engine;

/// <summary>A group of sounds with a common volume, such as music.</summary>
public sealed class SoundGroup(string name)
{
    private float m_volume = 1;

    public string Name { get; } = name;

    /// <summary>The volume that the player has set, from 0 to 1.</summary>
    public float Volume
    {
        get => m_volume;
        set => m_volume = Math.Clamp(value, 0, 1);
    }

    public bool Mute { get; set; }

    /// <summary>Multiplies the volume: for lowering a group while others are loud.</summary>
    public float Attenuation { get; set; } = 1;

    // Squared, since half of the slider's way should sound half as loud.
    internal float Gain => Mute ? 0 : m_volume * m_volume * Attenuation;
}
