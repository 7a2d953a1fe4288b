using Zorth.Engine;

namespace Zorth.UI;

/// <summary>A tab with two sprites; a tap on it opens its page.</summary>
public sealed class DialogTabButton : DialogTabButtonBase, IPointerClick
{
    [Bound] private Sprite? m_active;
    [Bound] private Sprite? m_inactive;
    [Bound] private List<SceneObject> m_objectsToDeactivate = [];
    [Bound] private Image? m_image;
    [Bound] private bool m_noTextColorChange;
    [Bound] private Label? m_text;
    [Bound] private SceneObject? m_page;

    public override void SetActive(bool active)
    {
        m_image ??= Get<Image>();
        if (m_image != null)
        {
            m_image.Sprite = active ? m_active : m_inactive;
            m_image.Enabled = m_image.Sprite != null;
        }
        m_text ??= GetInChildren<Label>(true);
        if (!m_noTextColorChange && m_text != null)
            m_text.Colour = active ? Colour.White : ZorthColors.blue;
        foreach (var o in m_objectsToDeactivate)
            o.Active = !active;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (m_page != null)
            m_page.Active = true;
    }
}
