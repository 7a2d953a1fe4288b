using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Zorth.Engine;

/// <summary>The pixels on which a sprite is drawn; premultiplied, with the top row first.</summary>
internal sealed class PixelPaper : IDisposable
{
    /// <summary>The size up to which the main thread keeps the memory for the next sprite, since allocating it takes time.</summary>
    private const int MaxKept = 1 << 16;

    private static Vector4[]? s_kept;

    private readonly int m_count;
    private readonly Vector2 m_origin;
    private readonly Vector4[] m_pixels;

    public PixelPaper(int width, int height, Vector2 origin, Vector2 scale, float each)
    {
        (Width, Height, m_count) = (width, height, width * height);
        (m_origin, Scale, Each) = (origin, scale, each);
        m_pixels = m_count <= MaxKept && MainThread.IsHere ? Interlocked.Exchange(ref s_kept, null) ?? new Vector4[MaxKept] : new Vector4[m_count];
        Array.Clear(m_pixels, 0, m_count);
    }

    /// <summary>Releases the memory for the next sprite; don't draw after this.</summary>
    public void Dispose()
    {
        if (m_pixels.Length == MaxKept && MainThread.IsHere)
            s_kept = m_pixels;
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>How many pixels a unit has, horizontally and vertically.</summary>
    public Vector2 Scale { get; }

    public float Each { get; }

    /// <summary>Converts a point from units to pixels.</summary>
    public Vector2 ToPixels(Vector2 point) => m_origin + point * Scale;

    /// <summary>Draws a colour over a pixel.</summary>
    public void Over(int x, int y, Colour colour, float cover)
    {
        ref var pixel = ref m_pixels[y * Width + x];
        pixel = Over(pixel, colour, cover);
    }

    public static Vector4 Over(Vector4 pixel, Colour colour, float cover)
    {
        if (cover <= 0.0005f)
            return pixel;
        var alpha = colour.A * Math.Min(1, cover);
        return new Vector4(colour.R * alpha, colour.G * alpha, colour.B * alpha, alpha) + pixel * (1 - alpha);
    }

    public void Over(int x, int y, Vector4 premultiplied)
    {
        ref var pixel = ref m_pixels[y * Width + x];
        pixel = premultiplied + pixel * (1 - premultiplied.W);
    }

    /// <summary>Draws a colour over a part of a row.</summary>
    public void Over(int from, int to, int y, Vector4 premultiplied)
    {
        var left = 1 - premultiplied.W;
        foreach (ref var pixel in m_pixels.AsSpan(y * Width + from, to - from))
            pixel = premultiplied + pixel * left;
    }

    /// <summary>Adds a colour to a pixel without covering it.</summary>
    public void Light(int x, int y, Colour colour, float cover)
    {
        var amount = colour.A * cover;
        m_pixels[y * Width + x] += new Vector4(colour.R * amount, colour.G * amount, colour.B * amount, 0);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public byte[] ToBytes()
    {
        const int together = 4;
        var bytes = new byte[m_count * 4];
        var i = 0;
        for (; i <= m_count - together; i += together)
            Vector128.Narrow(Vector128.Narrow(Whole(i), Whole(i + 1)), Vector128.Narrow(Whole(i + 2), Whole(i + 3))).CopyTo(bytes, i * 4);
        for (; i < m_count; i++)
        {
            for (var part = 0; part < 4; part++)
                bytes[i * 4 + part] = (byte)Whole(i)[part];
        }
        return bytes;
    }

    /// <summary>The four components of a pixel, from 0 to 255.</summary>
    private Vector128<uint> Whole(int i) => Vector128.ConvertToInt32((Vector4.Clamp(m_pixels[i], Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f)).AsVector128()).AsUInt32();
}
