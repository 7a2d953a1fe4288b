/*
 * Hides itself where the act doesn't apply; elsewhere each enabling takes text and link from the
 * consent's "notice-link" section and hooks up the button, which opens the link.
 */
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The notice beside prices in real money, shown only where the payment services act applies.</summary>
public sealed class PSANoticeButton : Behaviour
{
    [Bound] private Label m_noticeText = null!;
    [Bound] private Button m_button = null!;
    private string? m_url;

    protected override void OnEnable()
    {
        if (!PaymentServices.IsPaymentServicesActApplicable)
        {
            Object.Active = false;
            return;
        }
        // Without a consent the label keeps its text and the button gets no handler.
        if (Orvex.Consents.GetPaymentServicesActConsent() is not { } consent)
            return;
        var notice = consent.Sections.FirstOrDefault(s => s.Id == "notice-link");
        m_url = notice?.Url;
        m_noticeText.Text = notice?.Text ?? "";
        m_button.Clicked.Add(GoToNotice);
    }

    private void GoToNotice()
    {
        if (m_url != null)
            Device.OpenLink(m_url);
    }

    /// <summary>
    /// Undoes the Add in OnEnable, or each reopening would add another GoToNotice.
    /// </summary>
    protected override void OnDisable() => m_button.Clicked.RemoveAll();
}
