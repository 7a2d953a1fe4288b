using System.Buffers.Binary;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Icon files (.ico), as Windows reads them from a program: the same picture in several sizes, each as PNG.</summary>
public static unsafe class IconFile
{
    private const int HeaderLength = 6, EntryLength = 16;

    /// <summary>Makes the file from square PNG pictures of up to 256 pixels.</summary>
    public static byte[] Make(IReadOnlyList<(int Size, byte[] Png)> pictures)
    {
        var file = new byte[HeaderLength + EntryLength * pictures.Count];
        BinaryPrimitives.WriteUInt16LittleEndian(file.AsSpan(2), 1);
        BinaryPrimitives.WriteUInt16LittleEndian(file.AsSpan(4), (ushort)pictures.Count);
        var offset = file.Length;
        for (var i = 0; i < pictures.Count; i++)
        {
            var entry = file.AsSpan(HeaderLength + EntryLength * i, EntryLength);
            // 256 is written as 0.
            entry[0] = entry[1] = (byte)pictures[i].Size;
            BinaryPrimitives.WriteUInt16LittleEndian(entry[4..], 1);
            BinaryPrimitives.WriteUInt16LittleEndian(entry[6..], 32);
            BinaryPrimitives.WriteInt32LittleEndian(entry[8..], pictures[i].Png.Length);
            BinaryPrimitives.WriteInt32LittleEndian(entry[12..], offset);
            offset += pictures[i].Png.Length;
        }
        return [.. file, .. pictures.SelectMany(picture => picture.Png)];
    }

    /// <summary>The PNG pictures in a file that <see cref="Make"/> has made.</summary>
    public static byte[][] Read(ReadOnlySpan<byte> file)
    {
        var pictures = new byte[BinaryPrimitives.ReadUInt16LittleEndian(file[4..])][];
        for (var i = 0; i < pictures.Length; i++)
        {
            var entry = file.Slice(HeaderLength + EntryLength * i, EntryLength);
            pictures[i] = file.Slice(BinaryPrimitives.ReadInt32LittleEndian(entry[12..]), BinaryPrimitives.ReadInt32LittleEndian(entry[8..])).ToArray();
        }
        return pictures;
    }

    /// <summary>Gives the open window this icon; the system takes the size that it needs. A Mac shows the program's icon alone.</summary>
    public static void ShowOnWindow(ReadOnlySpan<byte> file)
    {
        if (OperatingSystem.IsMacOS())
            return;
        var images = Array.ConvertAll(Read(file), png => Raylib.LoadImageFromMemory(".png", png));
        fixed (Raylib_cs.Image* first = images)
            Raylib.SetWindowIcons(first, images.Length);
        Array.ForEach(images, Raylib.UnloadImage);
    }
}
