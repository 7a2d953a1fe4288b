using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>
/// Draws the program's icon, src/game/gullwake.ico, from the sprite "startup/icon". Run it again after a change to that sprite or its ship:
/// <code>./play --scenes --icon</code>
/// </summary>
internal static class ProgramIcon
{
    /// <summary>All sizes are parts of this one.</summary>
    private const int Drawn = 768;

    private static readonly int[] s_sizes = [16, 24, 32, 48, 64, 128, 256];

    public static void Draw()
    {
        var pixels = Sprite.Load("startup/icon")!.Paint(Drawn, Drawn);
        File.WriteAllBytes(Path.Combine(Content.Root, "../src/game/gullwake.ico"), IconFile.Make([.. s_sizes.Select(size => (size, PictureFile.ToPng(size, size, Shrink(pixels, size))))]));
    }

    /// <summary>Makes a pixel of the average of many. Drawn in its own size, a small ship would be mostly outline.</summary>
    private static byte[] Shrink(byte[] pixels, int size)
    {
        var small = new byte[size * size * 4];
        var each = Drawn / size;
        for (var i = 0; i < small.Length; i++)
        {
            var (x, y, part) = (i / 4 % size * each, i / 4 / size * each, i % 4);
            var sum = 0;
            for (var at = 0; at < each * each; at++)
                sum += pixels[((y + at / each) * Drawn + x + at % each) * 4 + part];
            small[i] = (byte)(sum / (each * each));
        }
        return small;
    }
}
