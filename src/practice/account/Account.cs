using System.Globalization;
using System.Reflection;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>When the game was played last, give or take some minutes; part of the account.</summary>
public sealed class LastPlayed
{
    public DateTimeOffset At;
}

/// <summary>
/// The player's state: a part for every feature, all in one file. A part is a plain class whose fields and properties are kept;
/// the feature asks for it with <see cref="Get"/> and changes it, the rest happens by itself.
/// </summary>
public sealed class Account
{
    /// <summary>Clocks are put right by this much every now and then.</summary>
    private static readonly TimeSpan s_slack = TimeSpan.FromMinutes(5);

    /// <summary>A broken byte within a name would else be found only when somebody asks for it, and the part of that name be made anew.</summary>
    private static readonly UTF8Encoding s_strict = new(false, true);

    private readonly string? m_path;
    private readonly JsonObject m_stored;
    private readonly Dictionary<Type, object> m_parts = [];
    private readonly FileKeeper m_keeper = new("The practice account", true);

    /// <summary>Copies for which the disk had no room. Nothing is written over their files before they are made.</summary>
    private readonly Dictionary<string, string> m_missingCopies = [];
    private string m_written;

    /// <summary>Without a path nothing is kept.</summary>
    public Account(string? path)
    {
        m_path = path;
        m_stored = path == null || !File.Exists(path) ? [] : Load(path) ?? Load(path + ".last") ?? ReadWhatIsText(path) ?? [];
        m_written = m_stored.ToJsonString(StoredPart.Json);
    }

    private JsonObject? Load(string path)
    {
        try
        {
            return JsonNode.Parse(s_strict.GetString(File.ReadAllBytes(path)))?.AsObject() ?? throw new JsonException("it is empty");
        }
        catch (FileNotFoundException)
        {
            return null;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or DecoderFallbackException)
        {
            Log.Error($"{Path.GetFileName(path)} can't be read and is kept as {KeepCopy(path)}; the last good account is taken: {e.Message}");
            return null;
        }
    }

    /// <summary>With no other account at hand, all but the broken letters; null if it is no account even so.</summary>
    private static JsonObject? ReadWhatIsText(string path)
    {
        try
        {
            return JsonNode.Parse(File.ReadAllText(path)) as JsonObject;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Keeps a damaged file as it is, since the next save writes over it.</summary>
    private string KeepCopy(string path)
    {
        var copy = path + ".damaged";
        for (var n = 2; File.Exists(copy); n++)
            copy = $"{path}.damaged-{n}";
        try
        {
            Preferences.WriteWhole(copy, File.ReadAllBytes(path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            m_missingCopies[path] = copy;
        }
        return Path.GetFileName(copy);
    }

    /// <summary>This feature's part; made anew on the first visit.</summary>
    public T Get<T>() where T : class, new()
    {
        if (!m_parts.TryGetValue(typeof(T), out var part))
            m_parts[typeof(T)] = part = Read(typeof(T)) ?? new T();
        return (T)part;
    }

    private object? Read(Type type)
    {
        var name = type.GetCustomAttribute<FormerlyAttribute>() is { } formerly && !m_stored.ContainsKey(type.Name) ? formerly.Name : type.Name;
        if (m_stored[name] is not { } stored)
            return null;
        m_stored.Remove(name);
        var lost = new List<string>();
        var part = StoredPart.Read(stored, type, lost);
        if (lost.Count > 0)
            Log.Error($"The practice account has {lost.Count} values that can't be read, the first at {lost[0]}. The old file is kept as {(KeepCopy(m_path!))}");
        return part;
    }

    /// <summary>Begins a new game; the old one is kept beside it.</summary>
    public void StartAnew()
    {
        Save();
        if (m_path != null && File.Exists(m_path))
        {
            File.Move(m_path, m_path + ".old", true);
            File.Delete(m_path + ".last");
        }
        m_parts.Clear();
        m_stored.Clear();
        m_written = "";
    }

    /// <summary>
    /// Notes that the game is played at this moment. Where the machine's clock was set back since, all moments of the account move back
    /// with it: what was to take another hour still does, instead of weeks.
    /// </summary>
    public void KeepTime(DateTimeOffset now)
    {
        var last = Get<LastPlayed>().At;
        if (now + s_slack < last)
        {
            Store();
            m_parts.Clear();
            // The world stays as old as it is.
            foreach (var (_, part) in m_stored.Where(part => part.Key != nameof(Beginning)).ToArray())
                Move(part, now - last);
        }
        if ((now - last).Duration() > s_slack)
            Get<LastPlayed>().At = now;
    }

    private static void Move(JsonNode? node, TimeSpan by)
    {
        switch (node)
        {
            case JsonObject members:
                foreach (var (_, value) in members.ToArray())
                    Move(value, by);
                break;
            case JsonArray elements:
                foreach (var value in elements.ToArray())
                    Move(value, by);
                break;
            // Never and always stay what they are.
            case JsonValue value when value.TryGetValue(out string? text)
                && DateTimeOffset.TryParseExact(text, "yyyy-MM-ddTHH:mm:ss.FFFFFFFzzz", CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
                && moment.Year is > 1000 and < 9000:
                value.ReplaceWith(moment + by);
                break;
        }
    }

    private void Store()
    {
        foreach (var (type, part) in m_parts)
            m_stored[type.Name] = JsonSerializer.SerializeToNode(part, type, StoredPart.Json);
    }

    /// <summary>Writes the file if anything has changed.</summary>
    public void Save()
    {
        if (m_path == null)
            return;
        Store();
        var text = m_stored.ToJsonString(StoredPart.Json);
        if (text == m_written)
            return;
        m_keeper.Try(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(m_path))!);
            foreach (var (damaged, copy) in m_missingCopies.ToArray())
            {
                if (File.Exists(damaged))
                    Preferences.WriteWhole(copy, File.ReadAllBytes(damaged));
                m_missingCopies.Remove(damaged);
            }
            Preferences.WriteWhole(m_path, Encoding.UTF8.GetBytes(text), true);
            m_written = text;
        });
    }
}
