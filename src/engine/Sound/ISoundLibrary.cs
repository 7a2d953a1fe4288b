namespace Zorth.Engine;

/// <summary>What <see cref="SoundDevice"/> asks of the sound library. Each call may wait as long as the system's sound server does, and <see cref="Close"/> for ever.</summary>
internal interface ISoundLibrary
{
    /// <summary>Opens the system's default device; returns false if there is none.</summary>
    bool Open();

    /// <summary>Makes a stream that buffers two blocks, in place of the last one. The library lengthens the blocks if the device takes more at once, but doesn't tell.</summary>
    void Load(int frames);

    void Play();

    /// <summary>Whether at least one of the two blocks has been played and waits for new samples.</summary>
    bool TakesBlock { get; }

    /// <summary>Fills a block. What is too short is followed by silence, and what is too long isn't taken.</summary>
    void Write(float[] samples);

    void Close();
}
