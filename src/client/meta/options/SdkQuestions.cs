/*
 * Turns questions from the platform's services into dialogs and passes the player's choice back
 * through the question's Answer method. Closing a dialog counts as no, so both methods take care
 * that the closing after a yes doesn't also send a no.
 */
using Orvex;
using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Options;

/// <summary>Shows the questions of the platform's services in dialogs of the game.</summary>
internal static class SdkQuestions
{
    private static readonly string[] s_terms = ["MI_TERMS_PLAY", "MI_TERMS_TALK", "MI_TERMS_GOODS"];

    [Door("terms")]
    private static void AskForTerms(TermsQuestion question)
    {
        // If no dialog can be shown, the terms count as declined, so the question still gets an
        // answer.
        if (!ConfirmationDialog.Available)
        {
            question.Answer(false);
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_TERMS");
        dialog.SetText("MI_TERMS", new LocalizedText(() => string.Concat(s_terms.Select(term => "\n\n" + Localization.Instance.Get(term)))));
        dialog.ShowClose(false);
        dialog.SetButtonText("MB_ACCEPT");
        dialog.SetClose(() => question.Answer(false));
        dialog.SetOk(() =>
        {
            // The close handler answers false, so it is removed before Close; otherwise accepting
            // would first send a refusal.
            dialog.SetClose(null);
            dialog.Close();
            question.Answer(true);
        });
        dialog.ShowInTurn();
    }

    [Door("practice-purchase")]
    private static void AskForPurchase(PurchaseQuestion question)
    {
        var dialog = GenericConfirmationDialog.Create(null);
        dialog.SetTitle("MT_PRACTICE_PURCHASE");
        dialog.SetText("MI_PRACTICE_PURCHASE", new LocalizedText(question.Product.GetStoreProductName), new LocalizedText(() => question.Product.GetPrice().LocalizedPrice));
        dialog.AsksForMoney = true;
        dialog.SetYesButtonText("MB_YES");
        dialog.SetNoButtonText("MB_NO");
        // A button, the closing and the end of the dialog can all lead to an answer. The first one
        // wins and later ones are dropped.
        var isAnswered = false;
        void Answer(bool yes)
        {
            if (isAnswered)
                return;
            isAnswered = true;
            question.Answer(yes);
        }
        dialog.SetClose(() => Answer(false));
        // The store needs an answer even if the scene ends while the dialog is open.
        dialog.AtEnd(() => Answer(false));
        dialog.SetCallbacks(yes =>
        {
            // Answers before closing: after a yes, the false from the close handler finds
            // isAnswered set and is ignored.
            Answer(yes);
            dialog.Close();
        });
        dialog.Show();
    }
}
