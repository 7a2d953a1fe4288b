/*
 * Passes typed reads and writes, addressed by string keys, on to the engine's Preferences. Bools
 * go through GetInt and SetInt, while secrets have their own pair: what SetSecret stores is read
 * with GetSecret. No setter calls Save; that is a separate step for the caller.
 */
using Zorth.Engine;

namespace Zorth;

/// <summary>The player's stored preferences. A bool is stored as 1 or 0.</summary>
public static class ZorthPrefs
{
    public const string KeyCasualMatchDayPlayCount = "current.daily.casual.match.play.count";
    public const string KeyCasualMatchLastPlayEpoch = "current.daily.casual.match.play.time.epoch";

    public static int GetInt(string key, int defaultValue = 0) => Preferences.GetInt(key, defaultValue);

    public static void SetInt(string key, int value) => Preferences.Set(key, value);

    public static float GetFloat(string key, float defaultValue = 0) => Preferences.GetFloat(key, defaultValue);

    public static void SetFloat(string key, float value) => Preferences.Set(key, value);

    /// <summary>
    /// Checks for the key first, so the default, which may be null, is returned only when the key
    /// is missing.
    /// </summary>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(defaultValue))]
    public static string? GetString(string key, string? defaultValue = "") => Preferences.Has(key) ? Preferences.GetString(key) : defaultValue;

    public static void SetString(string key, string value) => Preferences.Set(key, value);

    /// <summary>Stores a token or the like enciphered, so that nobody can read it in the file.</summary>
    public static void SetSecret(string key, string value) => Preferences.SetSecret(key, value);

    public static string GetSecret(string key) => Preferences.GetSecret(key);

    /// <summary>
    /// The default is turned into 1 or 0 as well, and any stored number except 0 counts as true, so
    /// 2 reads as true.
    /// </summary>
    public static bool GetBool(string key, bool defaultValue = false) => GetInt(key, defaultValue ? 1 : 0) != 0;

    public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);

    public static bool HasKey(string key) => Preferences.Has(key);

    public static void DeleteKey(string key) => Preferences.Remove(key);

    public static void DeleteAll() => Preferences.RemoveAll();

    public static void Save() => Preferences.Save();
}
