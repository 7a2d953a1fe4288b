using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Zorth.Engine;

/// <summary>
/// Caches pictures of models in the user's folder, since rendering one takes a tenth of a second. When models or the engine change, new pictures are made; old ones
/// are deleted after a while.
/// </summary>
public static class ModelPictures
{
    private static readonly TimeSpan s_kept = TimeSpan.FromDays(14);
    private static readonly WriteErrorReporter s_keeper = new("A picture of a model");
    private static string? s_cleaned;

    /// <summary>Returns a picture from the cache, or makes it by <see cref="ModelPainter.Paint(ModelLibrary, string, int, string, Colour?, string?)"/>. Thread-safe.</summary>
    public static ModelPicture Get(ModelLibrary library, string model, int size, string colours = "", Colour? team = null, string? weapon = null)
    {
        var folder = Path.Combine(UserFolder.Path, "pictures", $"{library.Version}-{typeof(ModelPictures).Module.ModuleVersionId:N}"[..40]);
        var asked = Encoding.UTF8.GetBytes($"{model}|{size}|{colours}|{team?.ToHex()}|{weapon}");
        var file = Path.Combine(folder, Convert.ToHexString(SHA256.HashData(asked))[..32]);
        if (Read(file, size) is { } known)
            return known;
        var picture = ModelPainter.Paint(library, model, size, colours, team, weapon);
        Write(folder, file, picture);
        return picture;
    }

    /// <summary>Whether there is a model for the name of a sprite, such as "shooter skin=#3D78C9".</summary>
    internal static bool Has(string name) => ModelLibrary.Shared.Has(name.Split(' ')[0]);

    /// <summary>The pixels of a sprite with the picture of a model; null if the name is wrong.</summary>
    internal static byte[]? Paint(string name, int size)
    {
        var words = name.Split(' ', 2);
        try
        {
            return size is < ModelPainter.LeastSize or > ModelPainter.MostSize ? null
                : MemoryMarshal.AsBytes(Get(ModelLibrary.Shared, words[0], size, words.ElementAtOrDefault(1) ?? "").Pixels.AsSpan()).ToArray();
        }
        catch (RecipeException e)
        {
            Log.Error(e.Message);
            return null;
        }
    }

    private static ModelPicture? Read(string file, int size)
    {
        try
        {
            if (!File.Exists(file))
                return null;
            var pixels = new uint[size * size];
            using var stream = new ZLibStream(File.OpenRead(file), CompressionMode.Decompress);
            stream.ReadExactly(MemoryMarshal.AsBytes(pixels.AsSpan()));
            // The checksum is at the end of the file.
            return stream.ReadByte() < 0 ? new(size, pixels) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            return null;
        }
    }

    private static void Write(string folder, string file, ModelPicture picture) => s_keeper.Try(() =>
    {
        Directory.CreateDirectory(folder);
        var packed = new MemoryStream();
        using (var stream = new ZLibStream(packed, CompressionLevel.Fastest))
            stream.Write(MemoryMarshal.AsBytes(picture.Pixels.AsSpan()));
        AtomicFile.WriteCache(file, packed.ToArray());
        if (Interlocked.Exchange(ref s_cleaned, folder) != folder)
            Clean(folder);
    });

    private static void Clean(string current)
    {
        foreach (var folder in Directory.GetDirectories(Path.GetDirectoryName(current)!))
        {
            if (folder != current && Directory.GetLastWriteTimeUtc(folder) < TimeProvider.System.GetUtcNow() - s_kept)
                Directory.Delete(folder, true);
        }
    }
}
