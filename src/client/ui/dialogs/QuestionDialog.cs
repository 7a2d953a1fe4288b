using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Base class of dialogs that ask for an answer. Its settings stay until they are set again, except for those that <see cref="Reset"/> clears.</summary>
public abstract class QuestionDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private PriceLabel? m_price;
    [Bound] private Image? m_titleIcon;
    [Bound] private Image? m_icon;
    [Bound] private Image? m_iconOverlay;
    [Bound] private SceneObject? m_itemIconRoot;
    [Bound] private CountdownTimer? m_timer;
    [Bound] private SceneObject? m_close;
    private float m_delay;

    /// <summary>The price beside the button; fill it, then call <see cref="ShowPrice"/>.</summary>
    public PriceLabel? Price => m_price;

    /// <summary>Set if the text may contain markup, such as colours. Leave it off for text that may come from players or servers.</summary>
    public bool HasMarkup { set => m_text.Text.Rich = value; }

    protected void Reset()
    {
        HasMarkup = false;
        SetTitleIcon(null);
        SetIcon(null, null);
        SetItemIcon(null);
        SetClose(null);
        ShowClose(true);
        SetDelay(0);
        ShowPrice(false);
        ShowButton(true);
        SetButtonSound(ButtonSfx.SELECT);
    }

    public void SetTitle(string? textId) => m_title.TextID = textId;

    public void SetText(string? textId, params object?[]? arguments) => m_text.SetTextAndArguments(textId, arguments is { Length: 0 } ? null : arguments);

    /// <summary>Shows an icon beside the title, or none; the title moves aside for it.</summary>
    public void SetTitleIcon(Sprite? sprite)
    {
        Show(m_titleIcon, sprite);
        var title = m_title.Object.Rect;
        title.OffsetMin = title.OffsetMin with { X = sprite == null || m_titleIcon == null ? 0 : m_titleIcon.Object.Rect.Width + 20 };
    }

    public void SetIcon(Sprite? sprite, Sprite? overlay)
    {
        Show(m_icon, sprite);
        Show(m_iconOverlay, overlay);
    }

    private static void Show(Image? image, Sprite? sprite)
    {
        if (image == null)
            return;
        image.Sprite = sprite;
        image.Object.Active = sprite != null;
    }

    /// <summary>Shows the icon of something owned, or none. The icon belongs to the dialog from now on.</summary>
    public void SetItemIcon(SceneObject? icon)
    {
        if (m_itemIconRoot == null)
        {
            icon?.Destroy();
            return;
        }
        m_itemIconRoot.DestroyChildren();
        m_itemIconRoot.Active = icon != null;
        icon?.SetParent(m_itemIconRoot);
        icon?.Rect.Fill();
    }

    public virtual void ShowPrice(bool show)
    {
        if (m_price != null)
            m_price.Object.Active = show;
    }

    /// <summary>Shows or hides the close button. Without it Escape does nothing either, and the question must be answered.</summary>
    public void ShowClose(bool show) => m_close?.Active = show;

    public abstract void ShowButton(bool show);

    public abstract void SetButtonSound(ButtonSfx sound);

    protected static void SetSound(SceneObject button, ButtonSfx sound)
    {
        if (button.TryGet<ButtonSound>(out var player))
            player.Event = sound == ButtonSfx.PURCHASE ? "ui/ui_purchase" : "ui/ui_select";
    }

    /// <summary>Sets for how many seconds the answer buttons are disabled whenever the dialog is shown.</summary>
    public void SetDelay(float seconds) => m_delay = seconds;

    /// <summary>Disables these buttons for the time that <see cref="SetDelay"/> has set.</summary>
    protected void HoldBack(ControlGroup?[] buttons, TextLocalizer?[] texts) => DelayedButtons.Start(this, m_delay, m_timer, buttons, texts);
}
