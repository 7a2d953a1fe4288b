using Orvex;

namespace Zorth.UI;

/// <summary>Lends the maker's SDK the game's dialogs for what it has to ask.</summary>
internal static class SdkQuestions
{
    [Door("terms")]
    private static void AskForTerms(TermsQuestion question)
    {
        if (!ConfirmationDialog.Available)
        {
            question.Answer(false);
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_TERMS");
        dialog.SetText("MI_TERMS");
        dialog.SetButtonText("MB_ACCEPT");
        dialog.SetClose(() => question.Answer(false));
        dialog.SetOk(() =>
        {
            dialog.SetClose(null);
            dialog.Close();
            question.Answer(true);
        });
        dialog.Show();
    }

    [Door("practice-purchase")]
    private static void AskForPurchase(PurchaseQuestion question)
    {
        var dialog = GenericConfirmationDialog.Create(null);
        dialog.SetTitle("MT_PRACTICE_PURCHASE");
        dialog.SetText("MI_PRACTICE_PURCHASE", question.Product, question.Price);
        dialog.SetYesButtonText("MB_YES");
        dialog.SetNoButtonText("MB_NO");
        dialog.SetClose(() => question.Answer(false));
        dialog.SetCallbacks(yes =>
        {
            dialog.SetClose(null);
            dialog.Close();
            question.Answer(yes);
        });
        dialog.Show();
    }
}
