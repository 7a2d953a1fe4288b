/*
 * Sets a root canvas's pixels per unit from the screen's height and the phone scale. Enabling
 * reads the player's stored scale and calculates once by force; after that each update only
 * compares heights and recalculates when the height has changed.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Scales a root canvas to the screen's height, larger on phones or where the player chose so.</summary>
public sealed class ZorthCanvasScaler : Behaviour
{
    [Bound] private string m_scaleKey = "";
    private bool m_overridePhoneScale;
    private float m_phoneScale = UIScale.ScalePhone;
    private float m_prevScaleFactor;
    private int m_oldHeight;
    private Canvas? m_canvas;

    public bool ForceMobileScaling { get; set; }

    protected override void OnEnable()
    {
        // A stored scale also switches mobile scaling on, or it would have no effect on a large
        // screen.
        if (m_scaleKey.Length > 0 && ZorthPrefs.HasKey(m_scaleKey))
        {
            m_overridePhoneScale = ForceMobileScaling = true;
            m_phoneScale = ZorthPrefs.GetFloat(m_scaleKey);
        }
        m_canvas = Get<Canvas>();
        CalculateScale(true);
    }

    protected override void OnUpdate() => CalculateScale(false);

    public void CalculateScale(bool force)
    {
        // Force is for changes that leave the height alone, such as another ForceMobileScaling.
        // Canvases inside others are left out.
        if (m_canvas is not { IsRoot: true } || Device.ScreenHeight == m_oldHeight && !force)
            return;
        m_oldHeight = Device.ScreenHeight;
        var phone = m_overridePhoneScale ? m_phoneScale : UIScale.ScalePhone;
        var isPhone = ForceMobileScaling || UIScale.ForceGlobalMobileScaling || UIScale.IsSmallScreen;
        SetScaleFactor(m_oldHeight / Canvas.Height * (isPhone ? phone : UIScale.ScaleNormal));
    }

    public void SetScaleFactor(float scaleFactor)
    {
        if (scaleFactor == m_prevScaleFactor || m_canvas == null)
            return;
        m_prevScaleFactor = scaleFactor;
        m_canvas.PixelsPerUnit = scaleFactor;
    }
}
