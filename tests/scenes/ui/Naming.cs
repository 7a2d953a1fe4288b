/*
 * Types names into the dialog as a player would and plays the server's answers to them. The first
 * half uses the dialog that can't be left without a name, the second the one for a change of name,
 * which has a price and can be closed. Text stays in the field from step to step, so each expected
 * name includes what was typed before. Word and CanGoOn read the error line and the button.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A new captain's name.</summary>
public sealed class Naming : GameScene
{
    private Label Word => Dialogs.Find("ForcedInputNameDialog/Error")!.Require<Label>();

    /// <summary>
    /// Asks the control group and not whether the button is visible: it stays in sight while it
    /// can't be pressed.
    /// </summary>
    private bool CanGoOn => Dialogs.Find("ForcedInputNameDialog/Ok")!.Require<ControlGroup>().Interactable;

    protected override void Play()
    {
        Listen<AccountController>();
        Then("ask for a name", () => InputNameDialog.Create(true).Show(), 0.5f);
        ThenSee("nothing is said against it yet", () => !Word.Object.Active && !CanGoOn);
        Then("type two letters", () => Input.TellTyped("Ro"));
        ThenSee("that is too short", () => Word.Object.Active && Word.Text == "This name is too short" && !CanGoOn);
        Then("and a space", () => Input.TellTyped(" "));
        // The space doesn't count towards the length, so "Ro " is as short as "Ro".
        ThenSee("they are no more for it", () => Word.Object.Active && Word.Text == "This name is too short" && !CanGoOn);
        ThenPress(Key.Backspace);
        Then("type on", () => Input.TellTyped("<bin"));
        // "Ro" and "<bin" give "Robin": the bracket is dropped and the rest of the typed text
        // kept.
        ThenSee("letters that no name may have are left out, and nothing is said yet", () => !Word.Object.Active && Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().Text == "Robin");
        ThenPress(Key.Enter);
        Then("it is taken", () => Tell(new UserNameAvailability { is_available = false, error = NameError.Error.TAKEN }));
        ThenSee("the button waits", () => Word.Object.Active && !CanGoOn);
        Then("type on without a click", () => Input.TellTyped("a"), 0.1f);
        // Enter and the refusal must leave the field active, or the "a" would be lost.
        ThenSee("the field took it", () => Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().Text == "Robina");
        Then("that is free", () => Tell(new UserNameAvailability { is_available = true }));
        ThenSee("it may be taken", () => CanGoOn);
        Then("type on", () => Input.TellTyped("son"), 0.1f);
        // Pressed before the answer is there. The good answer then sends the name on without
        // another press, while above, with no Enter since the last letter, it only freed the
        // button.
        ThenPress(Key.Enter);
        Then("that is free", () => Tell(new UserNameAvailability { is_available = true }));
        ThenSee("it goes to the server by itself", () => Word.Object.Active && !CanGoOn);
        ThenEscape();
        // Handed over as a method, so it is asked when the check runs and not while the steps are
        // laid out.
        ThenSee("nobody gets past it without a name", Manager.IsShowingDialog);
        Then("type on after all", () => Input.TellTyped("   s"), 0.1f);
        // Three spaces shrink to one, and the field still listens after Escape.
        ThenSee("here too, and several spaces are one", () => Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().Text == "Robinason s");
        Then("go", Manager.PopAllDialogs);
        Then("take another name", () =>
        {
            // Set before the dialog is made, since this one changes a name that the captain
            // already has.
            PlayerName.Name = "Robin";
            InputNameDialog.Create(false).Show();
        }, 0.5f);
        ThenSee("it tells what that costs", () => Dialogs.Find("ForcedInputNameDialog/Ok/Row/Price")!.Require<PriceLabel>() is { Object.ActiveInScene: true, Cost.Value: > 0 });
        Then("type it", () => Input.TellTyped("Marina"), 0.1f);
        Then("choose all of it", () => Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().SelectAll());
        // The name is typed twice in all, yet the next check wants it in the field once.
        Then("Enter, then another", () =>
        {
            Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().Deactivate();
            Input.TellTyped("Marina");
        }, 0.1f);
        // Another dialog covers this one for a moment, and what was typed must survive that.
        Then("look for pearls and come back", () =>
        {
            ConfirmationDialog.Create().Show();
            Manager.PopDialog();
        });
        ThenSee("it is still there", () => Dialogs.Find("ForcedInputNameDialog/Input")!.Require<InputField>().Text == "Marina");
        ThenTap("ForcedInputNameDialog/Close");
        ThenSee("one may keep the old one", () => !Manager.IsShowingDialog());
    }
}
