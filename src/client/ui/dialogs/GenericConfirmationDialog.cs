using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Asks a question with the answers yes and no, and passes the answer to a callback, which has to pop the dialog.</summary>
public sealed class GenericConfirmationDialog : QuestionDialog
{
    [Bound] private ControlGroup m_buttonNo = null!;
    [Bound] private ControlGroup m_buttonYes = null!;
    [Bound] private TextLocalizer m_localizerYes = null!;
    [Bound] private TextLocalizer m_localizerNo = null!;
    private Action<bool>? m_onUserInput;

    public static bool Available => DialogAssets.Instance?.GenericConfirmationDialog != null;

    public static GenericConfirmationDialog Create(Action<bool>? onUserAction)
    {
        var dialog = GetInstance<GenericConfirmationDialog>(DialogAssets.Require(nameof(GenericConfirmationDialog)));
        dialog.Reset();
        dialog.AsksForMoney = false;
        dialog.SetCallbacks(onUserAction);
        return dialog;
    }

    public void SetYesButtonText(string? textId) => m_localizerYes.TextID = textId;

    public void SetNoButtonText(string? textId) => m_localizerNo.TextID = textId;

    public override void ShowButton(bool show) => m_buttonYes.Object.Active = m_buttonNo.Object.Active = show;

    public override void SetButtonSound(ButtonSfx sound)
    {
        SetSound(m_buttonYes.Object, sound);
        SetSound(m_buttonNo.Object, sound);
    }

    /// <summary>Set if yes costs money: the amount stands in the text, where the dialog can't find it.</summary>
    public bool AsksForMoney { set => m_buttonYes.Require<PricedBy>().IsMoney = value; }

    public void SetCallbacks(Action<bool>? onUserInput) => m_onUserInput = onUserInput;

    public void OnYesClicked() => m_onUserInput?.Invoke(true);

    public void OnNoClicked() => m_onUserInput?.Invoke(false);

    protected override void OnEnable() => HoldBack([m_buttonYes, m_buttonNo], [m_localizerYes, m_localizerNo]);
}
