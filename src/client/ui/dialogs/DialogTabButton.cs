using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A tab with two sprites; a tap on it opens its page.</summary>
public sealed class DialogTabButton : DialogTabButtonBase, IPointerClick, IPointerEnter, IPointerLeave
{
    [Bound] private Sprite? m_active;
    [Bound] private Sprite? m_inactive;
    [Bound] private Sprite? m_hover;

    /// <summary>Shown only while the tab isn't chosen.</summary>
    [Bound] private List<SceneObject> m_objectsToDeactivate = [];

    /// <summary>The image and the label on or below the same object unless others are named.</summary>
    [Bound] private Image? m_image;
    [Bound] private Label? m_text;
    [Bound] private bool m_noTextColorChange;
    [Bound] private SceneObject? m_page;

    /// <summary>Sets the first state: a page tells its button only once it has been opened.</summary>
    protected override void OnCreate()
    {
        if (m_page != null)
            SetActive(m_page.Active);
    }

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        Show(active ? m_active : m_inactive);
        m_text ??= GetInChildren<Label>(true);
        if (!m_noTextColorChange && m_text != null)
            m_text.Colour = active ? Colour.White : ZorthColors.blue;
        foreach (var other in m_objectsToDeactivate)
            other.Active = !active;
    }

    private void Show(Sprite? sprite)
    {
        m_image ??= Get<Image>();
        if (m_image == null)
            return;
        m_image.Sprite = sprite;
        m_image.Enabled = sprite != null;
    }

    public void OnPointerEnter(PointerEvent e)
    {
        if (!IsChosen && m_hover != null)
            Show(m_hover);
    }

    public void OnPointerLeave(PointerEvent e)
    {
        if (!IsChosen)
            Show(m_inactive);
    }

    public void OnPointerClick(PointerEvent e)
    {
        Get<ButtonSound>()?.PlaySound();
        if (m_page != null)
            m_page.Active = true;
    }
}
