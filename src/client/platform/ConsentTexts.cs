using Orvex;

namespace Zorth.Client.Platform;

/// <summary>The consents that this game asks its players for, in their language.</summary>
public static class ConsentTexts
{
    /// <summary>Only who keeps something of the players has to ask.</summary>
    public static IReadOnlyList<Consents.Consent> Asked(string locale)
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
}
