/*
 * Opens the options dialog three times, each time from another state, and checks what it shows
 * against what is stored. The first pass starts with empty preferences and goes through the tabs.
 * The second starts from settings that rule each other out, where a toggle may look off while its
 * stored value stays on. The third looks at the account page, its links, the credits and the
 * copied id. Preferences, locale, music volume and the privacy address live outside the dialog, so
 * they carry over from one pass to the next.
 */
using Zorth.Client.Battle.Hud;
using Zorth.Client.Meta.Options;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>The player's settings.</summary>
public sealed class Options : GameScene
{
    private const string Dialog = "OptionsDialog/";
    private const string Controls = Dialog + "Pages/Controls/Viewport/Content/";

    private const string Account = Dialog + "Pages/Account/Viewport/Content/";

    /// <summary>
    /// What the player sees on the toggle, which can differ from the value ZorthOptions returns for
    /// the same option.
    /// </summary>
    private bool On(string path) => Dialogs.Find(path)!.Require<Toggle>().Value;

    /// <summary>
    /// Looked up anew at each use, so it works only while a CustomizeControls is open among the
    /// dialogs.
    /// </summary>
    private SceneObject Editor => Dialogs.GetInChildren<CustomizeControls>()!.Object.Find("Panel")!;

    private bool IsUsable(string option) => Dialogs.Find(Controls + option + "/Toggle")!.Require<ControlGroup>().Interactable;

    /// <summary>Else a grey option wouldn't show why it is grey.</summary>
    private bool IsRightBelow(string option, string switchedBy)
    {
        // Find wants the page without its closing slash. An option that has no row gives index -1,
        // which no index plus one can equal, so the check fails for it.
        var rows = Dialogs.Find(Controls.TrimEnd('/'))!.Children.Select(row => row.Name).ToList();
        return rows.IndexOf(option) == rows.IndexOf(switchedBy) + 1;
    }

    protected override void Play()
    {
        // Must come before the dialog is made: the first check counts the stored keys and expects
        // none.
        Preferences.Open(null);
        Then("open the settings of a server with a privacy page", () =>
        {
            Orvex.PrivacyWeb.Address = "https://example.com/privacy";
            OptionsDialog.Create().Show();
        });
        ThenSee("nothing is stored by opening them", () => Preferences.Keys.Count == 0);
        Then("let the player aim", () => Tap(Dialogs.Find(Controls + "Object")!.Find("Toggle")!));
        // A single tap leaves this false, so the option counts as on as long as nothing is stored
        // for it.
        ThenSee("that is stored", () => !ZorthOptions.GetBool("controls.auto_target"));
        ThenSee("what hangs on it is off", () => Dialogs.Find(Controls + "AutoSelect/Toggle")!.Require<ControlGroup>() is { Interactable: false, Opacity: < 0.5f });
        ThenTap(Dialog + "Tabs/Battle");
        ThenTap(Dialog + "Tabs/Sound");
        ThenSee("only that page is seen", () => Dialogs.Find(Dialog + "Pages")!.Children.Count(page => page.Active) == 1);
        // The press is held until the next step lets go. It should land near the middle of the
        // slider: 0.46 would pass the checks below, 0.44 wouldn't.
        Then("turn the music down", () => Press(Dialogs.Find(Dialog + "Pages/Sound/Viewport/Content/Object")!.Find("Volume")!));
        Then("let go", Release);
        ThenSee("that is stored too", () => Math.Abs(ZorthOptions.GetFloat("audio.music_volume") - 0.5f) < 0.05f);
        ThenSee("and heard at once", () => Math.Abs(SoundEvents.Group(SoundEvents.MusicGroup).Volume - 0.5f) < 0.05f);
        ThenTap(Dialog + "Tabs/Notices");
        ThenTap(Dialog + "Tabs/Language");
        Then("choose German", () => Tap(Dialogs.Find(Dialog + "Pages/Language/Viewport/Content/de")!));
        // A language has to arrive in four places: the running locale, the stored one, a label
        // that was already on the screen, and the toggle of its own row.
        ThenSee("all is German", () => Localization.Instance.Locale == "de" && Preferences.GetString("locale") == "de"
            && Dialogs.Find(Dialog + "Tabs/Controls/Label")!.Require<Label>().Text == "Steuerung" && On(Dialog + "Pages/Language/Viewport/Content/de"));
        ThenTap(Dialog + "Tabs/Account");
        ThenTap(Dialog + "Close");
        ThenSee("it is closed", () => !Manager.IsShowingDialog());
        Then("open them when one setting rules out another", () =>
        {
            // Written before the dialog is created, so its rows have to come up right from stored
            // values, without a tap that switches them.
            ZorthPrefs.SetBool("controls.auto_target", false);
            ZorthPrefs.SetBool("controls.auto_select_targets", true);
            OptionsDialog.Create().Show();
        });
        // Only the look changes. The stored choice stays true, so it isn't lost while the other
        // setting rules it out.
        ThenSee("that looks switched off", () => !On(Controls + "AutoSelect/Toggle") && ZorthOptions.GetBool("controls.auto_select_targets"));
        ThenTap(Dialog + "Tabs/Controls");
        Then("call the co-pilot", () => Tap(Dialogs.Find(Controls + "CoPilot/Toggle")!));
        // Opens the editor that the next two steps reach through Editor.
        Then("arrange the battle's controls", () => Dialogs.Find("OptionsDialog")!.Require<OptionsDialog>().Customize());
        Then("take his button away", () => Tap(Editor.Find("Rows/CoPilot/Shown")!));
        Then("done", () => Tap(Editor.Find("Done")!));
        // The co-pilot was switched on four steps earlier and is still stored so; hiding his
        // button alone makes the toggle look off and unusable.
        ThenSee("a co-pilot without his button looks switched off, too", () => !On(Controls + "CoPilot/Toggle") && !IsUsable("CoPilot") && ZorthOptions.GetBool("controls.copilot"));
        ThenSee("and an autopilot with no speed to keep", () => !On(Controls + "Autopilot/Toggle") && !IsUsable("Autopilot"));
        ThenSee("what one option switches off stands right below it", () => IsRightBelow("Autopilot", "KeepSpeed") && IsRightBelow("FollowCamera", "CameraSteering"));
        Then("keep the speed", () => Tap(Dialogs.Find(Controls + "KeepSpeed/Toggle")!));
        ThenSee("now there is one", () => On(Controls + "Autopilot/Toggle") && IsUsable("Autopilot"));
        ThenSee("the camera follows", () => On(Controls + "FollowCamera/Toggle") && IsUsable("FollowCamera"));
        Then("steer as it looks", () => Tap(Dialogs.Find(Controls + "CameraSteering/Toggle")!));
        // The tap on CameraSteering stored nothing over controls.follow_camera, which is still
        // true behind a toggle that looks off.
        ThenSee("it no longer does", () => !On(Controls + "FollowCamera/Toggle") && !IsUsable("FollowCamera") && ZorthOptions.GetBool("controls.follow_camera"));
        ThenEscape();
        Then("open them where there is none, in English", () =>
        {
            Orvex.PrivacyWeb.Address = "";
            // The first pass left German and a half-loud music group behind, and closing the
            // dialog undoes neither. The locale is set before the dialog is created, so that it is
            // built in English.
            Localization.Instance.Locale = "en";
            SoundEvents.Group(SoundEvents.MusicGroup).Volume = 1;
            OptionsDialog.Create().Show();
        });
        ThenTap(Dialog + "Tabs/Account");
        ThenSee("nothing is offered that leads nowhere", () => Dialogs.Find(Account + "Links")!.Children.All(button => !button.Active));
        ThenTap(Account + "Credits", 0.4f);
        ThenSee("whose work the game contains", () => Dialogs.Find("CreditsDialog/Text/Viewport/Content")!.GetAllInChildren<Label>().Exists(label => label.Text == "Inter"));
        // Closes the credits alone; the options dialog beneath must still be open for the next
        // tap.
        ThenEscape();
        ThenTap(Account + "Id/Copy");
        ThenSee("the account's id can be told to others", () => Device.Clipboard == Bootstrap.AccountGUID);
    }
}
