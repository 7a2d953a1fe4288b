/*
 * Each pointer release flips one flag, passes it to the aiming code as its permission to zoom, and
 * recolours the button to match.
 */
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A button that switches the zoom while aiming on and off.</summary>
public sealed class ZoomButton : Behaviour, IPointerPress, IPointerRelease, IDrag
{
    [Bound] private Image? m_image;
    [Bound] private Colour m_zoomOn = Colour.White;
    [Bound] private Colour m_zoomOff = new(1, 1, 1, 0.5f);
    /// <summary>
    /// Starts on, so the first release turns zoom off.
    /// </summary>
    private bool m_toggle = true;

    protected override void OnStart() => Show();

    /// <summary>
    /// Falls back to the object's own image if none is bound; without either, nothing is coloured.
    /// </summary>
    private void Show() => (m_image ?? Get<Image>())?.Colour = m_toggle ? m_zoomOn : m_zoomOff;

    public void OnPointerPress(PointerEvent e) { }

    public void OnDrag(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e)
    {
        m_toggle = !m_toggle;
        Aiming.Instance?.ZoomAllowed = m_toggle;
        Show();
    }
}
