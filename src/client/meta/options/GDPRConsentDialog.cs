using Orvex;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Asks for a consent that the player hasn't answered, in the words that come with it.</summary>
public sealed class GDPRConsentDialog : Dialog
{
    private const string dialogVersion = "1.0";

    private static Consents? m_consents;

    [Bound] private Label m_title = null!;
    [Bound] private Label m_body = null!;
    [Bound] private Button m_button_privacy = null!;
    [Bound] private Button m_button_options = null!;
    [Bound] private Button m_button_accept = null!;
    private bool privacyViewed, optionsViewed;

    [Door("consent")]
    private static void Ask((Consents.Consent Consent, Consents All) question) => Create(question.Consent, question.All).ShowInTurn();

    public static GDPRConsentDialog Create(Consents.Consent gdprConsent, Consents allConsents)
    {
        m_consents = allConsents;
        var dialog = GetInstance<GDPRConsentDialog>(DialogAssets.Require(nameof(GDPRConsentDialog)));
        dialog.Prepare(gdprConsent);
        return dialog;
    }

    public void Prepare(Consents.Consent consent)
    {
        privacyViewed = optionsViewed = false;
        m_title.Text = Section(consent, "title")?.Text ?? "";
        m_body.Text = Section(consent, "body")?.Text ?? "";
        Bind(m_button_privacy, Section(consent, "button-privacy"), section =>
        {
            Device.OpenLink(section.Url);
            privacyViewed = true;
        });
        Bind(m_button_options, Section(consent, "button-options"), section =>
        {
            Device.OpenLink(section.Url);
            optionsViewed = true;
            Close();
            SendDialogClosedAnalytics(false);
        });
        Bind(m_button_accept, Section(consent, "button-accept"), _ => AcceptGDPRConsent(consent));
        SetClose(Unbind);
    }

    private static Consents.Section? Section(Consents.Consent consent, string id) => consent.Sections.FirstOrDefault(section => section.Id == id);

    /// <summary>A button without a section has nothing to say or do: it goes.</summary>
    private static void Bind(Button button, Consents.Section? section, Action<Consents.Section> click)
    {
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
        foreach (var button in (Button[])[m_button_privacy, m_button_options, m_button_accept])
            button.Clicked.RemoveAll();
    }

    public void AcceptGDPRConsent(Consents.Consent consent)
    {
        m_consents?.UpdateAnswer(consent.Id, consent.Version, Consents.Answer.Yes,
            _ => Log.Info("GDPR Consent updated successfully!"),
            (code, message) => Log.Error($"Updating consent failed: {code} {message}"));
        Close();
        SendDialogClosedAnalytics(true);
    }

    protected override void OnEnable() => Platform.Analytics.Log("gdpr_consent_shown", new Dictionary<string, string> { ["popup_version"] = dialogVersion }, true);

    public void SendDialogClosedAnalytics(bool isAcceptClicked)
    {
        var facts = new Dictionary<string, string>
        {
            ["privacy_viewed"] = privacyViewed ? "1" : "0",
            ["options_viewed"] = optionsViewed ? "1" : "0",
        };
        if (isAcceptClicked)
            facts["response"] = "Yes";
        else
            facts["response_from_options"] = "1";
        Platform.Analytics.Log("gdpr_consent_closed", facts, true);
    }
}
