using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Whether the view narrows on the target while aiming.</summary>
public sealed class ZoomButton : Behaviour, IPointerPress, IPointerRelease, IDrag
{
    [Bound] private Image? m_image;
    [Bound] private Colour m_zoomOn = Colour.White;
    [Bound] private Colour m_zoomOff = new(1, 1, 1, 0.5f);
    private bool m_toggle = true;

    protected override void OnStart() => Show();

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
