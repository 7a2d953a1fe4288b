using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>The option to draw everything at half the size, for weak machines. The window keeps its size.</summary>
public static class QualityOptions
{
    private const string Key = "quality.half_resolution";

    private static bool s_applied;
    private static bool s_halfResolution;
    private static (int Width, int Height)? s_nativeResolution;

    /// <summary>Takes the size of the drawn picture; whoever draws sets it.</summary>
    public static Action<int, int> SetResolution { get; set; } = (_, _) => { };

    /// <summary>Applies what is stored; only the first call of a run does.</summary>
    public static void Apply()
    {
        if (s_applied)
            return;
        s_applied = true;
        NativeResolution = (Device.ScreenWidth, Device.ScreenHeight);
        HalfResolution = ZorthPrefs.GetInt(Key, 0) != 0;
    }

    /// <summary>The real size of the screen, also while half of it is drawn.</summary>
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
