using System.Globalization;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Records the game's sound as sound.wav until it is disposed of, with a list of the posted sound events and their times.</summary>
public sealed class SoundAlbum : IDisposable
{
    private readonly SoundRecorder m_recorder;
    private readonly StreamWriter m_list;

    public SoundAlbum(string folder)
    {
        Directory.CreateDirectory(folder);
        m_recorder = new SoundRecorder(Path.Combine(folder, "sound.wav"));
        m_list = new StreamWriter(Path.Combine(folder, "sounds.txt")) { AutoFlush = true };
        SoundEvents.Posted += OnPosted;
    }

    private void OnPosted(string name, SoundAction action, SceneObject? owner, string? plays) =>
        m_list.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{SoundClock.Now,8:0.00} {Scenes.ActiveName,-12} {action,-7} {name,-32} {plays ?? "-",-24} {owner?.Name}"));

    public void Dispose()
    {
        SoundEvents.Posted -= OnPosted;
        m_recorder.Dispose();
        m_list.Dispose();
    }
}
