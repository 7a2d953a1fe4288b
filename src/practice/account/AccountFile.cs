using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Reads and writes the file of an account. If it is damaged, the last good copy is loaded, or else all that can be read in both.</summary>
internal sealed class AccountFile
{
    private const string VersionName = "Version";

    /// <summary>Raise it when an older version of the game would misread the file. New members don't need that: older versions keep what they don't know.</summary>
    private const int Version = 2;

    private static readonly UTF8Encoding s_strictUtf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    private readonly string m_path;
    private readonly WriteErrorReporter m_errorReporter = new("The practice account", matters: true);

    /// <summary>Copies of damaged files that couldn't be written yet, by the damaged file's path. They are made before that file is overwritten.</summary>
    private readonly Dictionary<string, string> m_missingCopies = [];

    /// <summary>Whether the file on the disk is intact, and so becomes the last good copy at the next save.</summary>
    private bool m_isIntact = true;

    private enum Condition
    {
        Good,
        Damaged,
        Missing,
        Inaccessible,
        TooNew,
    }

    /// <summary>Loads the account, from its last good copy if the file itself is damaged; <see cref="LoadResult"/> tells which.</summary>
    public AccountFile(string path)
    {
        m_path = path;
        var copyPath = path + ".last";
        var (file, condition) = Load(path);
        if (condition is Condition.Inaccessible or Condition.TooNew)
        {
            LoadResult = condition == Condition.TooNew ? AccountLoadResult.TooNew : AccountLoadResult.Inaccessible;
            Log.Error($"{path} {(condition == Condition.TooNew ? "is from a newer game" : "can't be read")} and is left alone: nothing is kept");
            if (condition == Condition.Inaccessible)
                Content = Load(copyPath).Content ?? [];
            return;
        }
        if (condition == Condition.Good)
        {
            Content = file!;
            return;
        }
        m_isIntact = false;
        var (copy, copyCondition) = Load(copyPath);
        if (copyCondition == Condition.Good)
        {
            LoadResult = AccountLoadResult.LastCopy;
            Content = copy!;
            Log.Warning($"The last good account is taken in place of {Path.GetFileName(path)}");
        }
        else if (condition == Condition.Damaged || copyCondition == Condition.Damaged)
        {
            Content = AddMissing(Salvage(path), Salvage(copyPath));
            LoadResult = Content.Count > 0 ? AccountLoadResult.Salvaged : AccountLoadResult.Lost;
        }
        else if (copyCondition is Condition.Inaccessible or Condition.TooNew)
        {
            LoadResult = copyCondition == Condition.TooNew ? AccountLoadResult.TooNew : AccountLoadResult.Inaccessible;
        }
        else if (Directory.Exists(ReplayFolderOf(path)))
        {
            LoadResult = AccountLoadResult.Lost;
        }
    }

    public AccountLoadResult LoadResult { get; private set; }

    /// <summary>The parts of the account by name, as they were loaded; empty if there are none.</summary>
    public JsonObject Content { get; } = [];

    /// <summary>The folder with the account's replays, beside its file.</summary>
    public static string ReplayFolderOf(string path) => path + ".replays";

    private (JsonObject? Content, Condition Condition) Load(string path)
    {
        try
        {
            // Decoding is strict: a damaged byte in a part's name would go unnoticed otherwise, and a new part be created in its place.
            var text = s_strictUtf8.GetString(ReadAll(path));
            var content = JsonNode.Parse(text, null, new JsonDocumentOptions { AllowDuplicateProperties = false })?.AsObject() ?? throw new JsonException("it is empty");
            if (ChecksummedJson.IsDamaged(text))
                throw new JsonException("its check value is another");
            content.Remove(ChecksummedJson.PropertyName);
            if (content.Remove(VersionName, out var version) && version is JsonValue value && value.TryGetValue(out int number) && number > Version)
                return (null, Condition.TooNew);
            return (content, Condition.Good);
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            return (null, Condition.Missing);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} can't be read: {e.Message}");
            return (null, Condition.Inaccessible);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            Log.Error($"{Path.GetFileName(path)} is damaged and is kept as {CopyDamagedFile(path)}: {Shorten(e.Message)}");
            return (null, Condition.Damaged);
        }
    }

    /// <summary>Shortens an error message, which may quote the rest of the file.</summary>
    private static string Shorten(string text) => text.Length > 160 ? text[..160] + "…" : text;

    /// <summary>Reads a file, and tries again for half a second, since a virus scanner may lock it.</summary>
    private static byte[] ReadAll(string path)
    {
        for (var tries = 0; ; tries++)
        {
            try
            {
                return File.ReadAllBytes(path);
            }
            catch (IOException e) when (tries < 5 && e is not (FileNotFoundException or DirectoryNotFoundException))
            {
                Thread.Sleep(100);
            }
        }
    }

    /// <summary>Reads all intact values of a damaged file.</summary>
    private static JsonObject Salvage(string path)
    {
        try
        {
            var found = JsonSalvage.Read(File.ReadAllText(path));
            found.Remove(ChecksummedJson.PropertyName);
            found.Remove(VersionName);
            return found;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return [];
        }
    }

    /// <summary>Adds to the file's content what only the older copy has.</summary>
    private static JsonObject AddMissing(JsonObject file, JsonObject older)
    {
        foreach (var (name, value) in older.ToArray())
        {
            if (!file.TryGetPropertyValue(name, out var known))
                file[name] = value?.DeepClone();
            else if (known is JsonObject members && value is JsonObject others)
                AddMissing(members, others);
        }
        return file;
    }

    /// <summary>Copies a damaged file, since the next save overwrites it, and returns the copy's name. Without a path it copies the account's own file.</summary>
    public string CopyDamagedFile(string? path = null)
    {
        path ??= m_path;
        var copy = path + ".damaged";
        try
        {
            var content = File.ReadAllBytes(path);
            for (var n = 2; File.Exists(copy); n++)
            {
                // The player may have started more than once before playing on.
                if (File.ReadAllBytes(copy).AsSpan().SequenceEqual(content))
                    return Path.GetFileName(copy);
                copy = $"{path}.damaged-{n}";
            }
            AtomicFile.Write(copy, content);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            m_missingCopies[path] = copy;
        }
        return Path.GetFileName(copy);
    }

    /// <summary>Writes the account; false if that failed and should be tried again. A file that this version of the game must not change is left alone.</summary>
    /// <param name="content">A JSON object with at least one member.</param>
    public bool Write(string content)
    {
        if (LoadResult is AccountLoadResult.Inaccessible or AccountLoadResult.TooNew)
            return true;
        return m_errorReporter.Try(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(m_path))!);
            foreach (var (damaged, copy) in m_missingCopies.ToArray())
            {
                if (File.Exists(damaged))
                    AtomicFile.Write(copy, File.ReadAllBytes(damaged));
                m_missingCopies.Remove(damaged);
            }
            var text = $"{{\n  \"{VersionName}\": {Version},{content[1..]}";
            // A damaged file must not take the place of the last good one.
            AtomicFile.Write(m_path, Encoding.UTF8.GetBytes(ChecksummedJson.AddChecksum(text)), m_isIntact);
            m_isIntact = true;
        });
    }

    /// <summary>Renames the file, so that a new game can start and the old one is kept.</summary>
    public void Archive()
    {
        if (LoadResult is AccountLoadResult.Inaccessible or AccountLoadResult.TooNew || !File.Exists(m_path))
            return;
        // In this order: a copy that is left alone would take the place of the missing file.
        AtomicFile.WaitForReaders(() => File.Delete(m_path + ".last"));
        AtomicFile.WaitForReaders(() => File.Move(m_path, m_path + ".old", true));
    }
}
