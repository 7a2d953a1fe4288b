using Orvex;
using Zorth.Meta;
using Zorth.Tables;

namespace Zorth.UI;

/// <summary>Lends the maker's SDK the game's dialogs for what it has to ask.</summary>
internal static class SdkQuestions
{
    public static void Connect()
    {
        SdkDialogs.Terms = AskForTerms;
        SdkDialogs.Purchase = AskForPurchase;
        Consents.Asked = Asked;
        HubController.ShowConsent = (consent, consents) => GDPRConsentDialog.Create(consent, consents).Show();
    }

    /// <summary>Only who keeps something of the players has to ask.</summary>
    private static IReadOnlyList<Consents.Consent> Asked(string locale)
    {
        if (!PrivacyWeb.IsAvailable)
            return [];
        Consents.Section Say(string id, string text) => new(id, Localization.Instance.Get(text)!, locale, PrivacyWeb.Address);
        return
        [
            new(Consents.PersonalisedAds, "1", Consents.Answer.NotAnswered,
            [
                Say("title", "MT_CONSENT"), Say("body", "MI_CONSENT"), Say("button-accept", "MB_ACCEPT"), Say("button-privacy", "MB_PRIVACY"), Say("button-options", "MB_OPTIONS"),
            ]),
        ];
    }

    private static void AskForTerms(string locale, Action<bool> answer)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_TERMS");
        dialog.SetText("MI_TERMS");
        dialog.SetButtonText("MB_ACCEPT");
        dialog.SetClose(() => answer(false));
        dialog.SetOk(() =>
        {
            dialog.SetClose(null);
            dialog.Close();
            answer(true);
        });
        dialog.Show();
    }

    private static void AskForPurchase(string product, string price, Action<bool> answer)
    {
        var dialog = GenericConfirmationDialog.Create(null);
        dialog.SetTitle("MT_PRACTICE_PURCHASE");
        dialog.SetText("MI_PRACTICE_PURCHASE", product, price);
        dialog.SetYesButtonText("MB_YES");
        dialog.SetNoButtonText("MB_NO");
        dialog.SetClose(() => answer(false));
        dialog.SetCallbacks(yes =>
        {
            dialog.SetClose(null);
            dialog.Close();
            answer(yes);
        });
        dialog.Show();
    }
}
