/*
 * Pins both anchors of the object's rectangle to one point, then adds the offset and a safe-area
 * inset, at start and whenever a caller asks.
 */
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Keeps its object at a relative position of the screen. At an edge it stays inside the safe area.</summary>
public sealed class Anchor : Behaviour
{
    private const float Edge = 0.05f;

    [Bound] private Vector2 m_anchor = new(0.5f);

    /// <summary>Canvas units.</summary>
    [Bound] private Vector2 m_offset;

    public void MoveTo(Vector2 anchor)
    {
        m_anchor = anchor;
        UpdateLayout();
    }

    protected override void OnStart() => UpdateLayout();

    public void UpdateLayout()
    {
        if (GetInParents<Canvas>() is not { } canvas)
            return;
        var (safe, screen) = (ScreenSafeArea.SafeArea, ScreenSafeArea.ScreenSize);
        // An axis gets an inset only within 0.05 of an edge. With a safe area from 100 to 2300 on
        // a screen 2400 wide, X = 1 gives -100 pixels and X = 0.5 gives 0.
        float Inset(float at, float before, float behind) => at <= Edge ? before : at >= 1 - Edge ? -behind : 0;
        var inset = new Vector2(Inset(m_anchor.X, safe.Min.X, screen.X - safe.Max.X), Inset(m_anchor.Y, safe.Min.Y, screen.Y - safe.Max.Y));
        var rect = Object.Rect;
        rect.AnchorMin = rect.AnchorMax = m_anchor;
        rect.AnchoredPosition = m_offset + inset / canvas.PixelsPerUnit;
    }
}
