using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;

namespace Zorth.Engine;

/// <summary>The game's fonts, which are part of the program, and the fonts of the system for characters that they lack.</summary>
public static class Fonts
{
    private static readonly Lock s_lock = new();
    private static readonly FontFile?[] s_own = new FontFile?[7];
    private static Dictionary<string, byte[]>? s_inter;

    public static FontFile Get(FontWeight weight)
    {
        lock (s_lock)
            return s_own[(int)weight] ??= Load(weight);
    }

    private static byte[] Resource(string name)
    {
        using var stream = typeof(Fonts).Assembly.GetManifestResourceStream(name) ?? throw new InvalidOperationException($"The program lacks {name}");
        var data = new byte[stream.Length];
        stream.ReadExactly(data);
        return data;
    }

    private static FontFile Load(FontWeight weight)
    {
        if (weight == FontWeight.Icons)
            return new FontFile(Resource("fonts/icons.ttf"), "icons");
        s_inter ??= ReadPacked(Resource("fonts/inter.dll"));
        return new FontFile(s_inter[$"Inter-{weight}.ttf"], weight.ToString());
    }

    /// <summary>
    /// Reads the font files from a resource of the font package's assembly, which is never executed. The resource begins with the length of the index, a version and
    /// the number of files, then the name, position and size of each; the files follow the index.
    /// </summary>
    private static Dictionary<string, byte[]> ReadPacked(byte[] assembly)
    {
        using var portable = new PEReader(new MemoryStream(assembly));
        var resources = portable.GetSectionData(portable.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress);
        var metadata = portable.GetMetadataReader();
        var entry = metadata.ManifestResources.Select(metadata.GetManifestResource).First(r => metadata.GetString(r.Name) == "!AvaloniaResources");
        var reader = resources.GetReader((int)entry.Offset, resources.Length - (int)entry.Offset);
        var data = new BinaryReader(new MemoryStream(reader.ReadBytes(reader.ReadInt32())), Encoding.UTF8);
        var index = data.ReadInt32();
        data.ReadInt32();
        var files = new Dictionary<string, byte[]>(StringComparer.Ordinal);
        for (var left = data.ReadInt32(); left > 0; left--)
        {
            var name = data.ReadString();
            var (at, size) = (data.ReadInt32(), data.ReadInt32());
            var next = data.BaseStream.Position;
            data.BaseStream.Position = 4 + index + at;
            files[name[(name.LastIndexOf('/') + 1)..]] = data.ReadBytes(size);
            data.BaseStream.Position = next;
        }
        return files;
    }

    /// <summary>Finds a font that has a character, first the one with this weight. If none has it, returns glyph 0 of that font, an empty box.</summary>
    internal static (FontFile Font, int Glyph) Find(int character, FontWeight weight)
    {
        var font = Get(weight);
        var glyph = font.Glyph(character);
        if (glyph != 0 || character < 32)
            return (font, glyph);
        // Characters of the private use area are symbols.
        if (character is >= 0xE000 and < 0xF900 && Get(FontWeight.Icons) is var icons && icons.Glyph(character) is > 0 and var symbol)
            return (icons, symbol);
        return SystemFonts.Find(character) ?? (font, 0);
    }
}
