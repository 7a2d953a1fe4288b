using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>What the start found of the stored account.</summary>
public enum AccountLoadResult
{
    /// <summary>All of it, or a player who is new.</summary>
    Whole,

    /// <summary>The file is damaged or missing, and the one before it took its place.</summary>
    LastCopy,

    /// <summary>No file is whole: what could still be read was taken.</summary>
    Salvaged,

    /// <summary>Somebody has played here, but nothing can be read.</summary>
    Lost,

    /// <summary>The system doesn't give the file, which may belong to another user. It is left alone, and nothing is kept.</summary>
    Refused,

    /// <summary>A newer game wrote it in a way that this one doesn't know. It is left alone, and nothing is kept.</summary>
    TooNew,
}

/// <summary>The file of an account. A damaged one gives way to the last good copy, and that to all which is whole in both.</summary>
internal sealed class AccountFile
{
    private const string VersionName = "Version";

    /// <summary>Rises when an older game would misread the file. What it only doesn't know, it keeps.</summary>
    private const int Version = 2;

    private static readonly UTF8Encoding s_strict = new(false, true);

    private readonly string m_path;
    private readonly FileKeeper m_keeper = new("The practice account", true);

    /// <summary>Copies for which the disk had no room. Nothing is written over their files before they are made.</summary>
    private readonly Dictionary<string, string> m_missingCopies = [];

    /// <summary>The file on the disk is worth keeping as the last good one.</summary>
    private bool m_isGood = true;

    private enum Condition
    {
        Good,
        Damaged,
        Missing,
        Refused,
        TooNew,
    }

    public AccountFile(string path)
    {
        m_path = path;
        var last = path + ".last";
        var (file, condition) = Load(path);
        if (condition is Condition.Refused or Condition.TooNew)
        {
            Fate = condition == Condition.TooNew ? AccountLoadResult.TooNew : AccountLoadResult.Refused;
            Log.Error($"{path} {(condition == Condition.TooNew ? "is from a newer game" : "can't be read")} and is left alone: nothing is kept");
            if (condition == Condition.Refused)
                Content = Load(last).Content ?? [];
            return;
        }
        if (condition == Condition.Good)
        {
            Content = file!;
            return;
        }
        m_isGood = false;
        var (copy, copysCondition) = Load(last);
        if (copysCondition == Condition.Good)
        {
            Fate = AccountLoadResult.LastCopy;
            Content = copy!;
            Log.Warning($"The last good account is taken in place of {Path.GetFileName(path)}");
        }
        else if (condition == Condition.Damaged || copysCondition == Condition.Damaged)
        {
            Content = Merge(ReadPieces(path), ReadPieces(last));
            Fate = Content.Count > 0 ? AccountLoadResult.Salvaged : AccountLoadResult.Lost;
        }
        else if (copysCondition is Condition.Refused or Condition.TooNew)
        {
            Fate = copysCondition == Condition.TooNew ? AccountLoadResult.TooNew : AccountLoadResult.Refused;
        }
        else if (Directory.Exists(ReplaysOf(path)))
        {
            Fate = AccountLoadResult.Lost;
        }
    }

    public AccountLoadResult Fate { get; private set; }

    public JsonObject Content { get; } = [];

    /// <summary>Films lie beside the account that they belong to.</summary>
    public static string ReplaysOf(string path) => path + ".replays";

    private (JsonObject? Content, Condition Condition) Load(string path)
    {
        try
        {
            // A broken byte within a name would else be found only when somebody asks for it, and the part of that name be made anew.
            var text = s_strict.GetString(ReadAll(path));
            var content = JsonNode.Parse(text, null, new JsonDocumentOptions { AllowDuplicateProperties = false })?.AsObject() ?? throw new JsonException("it is empty");
            if (SealedJson.IsDamaged(text))
                throw new JsonException("its check value is another");
            content.Remove(SealedJson.CheckName);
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
            return (null, Condition.Refused);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            Log.Error($"{Path.GetFileName(path)} is damaged and is kept as {KeepCopy(path)}: {Shorten(e.Message)}");
            return (null, Condition.Damaged);
        }
    }

    /// <summary>It may quote the rest of the file.</summary>
    private static string Shorten(string text) => text.Length > 160 ? text[..160] + "…" : text;

    /// <summary>A scanner may hold the file for a moment.</summary>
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

    /// <summary>All that is whole in a damaged file.</summary>
    private static JsonObject ReadPieces(string path)
    {
        try
        {
            var found = JsonSalvage.Read(File.ReadAllText(path));
            found.Remove(SealedJson.CheckName);
            found.Remove(VersionName);
            return found;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return [];
        }
    }

    /// <summary>What one file lacks, the older one may have.</summary>
    private static JsonObject Merge(JsonObject file, JsonObject older)
    {
        foreach (var (name, value) in older.ToArray())
        {
            if (!file.TryGetPropertyValue(name, out var known))
                file[name] = value?.DeepClone();
            else if (known is JsonObject members && value is JsonObject others)
                Merge(members, others);
        }
        return file;
    }

    /// <summary>Keeps a damaged file as it is under a name of its own, since the next save writes over it.</summary>
    public string KeepCopy(string? path = null)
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
            Preferences.WriteWhole(copy, content);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            m_missingCopies[path] = copy;
        }
        return Path.GetFileName(copy);
    }

    /// <summary>False if it couldn't be written; whoever calls it does so again.</summary>
    /// <param name="content">An object with something in it.</param>
    public bool Write(string content)
    {
        if (Fate is AccountLoadResult.Refused or AccountLoadResult.TooNew)
            return true;
        return m_keeper.Try(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(m_path))!);
            foreach (var (damaged, copy) in m_missingCopies.ToArray())
            {
                if (File.Exists(damaged))
                    Preferences.WriteWhole(copy, File.ReadAllBytes(damaged));
                m_missingCopies.Remove(damaged);
            }
            var text = $"{{\n  \"{VersionName}\": {Version},{content[1..]}";
            // A damaged file must not take the place of the last good one.
            Preferences.WriteWhole(m_path, Encoding.UTF8.GetBytes(SealedJson.Seal(text)), m_isGood);
            m_isGood = true;
        });
    }

    /// <summary>The file makes room for a new game, and is kept beside it.</summary>
    public void SetAside()
    {
        if (Fate is AccountLoadResult.Refused or AccountLoadResult.TooNew || !File.Exists(m_path))
            return;
        // In this order: a copy that is left alone would take the place of the missing file.
        File.Delete(m_path + ".last");
        File.Move(m_path, m_path + ".old", true);
    }
}
