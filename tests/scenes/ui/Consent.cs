/*
 * Shows a consent dialog built from given texts and follows its buttons: a privacy link,
 * acceptance, a link to a program, and the choices. Device.LinkOpener is replaced for the time of
 * the scene, so links end up in m_opened and no browser starts. The last step puts the former
 * opener back.
 */
using Orvex;
using Zorth.Client.Meta.Options;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>A consent in the words of whoever asks for it.</summary>
public sealed class Consent : GameScene
{
    /// <summary>
    /// Grows over the whole scene, so the counts checked below include earlier links.
    /// </summary>
    private readonly List<Uri> m_opened = [];

    internal override string[] MeantSo => ["/Body"];

    protected override void Play()
    {
        var opener = Device.LinkOpener;
        // Returning true reports the link as opened.
        Device.LinkOpener = uri =>
        {
            m_opened.Add(uri);
            return true;
        };
        var session = new Session(new IdentitySessionParameters());
        var consents = new Consents(session);
        // The privacy link is what varies between the two dialogs; the other texts stay the same.
        Consents.Consent Make(string privacy) => new("gdpr", "1", Consents.Answer.NotAnswered,
        [
            new("title", "Your data at sea", "en", ""),
            new("body", "We count battles, not <b>people</b>. With your leave we also learn which ships are sailed most, so that the next one is better.", "en", ""),
            new("button-privacy", "Privacy", "en", privacy),
            new("button-options", "My choices", "en", "https://example.com/choices"),
            new("button-accept", "I agree", "en", ""),
        ]);

        Then("ask", () => GDPRConsentDialog.Create(Make("https://example.com/privacy"), consents).Show());
        ThenTap("GDPRConsentDialog/Links/Privacy");
        ThenSee("the page opens, the dialog stays", () => m_opened.Count == 1 && Manager.IsShowingDialog());
        ThenTap("GDPRConsentDialog/Accept");
        ThenSee("it is closed", () => !Manager.IsShowingDialog());
        Then("ask with a link to a program", () => GDPRConsentDialog.Create(Make("file:///bin/sh"), consents).Show());
        ThenTap("GDPRConsentDialog/Links/Privacy");
        // The count is still 1: a file address doesn't get as far as the opener.
        ThenSee("that isn't opened", () => m_opened.Count == 1);
        ThenTap("GDPRConsentDialog/Links/Options");
        // The second link after the first dialog's privacy page. Unlike that page, the choices
        // close the dialog.
        ThenSee("the choices open and the dialog goes", () => m_opened.Count == 2 && !Manager.IsShowingDialog());
        Then("clean up", () => Device.LinkOpener = opener);
    }
}
