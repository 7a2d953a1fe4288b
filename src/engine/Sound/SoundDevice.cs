using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>The machine's sound output, if it has one.</summary>
internal static unsafe class SoundDevice
{
    private static AudioStream s_stream;

    public static bool IsOpen { get; private set; }

    public static void Open()
    {
        if (IsOpen)
            return;
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Info("There is no sound device; the game goes on without sound");
            return;
        }
        Raylib.SetAudioStreamBufferSizeDefault(1024);
        s_stream = Raylib.LoadAudioStream(Synth.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(s_stream, &Fill);
        Raylib.PlayAudioStream(s_stream);
        IsOpen = true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames)
    {
        try { Mixer.Render(new Span<float>(buffer, (int)frames * 2)); }
        catch (Exception e) { Log.Exception(e, "Sound"); }
    }

    public static void Close()
    {
        if (!IsOpen)
            return;
        IsOpen = false;
        Raylib.UnloadAudioStream(s_stream);
        Raylib.CloseAudioDevice();
    }
}
