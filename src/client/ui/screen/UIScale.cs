using Zorth.Client.Platform;

namespace Zorth.Client.Ui;

/// <summary>How large the interface is drawn: a little larger on phones. A desktop's screen counts as the one that everything is laid out for.</summary>
public static class UIScale
{
    public const float ScaleNormal = 1;
    public const float ScalePhone = 1.2f;

    private const float ReferenceInches = 5.818182f;
    private const float SmallestInches = 7;

    private static bool? s_isSmallScreen;

    /// <summary>Pixels an inch, if the device is one that is held in the hand.</summary>
    public static float? HandheldDensity { get; set; }

    /// <summary>Uses the phone scale everywhere.</summary>
    public static bool ForceGlobalMobileScaling { get; set; }

    /// <summary>At most 7 inches across; settled when first asked.</summary>
    public static bool IsSmallScreen => s_isSmallScreen ??= Measure();

    private static bool Measure()
    {
        var (width, height) = QualityOptions.NativeResolution;
        return HandheldDensity is { } density and > 0 && MathF.Sqrt((float)width * width + (float)height * height) / density <= SmallestInches;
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
