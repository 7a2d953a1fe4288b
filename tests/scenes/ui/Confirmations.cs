/*
 * Shows three confirmation dialogs in turn: a short one answered by Enter, a purchase with a price
 * and a delay, and a yes-or-no question. The callbacks write to m_answers and m_answer, and the
 * steps compare these with whether a dialog is still open. Each question has to be closed before
 * the next, since the checks ask for any dialog at all.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

public sealed class Confirmations : GameScene
{
    /// <summary>
    /// Tells one answer from two: the first Enter comes too early and must not count.
    /// </summary>
    private int m_answers;
    /// <summary>
    /// Null until the question is answered, so that a no differs from no answer.
    /// </summary>
    private bool? m_answer;

    protected override void Play()
    {
        Then("ask something short", () =>
        {
            var dialog = ConfirmationDialog.Create();
            dialog.SetTitle("MT_SURVEY_SENT");
            dialog.SetText("MI_SURVEY_THANKS");
            dialog.SetButtonText("MB_OK");
            dialog.SetOk(() =>
            {
                m_answers++;
                dialog.Pop();
            });
            dialog.Show();
        });
        ThenPress(Key.Enter);
        ThenSee("nobody can have read it by now", Manager.IsShowingDialog);
        ThenPress(Key.Enter);
        ThenSee("it was answered and went", () => m_answers == 1 && !Manager.IsShowingDialog());

        Then("ask for money", () =>
        {
            var dialog = ConfirmationDialog.Create();
            dialog.SetTitle("ITEM_DECK_GUN");
            dialog.SetText("ITEM_DECK_GUN_DESC");
            dialog.SetButtonText("MB_BUY");
            dialog.SetItemIcon(ItemIcon.Create(new InventoryItem(BaseItemRow.GetRow<ItemRow>("DECK_GUN_R4_E1")!.ID, 0)).Object);
            dialog.Price!.Prepare(12400, ResourceType.Type.HC);
            dialog.ShowPrice(true);
            dialog.SetButtonSound(ButtonSfx.PURCHASE);
            // No callback is given here, so the dialog has to close itself when Ok is taken.
            dialog.SetOkToClose();
            // Enter comes before the two seconds are over and must leave the dialog open; the tap
            // on Ok comes after a wait of the same length.
            dialog.SetDelay(2);
            dialog.Show();
        });
        ThenPress(Key.Enter);
        ThenSee("it holds the button back", Manager.IsShowingDialog);
        Then("wait", () => { }, 2);
        ThenTap("ConfirmationDialog/Foot/Ok");
        ThenSee("then it takes the answer", () => !Manager.IsShowingDialog());

        Then("ask yes or no", () =>
        {
            // The callback just notes the answer and doesn't pop the dialog, which is why it takes
            // an Escape to close it.
            var dialog = GenericConfirmationDialog.Create(yes => m_answer = yes);
            dialog.SetTitle("GUILD_LEAVE_CONFIRM");
            dialog.SetText("GUILD_LEAVE_CONFIRMATION");
            dialog.SetYesButtonText("MB_YES");
            dialog.SetNoButtonText("MB_NO");
            dialog.Show();
        });
        ThenTap("GenericConfirmationDialog/Foot/No");
        ThenSee("the answer is no, and the dialog stays", () => m_answer == false && Manager.IsShowingDialog());
        ThenEscape();
        ThenSee("Escape closes it", () => !Manager.IsShowingDialog());
    }
}
