using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Asks for yes or no and tells the answer; whoever takes it pops the dialog.</summary>
public sealed class GenericConfirmationDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private PriceLabel? m_price;
    [Bound] private ControlGroup m_buttonNo = null!;
    [Bound] private ControlGroup m_buttonYes = null!;
    [Bound] private Image? m_titleIcon;
    [Bound] private Image? m_icon;
    [Bound] private Image? m_iconOverlay;
    [Bound] private SceneObject? m_itemIconRoot;
    [Bound] private TextLocalizer m_localizerYes = null!;
    [Bound] private TextLocalizer m_localizerNo = null!;
    [Bound] private CountdownTimer? m_timer;
    private Action<bool>? m_onUserInput;
    private float m_delay;

    public static bool Available => DialogAssets.Instance?.GenericConfirmationDialog != null;

    public PriceLabel? Price => m_price;

    public static GenericConfirmationDialog Create(Action<bool>? onUserAction)
    {
        var dialog = GetInstance<GenericConfirmationDialog>(DialogAssets.Require(nameof(GenericConfirmationDialog)));
        dialog.SetIcon(null, null);
        dialog.SetClose(null);
        dialog.SetDelay(0);
        dialog.ShowPrice(false);
        dialog.ShowButton(true);
        dialog.SetItemIcon(null);
        dialog.SetTitleIcon(null);
        dialog.SetCallbacks(onUserAction);
        dialog.SetButtonSound(ButtonSfx.SELECT);
        return dialog;
    }

    public void SetTitle(string? textId) => m_title.TextID = textId;

    public void SetText(string? textId, params object?[]? arguments) => m_text.SetTextAndArguments(textId, arguments is { Length: 0 } ? null : arguments);

    public void SetYesButtonText(string? textId) => m_localizerYes.TextID = textId;

    public void SetNoButtonText(string? textId) => m_localizerNo.TextID = textId;

    public void SetTitleIcon(Sprite? sprite) => DialogParts.SetIcon(m_titleIcon, sprite);

    public void SetIcon(Sprite? sprite, Sprite? overlay)
    {
        DialogParts.SetIcon(m_icon, sprite);
        DialogParts.SetIcon(m_iconOverlay, overlay);
    }

    public void SetItemIcon(SceneObject? icon) => DialogParts.SetItemIcon(m_itemIconRoot, icon);

    public void ShowPrice(bool show)
    {
        if (m_price != null)
            m_price.Object.Active = show;
    }

    public void ShowButton(bool show) => m_buttonYes.Object.Active = m_buttonNo.Object.Active = show;

    public void SetButtonSound(ButtonSfx sound)
    {
        DialogParts.SetSound(m_buttonYes.Object, sound);
        DialogParts.SetSound(m_buttonNo.Object, sound);
    }

    public void SetCallbacks(Action<bool>? onUserInput) => m_onUserInput = onUserInput;

    public void OnYesClicked() => m_onUserInput?.Invoke(true);

    public void OnNoClicked() => m_onUserInput?.Invoke(false);

    public void SetDelay(float seconds) => m_delay = seconds;

    protected override void OnEnable() => DelayedButtons.Start(this, m_delay, m_timer, [m_buttonYes, m_buttonNo], [m_localizerYes, m_localizerNo]);
}
