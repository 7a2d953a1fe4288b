using System.Security.Cryptography;
using System.Text;
using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>
/// Reads the data files: downloaded copies of what the server lists, each named by its hash, with an index from names to hashes; and
/// those that came with the game.
/// </summary>
public sealed class Assets
{
    private static readonly UTF8Encoding s_utf8 = new(false);

    private readonly string m_pathBase;
    private readonly OrderedDictionary<string, string> m_index = [];
    private readonly WriteErrorReporter m_keeper = new("A data file");

    /// <summary>Files that couldn't be written to the disk, by hash. They are used from here in this session.</summary>
    private readonly Dictionary<string, byte[]> m_unwritten = [];

    /// <summary>Called with each file that an update has brought.</summary>
    /// <param name="builtIn">Whether it is the copy that came with the game.</param>
    public delegate void AssetCallback(string name, string text, bool builtIn);

    /// <summary>Opens the downloaded files in a folder, or in the user's own. Missing or damaged ones are ignored.</summary>
    public Assets(string? pathBase = null)
    {
        m_pathBase = pathBase ?? System.IO.Path.Combine(UserFolder.Path, "data");
        if (!File.Exists(Index))
            return;
        try
        {
            foreach (var line in File.ReadAllText(Index).Split('\n', StringSplitOptions.RemoveEmptyEntries))
            {
                if (line.Split('\t') is [var name, var hash, ..] && AssetEntry.IsHash(hash) && IsValidFile(Path(hash), hash))
                    m_index[name] = hash;
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The index of the data files can't be read: {e.Message}");
        }
    }

    public string Index => Path("assets_index.txt");

    public string Path(string filename) => System.IO.Path.Combine(m_pathBase, filename);

    /// <summary>The hashes of the files by name, in the order of the server's list.</summary>
    public IReadOnlyDictionary<string, string> GetIndex() => m_index;

    /// <summary>The text of a file; null if there is none.</summary>
    /// <param name="useFallback">Use the copy that came with the game if there is no downloaded one.</param>
    /// <param name="useClientData">Use only the copy that came with the game.</param>
    public string? GetData(string name, bool useFallback, bool useClientData)
    {
        if (!useClientData)
        {
            if (m_index.TryGetValue(name, out var hash))
            {
                if (m_unwritten.TryGetValue(hash, out var kept))
                    return Decode(kept);
                try
                {
                    return File.ReadAllText(Path(hash));
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    Log.Error($"Failed to load file \"{name}\" while found from index");
                    Log.Error(e.Message);
                }
            }
            if (!useFallback)
            {
                Log.Error("Failed to load file: " + name);
                return null;
            }
        }
        if (ReadBuiltIn(name) is { Length: > 0 } bytes)
            return Decode(bytes);
        Log.Warning("Failed to load from Resources: " + name);
        Log.Error("Failed to load file: " + name);
        return null;
    }

    /// <summary>The bytes of a table or text file that came with the game.</summary>
    public static byte[]? ReadBuiltIn(string name) => Content.ReadBytes($"tables/{name}.csv") ?? Content.ReadBytes($"texts/{name}.csv");

    /// <summary>The names of all tables and text files that came with the game.</summary>
    public static IEnumerable<string> GetBuiltInNames() =>
        from folder in (string[])["tables", "texts"]
        let path = System.IO.Path.Combine(Content.Root, folder)
        where Directory.Exists(path)
        from file in Directory.EnumerateFiles(path, "*.csv").Order(StringComparer.Ordinal)
        select System.IO.Path.GetFileNameWithoutExtension(file);

    private static string Decode(byte[] bytes)
    {
        var text = s_utf8.GetString(bytes);
        return text.StartsWith('\ufeff') ? text[1..] : text;
    }

    /// <summary>Downloads the files on the server's list that are missing here, and deletes those that are no longer on it. To be stepped once a frame; it yields only null.</summary>
    public System.Collections.IEnumerator UpdateAndDownloadAll(AssetEntry[] index, AssetCallback? callback)
    {
        foreach (var entry in index.Where(entry => !entry.IsSafe))
            Log.Error($"The server's list names a data file that is refused: \"{entry.Name}\"");
        index = Array.FindAll(index, entry => entry.IsSafe);

        var needed = index.Where(entry => !IsValidFile(Path(entry.Hash), entry.Hash)).ToList();
        for (var i = needed.Count - 1; i >= 0; i--)
        {
            var entry = needed[i];
            if (ReadBuiltIn(entry.Name) is not { } bytes || !TestHash(bytes, 0, bytes.Length, entry.Hash))
                continue;
            needed.RemoveAt(i);
            callback?.Invoke(entry.Name, Decode(bytes), true);
            Save(entry.Hash, bytes);
            yield return null;
        }

        var download = Downloader.DownloadMultiRequest([.. needed], (entry, text) =>
        {
            callback?.Invoke(entry.Name, text, false);
            Save(entry.Hash, s_utf8.GetBytes(text));
        });
        while (download.MoveNext())
            yield return null;

        m_index.Clear();
        foreach (var entry in index)
            m_index[entry.Name] = entry.Hash;
        var lines = new StringBuilder();
        foreach (var (name, hash) in m_index)
            lines.Append(name).Append('\t').Append(hash).Append('\n');
        // The old files are deleted last: if the game ends before, the next start still has them.
        if (Save("assets_index.txt", s_utf8.GetBytes(lines.ToString())))
        {
            foreach (var file in Directory.EnumerateFiles(m_pathBase).Where(file => System.IO.Path.GetFileName(file) is var name && AssetEntry.IsHash(name) && !ContainsHash(index, name)).ToArray())
                File.Delete(file);
        }
        Log.Info("asset download done");
    }

    /// <summary>Writes a file to the folder. If that fails, it is kept in memory for this session.</summary>
    private bool Save(string filename, byte[] bytes)
    {
        var isWritten = m_keeper.Try(() =>
        {
            Directory.CreateDirectory(m_pathBase);
            AtomicFile.WriteCache(Path(filename), bytes);
        });
        if (!isWritten)
            m_unwritten[filename] = bytes;
        return isWritten;
    }

    public static bool TestHash(byte[] data, int offset, int count, string hash) =>
        Convert.ToHexStringLower(SHA1.HashData(data.AsSpan(offset, count))) == hash;

    public static bool IsValidFile(string path, string hash)
    {
        if (!File.Exists(path))
            return false;
        try
        {
            var bytes = File.ReadAllBytes(path);
            return TestHash(bytes, 0, bytes.Length, hash);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    public static bool ContainsHash(AssetEntry[] index, string hash) => Array.Exists(index, entry => entry.Hash == hash);
}
