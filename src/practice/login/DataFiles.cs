using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Zorth.Practice;

/// <summary>Serves the tables and texts of the content folder to clients, by their file names without extension.</summary>
public sealed class DataFiles
{
    /// <summary>The beginning of the files' URL paths.</summary>
    public const string Folder = "/files/";

    private readonly Dictionary<string, DataFile> m_files;

    public DataFiles(string contentFolder)
    {
        m_files = new[] { "tables", "texts" }
            .Select(folder => Path.Combine(contentFolder, folder))
            .Where(Directory.Exists)
            .SelectMany(folder => Directory.GetFiles(folder, "*.csv"))
            .Select(Read)
            .OrderBy(file => file.Name, StringComparer.Ordinal)
            .ToDictionary(file => file.Name);
    }

    public IReadOnlyCollection<DataFile> All => m_files.Values;

    private static DataFile Read(string path)
    {
        var bytes = File.ReadAllBytes(path);
        return new DataFile(Path.GetFileNameWithoutExtension(path), Convert.ToHexStringLower(SHA1.HashData(bytes)), bytes);
    }

    /// <summary>Gets the text of a file, or null if there is none.</summary>
    public string? GetText(string name) => m_files.TryGetValue(name, out var file) ? Encoding.UTF8.GetString(file.Bytes) : null;

    /// <summary>Answers a download with HTTP status and body: the file itself or, for several names, each file after its length in four bytes. A name that comes twice is refused.</summary>
    /// <param name="path">The URL's path: <see cref="Folder"/>, then the names, separated by slashes.</param>
    public (int Status, byte[] Body) Answer(string path)
    {
        var names = path[Folder.Length..].Split('/').Select(Uri.UnescapeDataString).ToArray();
        if (!names.All(m_files.ContainsKey) || names.Distinct().Count() < names.Length)
            return (404, []);
        if (names.Length == 1)
            return (200, m_files[names[0]].Bytes);
        var body = new MemoryStream();
        Span<byte> length = stackalloc byte[4];
        foreach (var name in names)
        {
            BinaryPrimitives.WriteInt32LittleEndian(length, m_files[name].Bytes.Length);
            body.Write(length);
            body.Write(m_files[name].Bytes);
        }
        return (200, body.ToArray());
    }
}
