using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>
/// The player's state: a part for every feature, all in one file. A part is a plain class whose fields and properties are kept;
/// the feature asks for it with <see cref="Get"/> and changes it, the rest happens by itself.
/// </summary>
public sealed class Account
{
    private static readonly JsonSerializerOptions s_json = new() { IncludeFields = true, WriteIndented = true };

    private readonly string? m_path;
    private readonly JsonObject m_stored;
    private readonly Dictionary<Type, object> m_parts = [];
    private string m_written;

    /// <summary>Without a path nothing is kept.</summary>
    public Account(string? path)
    {
        m_path = path;
        m_stored = Load(path) ?? [];
        m_written = m_stored.ToJsonString(s_json);
    }

    private static JsonObject? Load(string? path)
    {
        if (path == null || !File.Exists(path))
            return null;
        try
        {
            return JsonNode.Parse(File.ReadAllBytes(path))?.AsObject();
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            File.Move(path, path + ".unreadable", true);
            Log.Error($"The practice account can't be read and begins anew; the old file is kept as {path}.unreadable ({e.Message})");
            return null;
        }
    }

    /// <summary>This feature's part; made anew on the first visit.</summary>
    public T Get<T>() where T : class, new()
    {
        if (m_parts.TryGetValue(typeof(T), out var part))
            return (T)part;
        T? stored = null;
        try
        {
            stored = m_stored[typeof(T).Name].Deserialize<T>(s_json);
        }
        catch (JsonException e)
        {
            Log.Error($"The practice account's {typeof(T).Name} can't be read and begins anew: {e.Message}");
        }
        stored ??= new T();
        m_parts[typeof(T)] = stored;
        return stored;
    }

    /// <summary>Begins a new game; the old one is kept beside it.</summary>
    public void StartAnew()
    {
        Save();
        if (m_path != null && File.Exists(m_path))
            File.Move(m_path, m_path + ".old", true);
        m_parts.Clear();
        m_stored.Clear();
        m_written = "";
    }

    /// <summary>Writes the file if anything has changed.</summary>
    public void Save()
    {
        if (m_path == null)
            return;
        foreach (var (type, part) in m_parts)
            m_stored[type.Name] = JsonSerializer.SerializeToNode(part, type, s_json);
        var text = m_stored.ToJsonString(s_json);
        if (text == m_written)
            return;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(m_path))!);
            File.WriteAllText(m_path + ".new", text);
            File.Move(m_path + ".new", m_path, true);
            m_written = text;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The practice account can't be written: {e.Message}");
        }
    }
}
