using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>Loads files of the content folder as objects. Each is read once and then shared.</summary>
public static class Content
{
    private static readonly XmlReaderSettings s_xml = new() { DtdProcessing = DtdProcessing.Prohibit, IgnoreComments = true, IgnoreWhitespace = true };
    private static readonly Lock s_lock = new();
    private static readonly Dictionary<Type, (string Folder, Func<string, object?> Read)> s_readers = [];
    private static readonly Dictionary<(Type Type, string Path), object?> s_loaded = [];

    /// <summary>The content folder: the nearest one at or above the program.</summary>
    public static string Root { get; set; } = FindRoot();

    /// <summary>Whether the folder is there: somebody may have carried the program away without it.</summary>
    public static bool IsThere => Directory.Exists(Path.Combine(Root, "sounds"));

    private static string FindRoot()
    {
        foreach (var start in (string[])[AppContext.BaseDirectory, Environment.CurrentDirectory])
        {
            for (var folder = new DirectoryInfo(start); folder != null; folder = folder.Parent)
            {
                var content = Path.Combine(folder.FullName, "content");
                if (Directory.Exists(Path.Combine(content, "sounds")))
                    return content;
            }
        }
        return Path.Combine(AppContext.BaseDirectory, "content");
    }

    /// <summary>Sets the function that reads objects of a type. It gets the path within <paramref name="folder"/> and returns null if there is no such file.</summary>
    public static void Register<T>(string folder, Func<string, T?> read) where T : class
    {
        lock (s_lock)
            s_readers[typeof(T)] = (folder, path => read(path));
    }

    public static bool CanLoad(Type type)
    {
        // Many types register their reader in their static constructor.
        System.Runtime.CompilerServices.RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        lock (s_lock)
            return s_readers.ContainsKey(type);
    }

    /// <summary>Returns the shared object for a path; null if the file is missing or can't be read.</summary>
    public static T? Load<T>(string path) where T : class => Load(typeof(T), path) as T;

    public static object? Load(Type type, string path)
    {
        if (string.IsNullOrEmpty(path) || !CanLoad(type))
            return null;
        Func<string, object?> read;
        lock (s_lock)
        {
            if (s_loaded.TryGetValue((type, path), out var known))
                return known;
            if (!s_readers.TryGetValue(type, out var reader))
                return null;
            read = reader.Read;
        }
        object? thing = null;
        if (IsInside(path))
        {
            try { thing = read(path); }
            catch (Exception e) { Log.Error($"{path}: {e.Message}"); }
        }
        lock (s_lock)
        {
            // If two threads have read it, both get the object of the first.
            if (s_loaded.TryGetValue((type, path), out var first) && first != null)
                return first;
            return s_loaded[(type, path)] = thing;
        }
    }

    /// <summary>Removes an object from the cache, so that its file is read again.</summary>
    public static void Unload<T>(string path)
    {
        lock (s_lock)
            s_loaded.Remove((typeof(T), path));
    }

    /// <summary>Whether a path stays within the content folder. Paths come from data, so others are refused.</summary>
    public static bool IsInside(string path)
    {
        if (path.Contains('\0') || path.Contains(':') || Path.IsPathRooted(path))
            return false;
        var root = Path.GetFullPath(Root) + Path.DirectorySeparatorChar;
        return Path.GetFullPath(Path.Combine(root, path)).StartsWith(root, StringComparison.Ordinal)
            && !path.Split('/', '\\').Contains("..");
    }

    /// <summary>The full path of a file in the content folder, or null if it isn't there or lies outside.</summary>
    public static string? FileAt(string folder, string path)
    {
        if (!IsInside(path))
            return null;
        var full = Path.Combine(Root, folder, path);
        return File.Exists(full) ? full : null;
    }

    public static byte[]? ReadBytes(string path) => FileAt("", path) is { } full ? File.ReadAllBytes(full) : null;

    public static string? ReadText(string path) => FileAt("", path) is { } full ? ReadTextFile(full) : null;

    /// <summary>Reads an XML file with its line numbers. The library's own loaders take a path for an address and decode what looks like "%20" in it.</summary>
    public static XElement ReadXmlFile(string fullPath)
    {
        using var file = File.OpenRead(fullPath);
        using var reader = XmlReader.Create(file, s_xml);
        return XDocument.Load(reader, LoadOptions.SetLineInfo).Root!;
    }

    /// <summary>Reads a text file and changes its line ends to "\n".</summary>
    public static string ReadTextFile(string fullPath) => File.ReadAllText(fullPath).Replace("\r\n", "\n");
}
