using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A tab with two sprites; a tap on it opens its page.</summary>
public sealed class DialogTabButton : DialogTabButtonBase, IPointerClick, IPointerEnter, IPointerLeave
{
    [Bound] private Sprite? m_active;
    [Bound] private Sprite? m_inactive;
    [Bound] private Sprite? m_hover;
    [Bound] private bool m_noTextColorChange;
    [Bound] private Label? m_text;
    [Bound] private SceneObject? m_page;
    private Image? m_image;

    /// <summary>Pages that were never opened haven't told their buttons anything.</summary>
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
