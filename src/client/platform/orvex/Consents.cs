/*
 * Joins the list of required consents with the answers kept in the preferences. GetConsents builds
 * the joined list and keeps it in a static cache; UpdateAnswer stores one answer and works the
 * cache out again. The payment services queries read only that cache, so until GetConsents has
 * delivered they find no consent.
 */
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Orvex;

/// <summary>The consents that the player has given or refused. A desktop asks once and stores the answer in the preferences.</summary>
public sealed class Consents(Session session) : OrvexService
{
    public const string PaymentServicesAct = "payment-services-act";
    public const string PersonalisedAds = "personalised-ads-and-ua";

    /// <summary>Whether the social network may use the player's data without limits.</summary>
    public const string SocialNetwork = "vendor-facebook";

    /// <summary>
    /// Stored by name, so renaming a member makes answers already stored under the old name
    /// unreadable.
    /// </summary>
    public enum Answer
    {
        NotAnswered,
        Obsolete,
        Yes,
        No,
    }

    public enum ErrorCode
    {
        NetworkError,
        InvalidParameters,
        OtherError,
    }

    public sealed record Section(string Id, string Text, string Locale, string Url);

    public sealed record Consent(string Id, string Version, Answer Answer, IReadOnlyList<Section> Sections);

    public delegate void ConsentsSuccessCallback(IReadOnlyList<Consent> consents);
    public delegate void ErrorCallback(ErrorCode code, string message);

    private static IReadOnlyList<Consent> s_cache = [];

    /// <summary>Returns the consents to ask for in a language, without answers.</summary>
    public static Func<string, IReadOnlyList<Consent>> ListRequired { get; set; } = ConsentTexts.ListRequired;

    private static string Key(string id) => "orvex.consent." + id;

    /// <summary>
    /// Stored as version and answer, such as 2|Yes. For version 2 of the consent that gives Yes;
    /// for version 3 it gives Obsolete. Text that doesn't split into two parts, or has an unknown
    /// answer, leaves the consent unchanged. A version must therefore not contain the separator.
    /// </summary>
    private static Consent WithAnswer(Consent consent)
    {
        var kept = Preferences.GetString(Key(consent.Id)).Split('|');
        if (kept.Length != 2 || !Enum.TryParse<Answer>(kept[1], out var answer))
            return consent;
        return consent with { Answer = kept[0] == consent.Version ? answer : Answer.Obsolete };
    }

    public void GetConsents(string locale, ConsentsSuccessCallback success, ErrorCallback error)
    {
        // Reported straight away, unlike success, which goes through Later.
        if (IsDisposed || session.IsDisposed)
        {
            error(ErrorCode.OtherError, "Can't perform request - session was disposed!");
            return;
        }
        Later(() =>
        {
            s_cache = [.. ListRequired(locale).Select(WithAnswer)];
            success(s_cache);
        });
    }

    public void UpdateAnswer(string id, string version, Answer answer, ConsentsSuccessCallback success, ErrorCallback error)
    {
        if (IsDisposed || session.IsDisposed)
        {
            error(ErrorCode.OtherError, "Can't perform request - session was disposed!");
            return;
        }
        // Stored and saved before the callback is queued, even if the cache has no consent with
        // this id.
        Preferences.Set(Key(id), $"{version}|{answer}");
        Preferences.Save();
        Later(() =>
        {
            // Starts from the cached list, so the texts keep the language of the last GetConsents.
            s_cache = [.. s_cache.Select(WithAnswer)];
            success(s_cache);
        });
    }

    public static Consent? GetPaymentServicesActConsent() => s_cache.FirstOrDefault(c => c.Id == PaymentServicesAct);

    /// <summary>
    /// False for a refused or obsolete answer, and also when the consent isn't in the cache.
    /// </summary>
    public static bool IsPaymentServicesActApplicable() => GetPaymentServicesActConsent() is { Answer: Answer.NotAnswered or Answer.Yes };
}
