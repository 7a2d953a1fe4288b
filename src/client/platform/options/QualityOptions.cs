using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>The option to draw everything at half the size, for weak machines. The window keeps its size.</summary>
public static class QualityOptions
{
    private const string Key = "quality.half_resolution";

    private static bool s_applied;
    private static bool s_halfResolution;
    private static (int Width, int Height)? s_nativeResolution;

    /// <summary>Called with the size in which the game is to be drawn. Set by the renderer.</summary>
    public static Action<int, int> SetResolution { get; set; } = (_, _) => { };

    /// <summary>Applies the stored option. Only the first call does anything.</summary>
    public static void Apply()
    {
        if (s_applied)
            return;
        s_applied = true;
        NativeResolution = (Device.ScreenWidth, Device.ScreenHeight);
        HalfResolution = ZorthPrefs.GetInt(Key, 0) != 0;
    }

    /// <summary>The full size of the window, even while the game is drawn at half of it.</summary>
    public static (int Width, int Height) NativeResolution
    {
        get => s_nativeResolution ??= (Device.ScreenWidth, Device.ScreenHeight);
        set => s_nativeResolution = value;
    }

    public static bool HalfResolution
    {
        get => s_halfResolution;
        set
        {
            if (value == s_halfResolution)
                return;
            s_halfResolution = value;
            var (width, height) = NativeResolution;
            if (value)
                (width, height) = (width / 2, height / 2);
            Log.Info($"{(value ? "Half" : "Full")} resolution ({width} x {height})");
            SetResolution(width, height);
            ZorthPrefs.SetBool(Key, value);
            ZorthPrefs.Save();
        }
    }

    internal static void Reset()
    {
        s_applied = false;
        s_halfResolution = false;
        s_nativeResolution = null;
    }
}
