using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>The machine's sound output, if it has one.</summary>
internal static unsafe class SoundDevice
{
    /// <summary>The number of samples in a block. The device buffers two blocks, so that short delays, as by garbage collection, aren't heard.</summary>
    private const int Lump = 1536;

    private static AudioStream s_stream;
    private static Thread? s_feeder;
    private static volatile bool s_open;

    public static bool IsOpen => s_open;

    public static void Open()
    {
        if (s_open)
            return;
        SilenceLibrary();
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Info("There is no sound device; the game goes on without sound");
            return;
        }
        Raylib.SetAudioStreamBufferSizeDefault(Lump);
        s_stream = Raylib.LoadAudioStream(Synth.Rate, 32, 2);
        Raylib.PlayAudioStream(s_stream);
        s_open = true;
        s_feeder = new Thread(Feed) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.Highest };
        s_feeder.Start();
    }

    /// <summary>Switches off the messages of the system's sound library, which writes dozens of lines to the console if there is no sound card.</summary>
    private static void SilenceLibrary()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out var library) && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var setHandler))
            _ = ((delegate* unmanaged<delegate* unmanaged<void>, int>)setHandler)(&Ignore);
    }

    [UnmanagedCallersOnly]
    private static void Ignore() { }

    private static void Feed()
    {
        var samples = new float[Lump * 2];
        fixed (float* data = samples)
        {
            for (; s_open; Thread.Sleep(4))
            {
                while (s_open && Raylib.IsAudioStreamProcessed(s_stream))
                {
                    try { Mixer.Render(samples); }
                    catch (Exception e) { Log.Exception(e, "Sound"); }
                    Raylib.UpdateAudioStream(s_stream, data, Lump);
                }
            }
        }
    }

    public static void Close()
    {
        if (!s_open)
            return;
        s_open = false;
        s_feeder?.Join();
        Raylib.UnloadAudioStream(s_stream);
        Raylib.CloseAudioDevice();
    }
}
