using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Plays sound with Raylib, which has only one device for the whole program.</summary>
internal sealed unsafe class RaylibSound : ISoundLibrary
{
    /// <summary>Raylib plays a stream in the middle at 0.6875 of its volume; this evens it out.</summary>
    private const float Volume = 1 / 0.6875f;

    private AudioStream m_stream;

    public bool Open()
    {
        SilenceSystem();
        Raylib.InitAudioDevice();
        return Raylib.IsAudioDeviceReady();
    }

    /// <summary>Switches off the messages of the system's sound library, which writes dozens of lines to the console if there is no sound card.</summary>
    private static void SilenceSystem()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out var library) && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var setHandler))
            _ = ((delegate* unmanaged<delegate* unmanaged<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly]
    private static void Ignore() { }

    public void Load(int frames)
    {
        Unload();
        Raylib.SetAudioStreamBufferSizeDefault(frames);
        m_stream = Raylib.LoadAudioStream(Synth.Rate, 32, 2);
    }

    public void Play()
    {
        Raylib.SetAudioStreamVolume(m_stream, Volume);
        Raylib.PlayAudioStream(m_stream);
    }

    public bool TakesBlock => Raylib.IsAudioStreamProcessed(m_stream);

    public void Write(float[] samples)
    {
        fixed (float* data = samples)
            Raylib.UpdateAudioStream(m_stream, data, samples.Length / 2);
    }

    public void Close()
    {
        Unload();
        Raylib.CloseAudioDevice();
    }

    private void Unload()
    {
        Raylib.UnloadAudioStream(m_stream);
        m_stream = default;
    }
}
