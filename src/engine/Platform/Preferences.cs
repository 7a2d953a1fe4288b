using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Zorth.Engine;

/// <summary>Typed values in one file of the user's settings folder: written whole, renamed, and readable by the user only.</summary>
public static class Preferences
{
    private const int MillisecondsToRetry = 10_000;

    private static readonly Lock s_lock = new();
    private static Dictionary<string, string> s_values = [];
    private static string? s_path;
    private static bool s_dirty;
    private static readonly List<FileStream> s_claims = [];
    private static readonly FileKeeper s_keeper = new("The settings", true);

    /// <summary>Nobody saves the same values twice, so what was refused is tried again from here.</summary>
    private static readonly Timer s_retry = new(_ => Save());

    /// <summary>The user's folder for settings, cache and logs.</summary>
    public static string Folder { get; private set; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "gullwake");

    /// <summary>
    /// Keeps some of the folder's files for this process. While another one uses any of them, the folder beside it is taken and the answer is
    /// false: two at once would overwrite each other's files.
    /// </summary>
    /// <param name="uses">A name for each kind of files.</param>
    public static bool Claim(params string[] uses)
    {
        var first = Folder;
        for (var n = 2; n < 20 && !TryClaim(uses); n++)
            Folder = $"{first}-{n}";
        return Folder == first;
    }

    private static bool TryClaim(string[] uses)
    {
        var claims = new List<FileStream>();
        try
        {
            Prepare(Folder);
            foreach (var use in uses)
                claims.Add(Hold(Path.Combine(Folder, use)));
        }
        catch (IOException e) when (IsInUse(e))
        {
            claims.ForEach(claim => claim.Dispose());
            return false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Nobody can store anything there, so nobody is disturbed.
            Log.Warning($"The folder can't be kept for this game: {e.Message}");
        }
        s_claims.AddRange(claims);
        return true;
    }

    private static FileStream Hold(string path)
    {
        try
        {
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (UnauthorizedAccessException) when (File.Exists(path))
        {
            // Another user's game made it. To read it is enough to hold it.
            return new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.None);
        }
    }

    /// <summary>Another process holds the file. Each system has a number of its own for that.</summary>
    private static bool IsInUse(IOException e) => OperatingSystem.IsWindows() ? (e.HResult & 0xFFFF) is 32 or 33 : e.HResult == (OperatingSystem.IsMacOS() ? 35 : 11);

    private static void Prepare(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }
        catch (UnauthorizedAccessException e)
        {
            // It belongs to somebody else, who may let others write there.
            Log.Warning($"Others may read the folder: {e.Message}");
        }
    }

    /// <summary>Whether something can be stored in the folder. If not, that counts as told.</summary>
    public static bool CanStore()
    {
        var probe = Path.Combine(Folder, "probe");
        var isTaken = new FileKeeper("The user's folder", true).Try(() =>
        {
            WriteWhole(probe, "probe"u8);
            File.Delete(probe);
        });
        return isTaken || !FileKeeper.TakeNews();
    }

    /// <summary>Takes this folder's values from now on; null keeps them in memory only.</summary>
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
            Folder = folder;
            try
            {
                Prepare(folder);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // It may be read even so, and saving goes on trying.
                Log.Warning($"The folder for the settings can't be prepared: {e.Message}");
            }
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
            if (SealedJson.IsDamaged(text))
                throw new JsonException("the check value is another");
            foreach (var entry in file.RootElement.EnumerateObject())
            {
                if (entry.Name == SealedJson.CheckName)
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

    /// <summary>Both files of the folder were damaged, so all values begin anew.</summary>
    public static bool AreLost { get; private set; }

    /// <summary>False while the values are kept in memory only.</summary>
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

    /// <summary>Stores what nobody should read in the file, such as a token: enciphered with a key that lies beside it, for the user only.</summary>
    public static void SetSecret(string key, string value) => Set(key, Secrets.Seal(value, s_path == null ? null : Path.GetDirectoryName(s_path)));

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
        s_dirty = !s_keeper.Try(() =>
        {
            Secrets.KeepKey(Path.GetDirectoryName(s_path)!);
            var text = JsonSerializer.Serialize(s_values);
            WriteWhole(s_path, Encoding.UTF8.GetBytes(s_values.Count > 0 ? SealedJson.Seal(text) : text), true);
        });
        s_retry.Change(s_dirty ? MillisecondsToRetry : Timeout.Infinite, Timeout.Infinite);
    }

    /// <summary>Writes a new file and renames it, so that a crash leaves the old one whole. The old one may stay as ".last".</summary>
    public static void WriteWhole(string path, ReadOnlySpan<byte> content, bool keepLast = false)
    {
        var fresh = path + ".new";
        // Made anew, so that nobody else can read it even for a moment.
        File.Delete(fresh);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(fresh, options))
            {
                file.Write(content);
                file.Flush(true);
            }
            // At no moment is there no file under the name.
            if (keepLast && File.Exists(path))
                File.Replace(fresh, path, path + ".last");
            else
                File.Move(fresh, path, true);
        }
        catch
        {
            // Half a file would take the last room on a full disk.
            File.Delete(fresh);
            throw;
        }
    }
}
