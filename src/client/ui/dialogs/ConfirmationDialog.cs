using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A message with one button, such as OK; it can also be closed without pressing it.</summary>
public sealed class ConfirmationDialog : QuestionDialog
{
    public delegate void OkHandler();

    [Bound] private TextLocalizer m_buttonText = null!;
    [Bound] private SceneObject m_buttonGroup = null!;
    [Bound] private ControlGroup m_button = null!;
    private OkHandler? m_okHandler;

    /// <summary>The button's point on the screen, where effects such as flying coins begin.</summary>
    public Vector2 ButtonPoint => CanvasCameras.ToScreen(m_button.Transform.Position, null);

    public static bool Available => DialogAssets.Instance?.ConfirmationDialog != null;

    public static ConfirmationDialog Create()
    {
        var dialog = GetInstance<ConfirmationDialog>(DialogAssets.Require(nameof(ConfirmationDialog)));
        dialog.Reset();
        dialog.SetOk(null);
        return dialog;
    }

    public void SetButtonText(string? textId) => m_buttonText.TextID = textId;

    public override void ShowPrice(bool show)
    {
        base.ShowPrice(show);
        ShowNotice();
    }

    private void ShowNotice() => UIUtils.TogglePSANotice(Object, Price is { Object.Active: true, Cost: { } cost } ? cost.Type : 0, isIAP: false);

    public override void ShowButton(bool show) => m_buttonGroup.Active = show;

    public override void SetButtonSound(ButtonSfx sound) => SetSound(m_button.Object, sound);

    public void SetOk(OkHandler? handler) => m_okHandler = handler;

    public void SetOkToClose() => m_okHandler = Pop;

    /// <summary>Runs the OK handler. The dialog stays open until the handler pops it.</summary>
    public void OkClicked() => m_okHandler?.Invoke();

    protected override void OnEnable()
    {
        HoldBack([m_button], [m_buttonText]);
        // The price may have been filled in only after it was to be shown.
        ShowNotice();
    }
}
