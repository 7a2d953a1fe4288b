/*
 * Turns the device's safe area, given in pixels, into insets in canvas units and lays the
 * rectangle out inside its parent. Start, enabling, a changed rectangle and IgnoreDevice all lead
 * to SetDirty, which does the whole work at once rather than marking it for later. It needs a
 * Canvas among the parents and does nothing while the behaviour is off.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Keeps a rectangle's edges inside the screen's safe area, which no camera hole or rounded corner covers.</summary>
public sealed class SafeAreaInset : Behaviour
{
    [Bound] private bool m_left = true;
    [Bound] private bool m_right = true;
    [Bound] private bool m_top = true;
    [Bound] private bool m_bottom = true;
    [Bound] private bool m_applyDeviceLeftSafeArea = true;
    [Bound] private bool m_applyDeviceRightSafeArea = true;
    [Bound] private bool m_applyDeviceTopSafeArea = true;
    [Bound] private bool m_applyDeviceBottomSafeArea = true;

    /// <summary>Further insets on sides where the device has none, and where it has one.</summary>
    [Bound] private Edges m_offset;
    [Bound] private Edges m_offsetIfSafeAreaPresent;

    /// <summary>Ignores the device's safe area from now on; only the offsets count.</summary>
    public void IgnoreDevice()
    {
        m_applyDeviceLeftSafeArea = m_applyDeviceRightSafeArea = m_applyDeviceTopSafeArea = m_applyDeviceBottomSafeArea = false;
        SetDirty();
    }

    protected override void OnStart() => SetDirty();

    protected override void OnEnable() => SetDirty();

    /// <summary>
    /// The layout is worked out from the parent's size and the insets, not from the rectangle's
    /// present place, so running it again with the same input gives the same result.
    /// </summary>
    protected override void OnRectChanged() => SetDirty();

    public void SetDirty()
    {
        if (!IsOn || GetInParents<Canvas>() is not { } canvas)
            return;
        var (safe, screen, rect) = (ScreenSafeArea.SafeArea, ScreenSafeArea.ScreenSize, Object.Rect);
        // With 90 device pixels, 1.5 pixels per unit and an offset of 10 for that case, the inset
        // is 90 / 1.5 + 10 = 70. The offset is chosen by the device's inset even where apply is
        // false.
        float Inset(float device, bool apply, float offset, float offsetIfPresent) =>
            (apply ? device / canvas.PixelsPerUnit : 0) + (device > 0 ? offsetIfPresent : offset);
        var left = Inset(safe.Min.X, m_applyDeviceLeftSafeArea, m_offset.Left, m_offsetIfSafeAreaPresent.Left);
        var right = Inset(screen.X - safe.Max.X, m_applyDeviceRightSafeArea, m_offset.Right, m_offsetIfSafeAreaPresent.Right);
        var top = Inset(screen.Y - safe.Max.Y, m_applyDeviceTopSafeArea, m_offset.Top, m_offsetIfSafeAreaPresent.Top);
        var bottom = Inset(safe.Min.Y, m_applyDeviceBottomSafeArea, m_offset.Bottom, m_offsetIfSafeAreaPresent.Bottom);
        var parent = rect.GetParentSize();
        // Only a rectangle held at both sides is resized; one held at a single side keeps its
        // width and is just moved. The height below follows the same rule.
        if (m_left && m_right)
            rect.SetWidth(parent.X - left - right);
        if (m_left || m_right)
            rect.MoveToInset(m_left ? RectEdge.Left : RectEdge.Right, m_left ? left : right);
        if (m_top && m_bottom)
            rect.SetHeight(parent.Y - top - bottom);
        if (m_top || m_bottom)
            rect.MoveToInset(m_top ? RectEdge.Top : RectEdge.Bottom, m_top ? top : bottom);
    }
}
