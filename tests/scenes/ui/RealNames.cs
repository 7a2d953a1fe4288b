/*
 * Takes a captain through the forced name dialog while Market.IsChina is on, where a free name
 * leads on to a form for the real person. Typing goes to whichever field has the focus, so the
 * order of taps and typed text matters. The scene checks that input is filtered, that a refused
 * name keeps the form's content, and that closing the dialogs wipes it. Close turns the market
 * setting off again.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Profiles;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A name as the Chinese market has it: with who the player really is.</summary>
public sealed class RealNames : GameScene
{
    private const string Registration = "ForcedInputNameDialog/RealName/";

    /// <summary>
    /// Asks the button anew each time, since it changes with what is typed and sent.
    /// </summary>
    private bool CanSubmit => Dialogs.Find(Registration + "Submit")!.Require<ControlGroup>().Interactable;

    /// <summary>
    /// Takes the whole path, unlike ThenType, because the name field lies outside the registration
    /// form.
    /// </summary>
    private string Typed(string field) => Dialogs.Find(field)!.Require<InputField>().Text;

    /// <summary>
    /// Taps the field for the focus first. The text is added to what the field holds, which lets
    /// later steps complete an entry.
    /// </summary>
    private void ThenType(string field, string text)
    {
        ThenTap(Registration + field, 0.1f);
        Then("type " + text, () => Input.TellTyped(text), 0.1f);
    }

    protected override void Play()
    {
        Market.IsChina = true;
        Listen<AccountController>();
        Then("ask for a name", () => InputNameDialog.Create(true).Show(), 0.5f);
        Then("type it", () => Input.TellTyped("Robin"), 0.1f);
        Then("that is free", () => Tell(new UserNameAvailability { is_available = true }));
        ThenTap("ForcedInputNameDialog/Ok");
        ThenSee("who is it?", () => Dialogs.Find(Registration + "Submit")!.ActiveInScene && !CanSubmit);
        // No tap before this: the form has to focus its name field by itself.
        Then("type at once", () => Input.TellTyped("Wang Fang"), 0.1f);
        Then("type on in no field", () =>
        {
            // With no field active the typed "son" must vanish, and not fall through to the name
            // input beneath.
            Dialogs.Find(Registration + "Name")!.Require<InputField>().Deactivate();
            Input.TellTyped("son");
        }, 0.1f);
        ThenSee("the name below is as it was", () => Typed("ForcedInputNameDialog/Input") == "Robin");
        ThenType("Identity", "1101011990030799");
        ThenType("Phone", "+8");
        ThenSee("both are too short", () => Dialogs.Find(Registration + "IdentityError")!.Active && Dialogs.Find(Registration + "PhoneError")!.Active && !CanSubmit);
        ThenType("Identity", "a7X");
        ThenType("Phone", "6 138");
        // Of "a7X" the a is dropped, so 16 characters become 18. The phone loses its space: "+8"
        // and "6 138" give "+86138".
        ThenSee("letters but x are left out, and all is there", () => (Typed(Registration + "Identity"), Typed(Registration + "Phone")) == ("11010119900307997X", "+86138") && CanSubmit);
        ThenTap(Registration + "Submit");
        // Sending disables the button until an answer comes, so a second tap can't send again.
        ThenSee("once", () => !CanSubmit);
        Then("somebody else has the name by now", () => Tell(new SetNameResult { success = false, error = NameError.Error.TAKEN }));
        Then("type another", () => Input.TellTyped("a"), 0.1f);
        // The refusal hides the form and gives the focus back to the name, so "a" lands behind
        // "Robin".
        ThenSee("the name takes it", () => !Dialogs.Find(Registration + "Submit")!.ActiveInScene && Typed("ForcedInputNameDialog/Input") == "Robina");
        Then("that is free", () => Tell(new UserNameAvailability { is_available = true }));
        ThenTap("ForcedInputNameDialog/Ok");
        ThenSee("nothing has to be typed again", () => Typed(Registration + "Name") == "Wang Fang" && CanSubmit);
        Then("go", Manager.PopAllDialogs);
        // The popped dialog can still be found, so its fields are read directly. Joined, they are
        // empty just when all three are.
        ThenSee("nothing of it is left", () => Typed(Registration + "Name") + Typed(Registration + "Identity") + Typed(Registration + "Phone") == "");
    }

    internal override void Close()
    {
        // Play changed this for all that reads Market, so it is put back before the scene closes.
        Market.IsChina = false;
        base.Close();
    }
}
