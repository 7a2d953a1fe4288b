using Orvex;

namespace Zorth.Client.Platform;

/// <summary>The consents that this game asks its players for, with their texts.</summary>
public static class ConsentTexts
{
    /// <summary>Returns the consents to ask for in a language: none for a server without a privacy page, since that keeps no personal data.</summary>
    public static IReadOnlyList<Consents.Consent> ListRequired(string locale)
    {
        if (!PrivacyWeb.IsAvailable)
            return [];
        Consents.Section Text(string id, string text) => new(id, Localization.Instance.Get(text)!, locale, PrivacyWeb.Address);
        return
        [
            new(Consents.PersonalisedAds, "1", Consents.Answer.NotAnswered,
            [
                Text("title", "MT_CONSENT"), Text("body", "MI_CONSENT"), Text("button-accept", "MB_ACCEPT"), Text("button-privacy", "MB_PRIVACY"), Text("button-options", "MB_OPTIONS"),
            ]),
        ];
    }
}
