/*
 * Checks how stored preferences become the volume and mute of the music group, and how far music
 * is turned down for a given loudness of other sounds. The sound groups are static, so Dispose
 * puts their volume and mute back for the tests that follow.
 */
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Tests;

/// <summary>The player's volumes, and music that makes room for a fight.</summary>
public sealed class LoudnessTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    private SceneObject? m_audio;

    public LoudnessTests() => Preferences.Open(null);

    public void Dispose()
    {
        m_audio?.DestroyNow();
        foreach (var group in (string[])[SoundEvents.MusicGroup, SoundEvents.EffectsGroup])
            (SoundEvents.Group(group).Volume, SoundEvents.Group(group).Mute) = (1, false);
        Preferences.Open(null);
        m_loop.Dispose();
    }

    private static SoundGroup Music => SoundEvents.Group(SoundEvents.MusicGroup);

    [Theory]
    [InlineData(true, 0.4f, 0.4f, false)]
    [InlineData(true, 1.7f, 1f, false)]
    [InlineData(true, 0.005f, 0.005f, true)]
    [InlineData(false, 0.8f, 0.8f, true)]
    public void MusicStartsAsThePlayerLeftIt(bool enabled, float stored, float volume, bool mute)
    {
        // Stored before the Audio object is copied, since the settings have to find them when they
        // start.
        ZorthPrefs.SetBool("audio.music_enabled", enabled);
        ZorthPrefs.SetFloat("audio.music_volume", stored);
        m_audio = Content.Load<SceneObject>("Audio")!.Copy();
        m_loop.Step(2);
        Assert.Equal((volume, mute), (Music.Volume, Music.Mute));

        // After an advert only what the player allows comes back; the option itself always counts.
        var settings = AudioSettings.Instance!;
        // With a stored 0.8 but music disabled, the first unmuting leaves it mute and the second,
        // made as the option, turns it on. A volume of 0.01 or less stays mute either way.
        settings.MuteMusic(true, false);
        Assert.True(Music.Mute);
        settings.MuteMusic(false, false);
        Assert.Equal(mute, Music.Mute);
        settings.MuteMusic(false, true);
        Assert.Equal(stored <= 0.01f, Music.Mute);
    }

    /// <summary>
    /// Without sliding, the highest threshold reached decides: 0.2 is past 0.1 but not 0.3, which
    /// gives 0.6. With sliding, 0.57 is 0.6 less the drop of 0.3 times the 0.1 beyond the
    /// threshold; halfway between the two levels would be 0.45.
    /// </summary>
    [Theory]
    [InlineData(0.2, false, 0.6)]
    [InlineData(0.5, false, 0.3)]
    [InlineData(0.2, true, 0.57)]
    [InlineData(0.05, false, 1)]
    public void AttenuationFollowsItsTable(double volume, bool sliding, double expected) =>
        Assert.Equal(expected, DamnAttenuator.Wanted(volume, 1, [0, 0.1, 0.3], [1, 0.6, 0.3], sliding), 6);
}
