using Zorth.Client.Platform;

namespace Zorth.Client.Ui;

/// <summary>How large the interface is drawn: a little larger on small handheld screens, and at normal size on a desktop.</summary>
public static class UIScale
{
    public const float ScaleNormal = 1;
    public const float ScalePhone = 1.2f;

    private const float ReferenceInches = 5.818182f;
    private const float SmallScreenInches = 7;

    private static bool? s_isSmallScreen;

    /// <summary>Pixels per inch of a handheld device; null on a desktop.</summary>
    public static float? HandheldDensity { get; set; }

    /// <summary>Uses the phone scale everywhere.</summary>
    public static bool ForceGlobalMobileScaling { get; set; }

    /// <summary>Whether the screen is handheld and at most 7 inches across. Determined at the first call.</summary>
    public static bool IsSmallScreen => s_isSmallScreen ??= Measure();

    private static bool Measure()
    {
        var (width, height) = QualityOptions.NativeResolution;
        return HandheldDensity is { } density and > 0 && MathF.Sqrt((float)width * width + (float)height * height) / density <= SmallScreenInches;
    }

    public static float Scale => IsSmallScreen ? ScalePhone : ScaleNormal;

    /// <summary>1 on a screen of the reference height, more on smaller ones.</summary>
    public static float ScaleRaw => HandheldDensity is { } density and > 0 ? ReferenceInches / (QualityOptions.NativeResolution.Height / density) : 1;

    internal static void Reset()
    {
        s_isSmallScreen = null;
        HandheldDensity = null;
        ForceGlobalMobileScaling = false;
    }
}
