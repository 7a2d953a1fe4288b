using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.RegularExpressions;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth;

/// <summary>Every text of the game by its id, for each language that the files have a column for.</summary>
public sealed partial class Localization : Singleton<Localization>
{
    private const int RowHeader = 0;
    private const int RowFirstItem = 1;
    private const int ColumnId = 0;
    private const int ColumnGroup = 1;
    private const int ColumnFirstLocale = 2;

    /// <summary>An empty text under this id keeps a language from being offered or chosen.</summary>
    public const string LanguageEnabled = "LANGUAGE_ENABLED";
    private const string PatchGroup = "PATCH";
    private const string LocaleKey = "locale";
    private const string Chinese = "zh-CN";

    private readonly OrderedDictionary<string, Dictionary<string, string>> m_translations = [];
    private readonly Dictionary<string, List<string>> m_groups = [];
    private readonly HashSet<string> m_filesLoaded = [];
    private Dictionary<string, string> m_currentTranslation = [];
    private string? m_currentLocale;

    /// <summary>Gives the text of a file by its name, or null.</summary>
    public delegate string? LoaderFunc(string name);

    public Localization()
    {
        StringUtils.Localize = Get;
        KeyNames.Changed += RefreshAll;
    }

    /// <summary>
    /// Adds the texts of a file, and of the files that its group "PATCH" names. Later texts replace earlier ones. The first
    /// file that is no patch chooses the current language.
    /// </summary>
    public void Load(string name, LoaderFunc loader, bool isPatch)
    {
        m_filesLoaded.Add(name);
        if (loader(name) is not { Length: > 0 } text)
        {
            Log.Error($"Loading localization \"{name}\" returned null data");
            return;
        }
        var rows = CSV.Parse(text);
        var header = rows[RowHeader];
        var groups = new Dictionary<string, List<string>>();
        foreach (var row in rows.Skip(RowFirstItem))
        {
            if (header.Length > ColumnGroup && row[ColumnGroup] is { Length: > 0 } group)
                Lookup.Append(groups, group, row[ColumnId] ?? "");
        }
        for (var column = ColumnFirstLocale; column < header.Length; column++)
        {
            var locale = header[column] ?? "";
            if (!m_translations.TryGetValue(locale, out var translation))
                m_translations.Add(locale, translation = new Dictionary<string, string>(rows.Count));
            foreach (var row in rows.Skip(RowFirstItem))
                translation[row[ColumnId] ?? ""] = row[column] ?? "";
        }
        if (groups.TryGetValue(PatchGroup, out var patches))
        {
            for (var column = ColumnFirstLocale; column < header.Length; column++)
            {
                foreach (var id in patches)
                {
                    var file = m_translations[header[column] ?? ""][id];
                    if (file.Length > 0 && !m_filesLoaded.Contains(file))
                        Load(file, loader, true);
                }
            }
        }
        foreach (var (group, ids) in groups)
        {
            if (m_groups.TryGetValue(group, out var known))
                known.AddRange(ids);
            else
                m_groups.Add(group, ids);
        }
        if (m_currentLocale == null && !isPatch && header.Length > ColumnFirstLocale)
            ChooseLocale(header[ColumnFirstLocale] ?? "");
    }

    private void ChooseLocale(string first)
    {
        var candidate = Market.IsChina ? Chinese : ZorthPrefs.GetString(LocaleKey, GetSystemLanguage());
        if (candidate == null || !m_translations.TryGetValue(candidate, out var texts)
            || texts.TryGetValue(LanguageEnabled, out var enabled) && enabled.Length == 0)
        {
            candidate = first;
        }
        SetLocale(candidate, false);
    }

    public void Reset()
    {
        m_filesLoaded.Clear();
        m_translations.Clear();
        m_groups.Clear();
        m_currentTranslation.Clear();
        m_currentLocale = null;
    }

    /// <summary>Makes a loaded language the current one.</summary>
    public void SetLocale(string locale, bool save)
    {
        var translation = m_translations[locale];
        if (translation == m_currentTranslation)
            return;
        m_currentLocale = locale;
        m_currentTranslation = translation;
        StringUtils.UseNumbersOf(locale);
        RefreshAll();
        if (!save)
            return;
        ZorthPrefs.SetString(LocaleKey, locale);
        ZorthPrefs.Save();
    }

    /// <summary>The code of the current language; null until the first file is loaded.</summary>
    public string? Locale
    {
        get => m_currentLocale;
        set => SetLocale(value!, true);
    }

    /// <summary>The text in the current language, or the id itself if there is none.</summary>
    [return: NotNullIfNotNull(nameof(id))]
    public string? Get(string? id) => id == null ? null : NameKeys(m_currentTranslation.GetValueOrDefault(id, id));

    public string Get(string id, string locale) => NameKeys(m_translations[locale].GetValueOrDefault(id, id));

    /// <summary>Replaces "[W]" in a text by the name of the key which the player's keyboard has in that place.</summary>
    private static string NameKeys(string text) => text.Contains('[') ? KeyPlace().Replace(text, match => KeyNames.Of(Key.A + (match.Value[1] - 'A'))) : text;

    [GeneratedRegex(@"\[[A-Z]\]")]
    private static partial Regex KeyPlace();

    /// <summary>The text in the current language, else the last English one, else the fallback.</summary>
    public static string GetLocalisedString(IEnumerable<Proto.ChatTranslation> translations, string fallback)
    {
        var current = Instance.Locale;
        foreach (var translation in translations)
        {
            if (translation.locale == current)
                return translation.text;
            if (translation.locale == "en")
                fallback = translation.text;
        }
        return fallback;
    }

    public bool Has(string id) => m_currentTranslation.ContainsKey(id);

    public string[] GetGroup(string groupName) => m_groups.TryGetValue(groupName, out var ids) ? [.. ids] : [];

    public string[] GetIDs() => [.. m_currentTranslation.Keys];

    public string[] GetLocales() => [.. m_translations.Keys];

    /// <summary>The code of the system's language, or null for one that the game has no code for.</summary>
    public static string? GetSystemLanguage()
    {
        var culture = CultureInfo.CurrentUICulture;
        return culture.TwoLetterISOLanguageName switch
        {
            "zh" => culture.Name.Contains("Hant") || culture.Name.EndsWith("TW") || culture.Name.EndsWith("HK") || culture.Name.EndsWith("MO") ? "zh-TW" : Chinese,
            "he" => "iw",
            "nb" or "nn" or "no" => "no",
            "sr" or "hr" or "bs" => "sh",
            "af" or "ar" or "eu" or "be" or "bg" or "ca" or "cs" or "da" or "nl" or "en" or "et" or "fo" or "fi" or "fr" or "de" or "el"
                or "hu" or "is" or "id" or "it" or "ja" or "ko" or "lv" or "lt" or "pl" or "pt" or "ro" or "ru" or "sk" or "sl" or "es"
                or "sv" or "th" or "tr" or "uk" or "vi" => culture.TwoLetterISOLanguageName,
            _ => null,
        };
    }

    /// <summary>The system's language with its country, like "en-US" or "fi".</summary>
    public static string GetDeviceNativeLocale() => CultureInfo.CurrentUICulture.Name is { Length: > 0 } name ? name : "en";

    /// <summary>The stored language, else the system's; for texts that come from elsewhere.</summary>
    public static string GetPreferredLocale() => Market.IsChina ? Chinese : ZorthPrefs.GetString(LocaleKey, GetDeviceNativeLocale());

    /// <summary>The ending that names of files in the current language have; null for none.</summary>
    public string? LocaleToSuffix() => m_currentLocale switch
    {
        "ja" => "jp",
        "ko" => "kr",
        Chinese => "sc",
        "zh-TW" => "tc",
        _ => null,
    };

    /// <summary>Updates the texts of all labels, also of hidden ones.</summary>
    public static void RefreshAll() => Label.UpdateTexts();
}
