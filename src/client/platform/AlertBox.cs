/*
 * Shows a localized alert whose texts and button layout come from bound fields, while the caller
 * supplies only the callbacks. Each ShowAlert overload goes through CreateAlert, which stores the
 * callbacks and prepares labels and buttons. The Clicked methods all end in Answer, which closes
 * the box and runs the stored callback. The visible buttons depend on m_alertConfig and not on the
 * overload, so the two have to match.
 */
using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>A short message or question above everything else, with one to three buttons. It survives scene changes and closes with the first click on a button.</summary>
public sealed class AlertBox : Behaviour
{
    public enum AlertType
    {
        NEUTRAL,
        POSITIVE_NEGATIVE,
        POSITIVE_NEGATIVE_NEUTRAL,
    }

    [Bound] private string m_messageID = "Message";
    [Bound] private string m_titleID = "Title";
    [Bound] private string m_positiveButtonTextID = "Yes";
    [Bound] private string m_negativeButtonTextID = "No";
    [Bound] private string m_neutralButtonTextID = "OK";
    [Bound] private AlertType m_alertConfig;
    [Bound] private Label m_title = null!;
    [Bound] private Label m_message = null!;
    [Bound] private Button m_positive = null!;
    [Bound] private Button m_negative = null!;
    [Bound] private Button m_neutral = null!;

    /// <summary>The values for the placeholders in the message, if it has any.</summary>
    public object[] Arguments { private get; set; } = [];

    private Action? m_positiveCallback, m_negativeCallback, m_neutralCallback;

    protected override void OnCreate() => Object.KeepAcrossScenes();

    protected override void OnEnable() => this.TakeKeys();

    /// <summary>Handles Escape and Enter. Escape never clicks the button that agrees.</summary>
    protected override void OnUpdate()
    {
        // With all three buttons Escape clicks the neutral one; with POSITIVE_NEGATIVE that one is
        // hidden, so it clicks the negative one.
        if (ScreenKeys.UseEscape(this))
            (m_neutral.Object.Active ? m_neutral : m_negative).Click();
        else if (m_positive.Object.Active)
            ScreenKeys.ClickMain(this, Object);
        else if (ScreenKeys.UseEnter(this, m_neutral.Object))
            m_neutral.Click();
    }

    public void ShowAlert(Action neutralCB) => CreateAlert(null, null, neutralCB);

    public void ShowAlert(Action positiveCB, Action negativeCB) => CreateAlert(positiveCB, negativeCB, null);

    public void ShowAlert(Action positiveCB, Action negativeCB, Action neutralCB) => CreateAlert(positiveCB, negativeCB, neutralCB);

    private void CreateAlert(Action? positiveCB, Action? negativeCB, Action? neutralCB)
    {
        (m_positiveCallback, m_negativeCallback, m_neutralCallback) = (positiveCB, negativeCB, neutralCB);
        var texts = Localization.Instance;
        m_title.SetText(() => texts.Get(m_titleID));
        // Decided once, here: a title that is empty now stays hidden.
        m_title.Object.Active = m_title.Text.Length > 0;
        // Without arguments the text skips string.Format, so braces in it stay literal. With them,
        // a placeholder numbered beyond the array would throw a FormatException.
        m_message.SetText(() => Arguments.Length > 0 ? string.Format(StringUtils.Culture, texts.Get(m_messageID), Arguments) : texts.Get(m_messageID));
        // NEUTRAL leaves only the neutral button, POSITIVE_NEGATIVE hides only that one, and
        // POSITIVE_NEGATIVE_NEUTRAL shows all three.
        Prepare(m_positive, m_positiveButtonTextID, m_alertConfig != AlertType.NEUTRAL);
        Prepare(m_negative, m_negativeButtonTextID, m_alertConfig != AlertType.NEUTRAL);
        Prepare(m_neutral, m_neutralButtonTextID, m_alertConfig != AlertType.POSITIVE_NEGATIVE);
    }

    private static void Prepare(Button button, string textId, bool shown)
    {
        button.Object.Active = shown;
        button.GetInChildren<Label>(true)?.SetText(() => Localization.Instance.Get(textId));
    }

    public void PositiveClicked() => Answer(m_positiveCallback);

    public void NegativeClicked() => Answer(m_negativeCallback);

    public void NeutralClicked() => Answer(m_neutralCallback);

    private void Answer(Action? callback)
    {
        // Comes before the callback, so that an exception there can't keep the box from being
        // closed. A button without a callback just closes it.
        Object.Destroy();
        callback?.Invoke();
    }
}
