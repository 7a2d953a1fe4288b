/*
 * Signs in to a linked service and out again on the options' account page, with a Phone object
 * standing by from construction to Close. Being signed in and being linked are separate: the row's
 * button follows the first and its status text the second. The checks read both at once through
 * Says, which turns a row into its visible text IDs.
 */
using Zorth.Client.Meta.Options;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.StandIns;

namespace Zorth.Scenes;

/// <summary>The settings on a phone, where the account can be linked to those of other services.</summary>
public sealed class SigningIn : GameScene
{
    private const string Account = "OptionsDialog/Pages/Account/Viewport/Content/";

    private readonly Phone m_phone = new();

    /// <summary>
    /// Joins the IDs of visible texts in the order of the tree, leaving out hidden and empty ones.
    /// A row with a status and a button reads "MI_NOT_LINKED MB_LOGIN"; one with just the button
    /// reads "MB_LOGIN".
    /// </summary>
    private string Says(string row) =>
        string.Join(' ', Dialogs.Find(Account + row)!.GetAllInChildren<TextLocalizer>().Where(text => text.Object.ActiveInScene && !string.IsNullOrEmpty(text.TextID)).Select(text => text.TextID));

    protected override void Play()
    {
        Preferences.Open(null);
        Listen<FaceBookController>();
        Listen<SignInWithAppleController>();
        Then("open the account's page", () => OptionsDialog.Create().Show());
        ThenTap("OptionsDialog/Tabs/Account");
        ThenSee("nothing is linked", () => Says("Facebook") == "MI_NOT_LINKED MB_LOGIN" && Says("GooglePlay") == "MI_NOT_LINKED MB_LOGIN" && Says("Apple") == "MB_LOGIN");
        ThenTap(Account + "GooglePlay/SignIn");
        ThenSee("signed in", () => Says("GooglePlay") == "MI_NOT_LINKED MB_LOGOUT");
        // Signing in alone left the row unlinked; the stored token is what turns it to MI_LINKED.
        Then("the login service has linked it", () => ZorthPrefs.SetSecret("GOOGLE_PLAY_GAMES_TOKEN", Phone.Secret));
        ThenSee("that is shown", () => Says("GooglePlay") == "MI_LINKED MB_LOGOUT");
        ThenTap(Account + "GooglePlay/SignIn");
        // Leaves the question that signing out brings up, so the service must stay signed in. The
        // next round answers it with Ok.
        ThenEscape();
        ThenSee("still signed in", () => Says("GooglePlay") == "MI_LINKED MB_LOGOUT");
        ThenTap(Account + "GooglePlay/SignIn");
        ThenTap("ConfirmationDialog/Foot/Ok");
        ThenSee("signed out, and still linked", () => Says("GooglePlay") == "MI_LINKED MB_LOGIN");
    }

    internal override void Close()
    {
        m_phone.Dispose();
        base.Close();
    }
}
