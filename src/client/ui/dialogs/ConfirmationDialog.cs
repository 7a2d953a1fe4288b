using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Asks for one answer: OK, or closing it. What was set stays until it is set anew, but for what <see cref="Create"/> clears.</summary>
public sealed class ConfirmationDialog : Dialog
{
    public delegate void OkHandler();

    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private TextLocalizer m_buttonText = null!;
    [Bound] private PriceLabel? m_price;
    [Bound] private SceneObject m_buttonGroup = null!;
    [Bound] private Image? m_titleIcon;
    [Bound] private ControlGroup? m_button;
    [Bound] private Image? m_icon;
    [Bound] private Image? m_iconOverlay;
    [Bound] private SceneObject? m_itemIconRoot;
    [Bound] private CountdownTimer? m_timer;
    private OkHandler? m_okHandler;
    private float m_delay;

    public static bool Available => DialogAssets.Instance?.ConfirmationDialog != null;

    /// <summary>The price beside the button; fill it, then call <see cref="ShowPrice"/>.</summary>
    public PriceLabel? Price => m_price;

    public static ConfirmationDialog Create()
    {
        var dialog = GetInstance<ConfirmationDialog>(DialogAssets.Require(nameof(ConfirmationDialog)));
        dialog.SetTitleIcon(null);
        dialog.SetIcon(null, null);
        dialog.SetOk(null);
        dialog.SetClose(null);
        dialog.ShowPrice(false);
        dialog.ShowButton(true);
        dialog.SetButtonSound(ButtonSfx.SELECT);
        dialog.SetDelay(0);
        dialog.SetItemIcon(null);
        return dialog;
    }

    public void SetTitle(string? textId) => m_title.TextID = textId;

    public void SetText(string? textId, params object?[]? arguments) => m_text.SetTextAndArguments(textId, arguments is { Length: 0 } ? null : arguments);

    public void SetButtonText(string? textId) => m_buttonText.TextID = textId;

    public void SetTitleIcon(Sprite? sprite) => DialogParts.SetIcon(m_titleIcon, sprite);

    public void SetIcon(Sprite? sprite, Sprite? overlay)
    {
        DialogParts.SetIcon(m_icon, sprite);
        DialogParts.SetIcon(m_iconOverlay, overlay);
    }

    /// <summary>Shows the icon of something owned; the object becomes the dialog's.</summary>
    public void SetItemIcon(SceneObject? icon) => DialogParts.SetItemIcon(m_itemIconRoot, icon);

    public void ShowPrice(bool show)
    {
        if (m_price == null)
            return;
        m_price.Object.Active = show;
        UIUtils.TogglePSANotice(Object, show ? m_price.Cost?.Type ?? 0 : 0, false);
    }

    public void ShowButton(bool show) => m_buttonGroup.Active = show;

    public void SetButtonSound(ButtonSfx sound) => DialogParts.SetSound(m_buttonGroup, sound);

    public void SetOk(OkHandler? handler) => m_okHandler = handler;

    public void SetOkToClose() => m_okHandler = Pop;

    /// <summary>Runs the handler; the dialog stays until that pops it.</summary>
    public void OkClicked() => m_okHandler?.Invoke();

    /// <summary>Seconds that the button is held back, from the next showing on.</summary>
    public void SetDelay(float seconds) => m_delay = seconds;

    protected override void OnEnable() => DelayedButtons.Start(this, m_delay, m_timer, [m_button], [m_buttonText]);
}
