/*
 * Converts between picture files and plain arrays with four bytes a pixel. Read multiplies the
 * colours by alpha after decoding, ToPng divides them again before encoding, and Save writes that
 * result to disk. The image library hands out native memory in both directions, so the bytes are
 * copied into a managed array before that memory is freed.
 */
using System.Text;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Reads PNG and JPEG files and writes PNG files. Works without a window.</summary>
public static unsafe class PictureFile
{
    static PictureFile() => Raylib.SetTraceLogLevel(TraceLogLevel.Warning);

    /// <summary>Decodes a file into premultiplied pixels, the top row first; null if it is no such file.</summary>
    public static DecodedPicture? Read(ReadOnlySpan<byte> file)
    {
        if (file.Length < 8)
            return null;
        // The decoder needs an extension, so the first two bytes decide which one it is given.
        var type = file[0] == 0x89 && file[1] == (byte)'P' ? ".png" : file[0] == 0xFF && file[1] == 0xD8 ? ".jpg" : null;
        if (type == null)
            return null;
        Raylib_cs.Image image;
        fixed (byte* data = file)
        fixed (byte* name = Encoding.ASCII.GetBytes(type + "\0"))
            image = Raylib.LoadImageFromMemory((sbyte*)name, data, file.Length);
        if (image.Data == null)
            return null;
        Raylib.ImageFormat(&image, PixelFormat.UncompressedR8G8B8A8);
        var pixels = new ReadOnlySpan<byte>(image.Data, image.Width * image.Height * 4).ToArray();
        Raylib.UnloadImage(image);
        for (var i = 0; i < pixels.Length; i += 4)
        {
            var alpha = pixels[i + 3];
            // Adding 127 rounds to the nearest: 200 at alpha 128 becomes (25600 + 127) / 255 =
            // 100.
            for (var c = 0; alpha < 255 && c < 3; c++)
                pixels[i + c] = (byte)((pixels[i + c] * alpha + 127) / 255);
        }
        return new DecodedPicture(image.Width, image.Height, pixels);
    }

    /// <summary>Encodes premultiplied pixels, the top row first, as a PNG file.</summary>
    public static byte[] ToPng(int width, int height, ReadOnlySpan<byte> pixels, bool opaque = false)
    {
        var straight = pixels[..(width * height * 4)].ToArray();
        for (var i = 0; i < straight.Length; i += 4)
        {
            var alpha = straight[i + 3];
            // Opaque output keeps the premultiplied colours, as if the picture lay on black.
            if (opaque)
                straight[i + 3] = 255;
            else if (alpha is > 0 and < 255)
            {
                // Undoes the multiplication with rounding: 100 at alpha 128 becomes (25500 + 64) /
                // 128 = 199. Alpha 0 never gets here, as it would divide by zero, and the limit of
                // 255 catches colours greater than their alpha.
                for (var c = 0; c < 3; c++)
                    straight[i + c] = (byte)Math.Min(255, (straight[i + c] * 255 + alpha / 2) / alpha);
            }
        }
        fixed (byte* data = straight)
        fixed (byte* name = ".png\0"u8)
        {
            var image = new Raylib_cs.Image { Data = data, Width = width, Height = height, Mipmaps = 1, Format = PixelFormat.UncompressedR8G8B8A8 };
            int size;
            var file = Raylib.ExportImageToMemory(image, (sbyte*)name, &size);
            if (file == null)
                throw new InvalidOperationException("The picture can't be written");
            var bytes = new ReadOnlySpan<byte>(file, size).ToArray();
            Raylib.MemFree(file);
            return bytes;
        }
    }

    public static void Save(string path, int width, int height, ReadOnlySpan<byte> pixels, bool opaque = false)
    {
        // GetFullPath gives a bare file name a folder too; without it CreateDirectory would get an
        // empty path and throw.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        File.WriteAllBytes(path, ToPng(width, height, pixels, opaque));
    }
}
