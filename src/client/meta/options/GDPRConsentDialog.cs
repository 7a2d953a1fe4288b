/*
 * Fills its texts and buttons from the sections of a consent, found by their ids, and reports the
 * outcome to analytics. Create stores all consents in a static field before preparing the dialog,
 * because AcceptGDPRConsent sends the answer through them. Only accepting records a Yes; the
 * options button opens a link, closes the dialog and records no answer. The privacy button leaves
 * the dialog open. The two viewed flags collect what was opened, for the report on closing.
 */
using Orvex;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Asks the player for a consent. The consent itself contains the texts.</summary>
public sealed class GDPRConsentDialog : Dialog
{
    private const string DialogVersion = "1.0";

    private static Consents? s_consents;

    [Bound] private Label m_title = null!;
    [Bound] private Label m_body = null!;
    [Bound] private Button m_buttonPrivacy = null!;
    [Bound] private Button m_buttonOptions = null!;
    [Bound] private Button m_buttonAccept = null!;
    private bool m_privacyViewed, m_optionsViewed;

    [Door("consent")]
    private static void Ask((Consents.Consent Consent, Consents All) question) => Create(question.Consent, question.All).ShowInTurn();

    public static GDPRConsentDialog Create(Consents.Consent gdprConsent, Consents allConsents)
    {
        s_consents = allConsents;
        var dialog = GetInstance<GDPRConsentDialog>(DialogAssets.Require(nameof(GDPRConsentDialog)));
        dialog.Prepare(gdprConsent);
        return dialog;
    }

    public void Prepare(Consents.Consent consent)
    {
        // Cleared for each consent, so that the report covers only what was opened from this one.
        m_privacyViewed = m_optionsViewed = false;
        m_title.Text = Section(consent, "title")?.Text ?? "";
        m_body.Text = Section(consent, "body")?.Text ?? "";
        Bind(m_buttonPrivacy, Section(consent, "button-privacy"), section =>
        {
            Device.OpenLink(section.Url);
            m_privacyViewed = true;
        });
        Bind(m_buttonOptions, Section(consent, "button-options"), section =>
        {
            Device.OpenLink(section.Url);
            // Has to be set before the report is sent, which reads it.
            m_optionsViewed = true;
            Close();
            SendDialogClosedAnalytics(false);
        });
        Bind(m_buttonAccept, Section(consent, "button-accept"), _ => AcceptGDPRConsent(consent));
        SetClose(Unbind);
    }

    private static Consents.Section? Section(Consents.Consent consent, string id) => consent.Sections.FirstOrDefault(section => section.Id == id);

    /// <summary>Sets a button's text and action. Without a section the button is hidden.</summary>
    private static void Bind(Button button, Consents.Section? section, Action<Consents.Section> click)
    {
        // Old handlers go first: preparing the dialog again would otherwise make one click act
        // twice, perhaps for an earlier consent.
        button.Clicked.RemoveAll();
        button.Object.Active = section != null;
        if (section == null)
            return;
        if (button.GetInChildren<Label>(true) is { } label)
            label.Text = section.Text;
        button.Clicked.Add(() => click(section));
    }

    private void Unbind()
    {
        foreach (var button in (Button[])[m_buttonPrivacy, m_buttonOptions, m_buttonAccept])
            button.Clicked.RemoveAll();
    }

    /// <summary>
    /// The result of the update arrives in callbacks, while the dialog is closed and reported
    /// without waiting for it.
    /// </summary>
    public void AcceptGDPRConsent(Consents.Consent consent)
    {
        s_consents?.UpdateAnswer(consent.Id, consent.Version, Consents.Answer.Yes,
            _ =>
            {
                Log.Info("GDPR Consent updated successfully!");
                // The limit is lifted only once the update has succeeded, not on the click itself.
                FaceBookController.LimitDataUse(false);
            },
            (code, message) => Log.Error($"Updating consent failed: {code} {message}"));
        Close();
        SendDialogClosedAnalytics(true);
    }

    protected override void OnEnable() => Platform.Analytics.Log("gdpr_consent_shown", new Dictionary<string, string> { ["popup_version"] = DialogVersion }, true);

    public void SendDialogClosedAnalytics(bool isAcceptClicked)
    {
        var facts = new Dictionary<string, string>
        {
            ["privacy_viewed"] = m_privacyViewed ? "1" : "0",
            ["options_viewed"] = m_optionsViewed ? "1" : "0",
        };
        // Exactly one of the two keys is sent, which tells an acceptance from a visit to the
        // options.
        if (isAcceptClicked)
            facts["response"] = "Yes";
        else
            facts["response_from_options"] = "1";
        Platform.Analytics.Log("gdpr_consent_closed", facts, true);
    }
}
