using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Zorth.Engine;

/// <summary>The player's settings: typed values in one file of the user's folder.</summary>
public static class Preferences
{
    private const int MillisecondsToRetry = 10_000;

    private static readonly Lock s_lock = new();
    private static Dictionary<string, string> s_values = [];
    private static string? s_path;
    private static bool s_dirty;
    private static readonly WriteErrorReporter s_writer = new("The settings", true);

    /// <summary>Tries again to save after a failure, since callers save only once.</summary>
    private static readonly Timer s_retry = new(_ => Save());

    /// <summary>Sets the user's folder and reads the settings there. With null the settings are kept in memory only, and the folder stays the same.</summary>
    public static void Open(string? folder)
    {
        lock (s_lock)
        {
            SaveLocked();
            s_values = [];
            s_dirty = AreLost = false;
            s_path = null;
            if (folder == null)
                return;
            UserFolder.Use(folder);
            s_path = Path.Combine(folder, "preferences.json");
            var isNew = !File.Exists(s_path) && !File.Exists(s_path + ".last");
            var values = Read(s_path) ?? Read(s_path + ".last");
            AreLost = values == null && !isNew;
            s_values = values ?? [];
        }
    }

    private static Dictionary<string, string>? Read(string path)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            var values = new Dictionary<string, string>();
            var text = File.ReadAllText(path);
            using var file = JsonDocument.Parse(text);
            if (ChecksummedJson.IsDamaged(text))
                throw new JsonException("the check value is another");
            foreach (var entry in file.RootElement.EnumerateObject())
            {
                if (entry.Name == ChecksummedJson.PropertyName)
                    continue;
                if (entry.Value.ValueKind is JsonValueKind.String or JsonValueKind.Number)
                    values[entry.Name] = entry.Value.ToString();
                else
                    Log.Warning($"The setting {entry.Name} has no value that can be read");
            }
            return values;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings in {Path.GetFileName(path)} can't be read and are set aside as \".broken\"; the last good ones are used: {e.Message}");
            try { File.Move(path, path + ".broken", true); }
            catch (Exception refused) when (refused is IOException or UnauthorizedAccessException) { }
            return null;
        }
    }

    /// <summary>Whether the settings were lost because both of their files were damaged.</summary>
    public static bool AreLost { get; private set; }

    /// <summary>Whether the settings are stored in a file, and not in memory only.</summary>
    public static bool IsStored => s_path != null;

    public static bool Has(string key)
    {
        lock (s_lock)
            return s_values.ContainsKey(key);
    }

    public static string GetString(string key, string fallback = "")
    {
        lock (s_lock)
            return s_values.GetValueOrDefault(key, fallback);
    }

    public static int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetString(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetString(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : fallback;

    public static void Set(string key, string value)
    {
        lock (s_lock)
        {
            if (s_values.TryGetValue(key, out var old) && old == value)
                return;
            s_values[key] = value;
            s_dirty = true;
        }
    }

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, float value) => Set(key, value.ToString("R", CultureInfo.InvariantCulture));

    /// <summary>Stores a secret such as a token, encrypted with a key from a file beside the settings that only the user can read.</summary>
    public static void SetSecret(string key, string value) => Set(key, Secrets.Seal(value, s_path == null ? null : Path.GetDirectoryName(s_path)));

    /// <summary>Reads a value that was stored by <see cref="SetSecret"/>; the fallback if it can't be decrypted.</summary>
    public static string GetSecret(string key, string fallback = "") =>
        Has(key) ? Secrets.Open(GetString(key), s_path == null ? null : Path.GetDirectoryName(s_path)) ?? fallback : fallback;

    public static void Remove(string key)
    {
        lock (s_lock)
            s_dirty |= s_values.Remove(key);
    }

    public static void RemoveAll()
    {
        lock (s_lock)
        {
            s_values.Clear();
            s_dirty = true;
        }
    }

    public static IReadOnlyList<string> Keys
    {
        get
        {
            lock (s_lock)
                return [.. s_values.Keys];
        }
    }

    public static void Save()
    {
        lock (s_lock)
            SaveLocked();
    }

    private static void SaveLocked()
    {
        if (!s_dirty || s_path == null)
            return;
        s_dirty = !s_writer.Try(() =>
        {
            Secrets.KeepKey(Path.GetDirectoryName(s_path)!);
            var text = JsonSerializer.Serialize(s_values);
            AtomicFile.Write(s_path, Encoding.UTF8.GetBytes(s_values.Count > 0 ? ChecksummedJson.AddChecksum(text) : text), true);
        });
        s_retry.Change(s_dirty ? MillisecondsToRetry : Timeout.Infinite, Timeout.Infinite);
    }
}
