using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>
/// A texture with premultiplied pixels, whose first row is the top one (v = 0). It can be created and changed on any thread, also without a window,
/// and is uploaded to the graphics card when first used.
/// </summary>
public class Texture : IDisposable
{
    private static Texture? s_white, s_noise;

    private readonly Lock m_lock = new();
    private byte[]? m_pixels;
    private bool m_stale = true, m_mipmapsStale, m_styleStale;
    private bool m_smooth = true, m_repeat, m_mipmaps;
    private protected uint Id;

    public Texture(int width, int height, ReadOnlySpan<byte> pixels = default, PixelKind kind = PixelKind.Rgba)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        (Width, Height, Kind) = (width, height, kind);
        if (!pixels.IsEmpty)
            m_pixels = pixels[..(width * height * PixelSize)].ToArray();
    }

    private protected Texture(int width, int height)
    {
        (Width, Height) = (width, height);
        m_stale = false;
    }

    public string Name { get; set; } = "";

    public int Width { get; private protected set; }

    public int Height { get; private protected set; }

    public PixelKind Kind { get; }

    private int PixelSize => Kind == PixelKind.Grey ? 1 : 4;

    /// <summary>Whether it blends neighbouring pixels when enlarged.</summary>
    public bool Smooth
    {
        get => m_smooth;
        set { m_smooth = value; m_styleStale = true; }
    }

    /// <summary>Whether it repeats beyond its edges.</summary>
    public bool Repeat
    {
        get => m_repeat;
        set { m_repeat = value; m_styleStale = true; }
    }

    /// <summary>Whether it has smaller versions (mipmaps), so that it doesn't flicker when shown small.</summary>
    public bool Mipmaps
    {
        get => m_mipmaps;
        set { m_mipmaps = value; m_mipmapsStale = value; m_styleStale = true; }
    }

    /// <summary>Whether it uses the nearest mipmap instead of blending two, which takes half the time in software rendering.</summary>
    public bool UsesNearestMipmap { get; set; }

    /// <summary>Called once, when it is first used, to create pixels that take long to make.</summary>
    internal Action? FirstUse { get; set; }

    /// <summary>One white pixel.</summary>
    public static Texture White => s_white ??= new Texture(1, 1, [255, 255, 255, 255]) { Name = "white" };

    /// <summary>Makes a texture from the bytes of a PNG or JPEG file; null if it is no such file.</summary>
    public static Texture? FromFile(ReadOnlySpan<byte> file) =>
        PictureFile.Read(file) is { } picture ? new Texture(picture.Width, picture.Height, picture.Pixels) { Mipmaps = true } : null;

    /// <summary>Soft grey noise that can be tiled without seams.</summary>
    public static Texture Noise => s_noise ??= MakeNoise();

    private static Texture MakeNoise()
    {
        const int size = 128;
        var pixels = new byte[size * size * 4];
        for (var i = 0; i < size * size; i++)
        {
            var (x, y) = (i % size / (float)size, i / size / (float)size);
            var value = 0.5f + 0.4f * TilingNoise.Soft(x * 4, y * 4, 4, 31) + 0.2f * TilingNoise.Soft(x * 11, y * 11, 11, 32);
            pixels.AsSpan(i * 4, 4).Fill((byte)(Math.Clamp(value, 0, 1) * 255));
        }
        return new Texture(size, size, pixels) { Name = "noise", Repeat = true, Mipmaps = true };
    }

    public void Update(ReadOnlySpan<byte> pixels) => Update(0, 0, Width, Height, pixels);

    /// <summary>Replaces the pixels of a rectangle; x and y count from the top left corner.</summary>
    public unsafe void Update(int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        if (x < 0 || y < 0 || width <= 0 || height <= 0 || x + width > Width || y + height > Height)
            throw new ArgumentOutOfRangeException(nameof(x), $"{x},{y} {width} × {height} lies outside of {Width} × {Height}");
        var row = width * PixelSize;
        if (pixels.Length < row * height)
            throw new ArgumentException("There are too few pixels", nameof(pixels));
        lock (m_lock)
        {
            if (MainThread.IsHere && Gpu.IsReady && (Id == 0 ? m_pixels == null : !m_stale))
            {
                Gpu.ForgetBoundTexture();
                if (Id == 0)
                    LoadEmpty();
                fixed (byte* data = pixels)
                    Rlgl.UpdateTexture(Id, x, y, width, height, Format, data);
                m_mipmapsStale = m_mipmaps;
                if (m_pixels == null)
                    return;
            }
            else
            {
                m_stale = true;
                m_pixels ??= Read();
            }
            for (var i = 0; i < height; i++)
                pixels.Slice(i * row, row).CopyTo(m_pixels.AsSpan(((y + i) * Width + x) * PixelSize));
        }
    }

    private PixelFormat Format => Kind switch
    {
        PixelKind.Grey => PixelFormat.UncompressedGrayscale,
        PixelKind.Float => PixelFormat.UncompressedR32,
        _ => PixelFormat.UncompressedR8G8B8A8,
    };

    /// <summary>Returns the pixels, the top row first, from the graphics card if necessary.</summary>
    public unsafe byte[] Read()
    {
        lock (m_lock)
        {
            if (m_pixels != null)
                return [.. m_pixels];
            var size = Width * Height * PixelSize;
            if (Id == 0 || !Gpu.IsReady || !MainThread.IsHere)
                return new byte[size];
            Gpu.ForgetBoundTexture();
            var data = Rlgl.ReadTexturePixels(Id, Width, Height, Format);
            var pixels = new ReadOnlySpan<byte>(data, size).ToArray();
            Raylib.MemFree(data);
            return pixels;
        }
    }

    /// <summary>Uploads the texture before it is first used, so that no frame has to wait for that. Any thread may call it.</summary>
    public void UploadAhead() => MainThread.Post(() =>
    {
        if (Gpu.IsReady)
            Use();
    });

    /// <summary>Uploads the texture if necessary and returns its id.</summary>
    internal virtual unsafe uint Use()
    {
        if (!m_stale && !m_mipmapsStale && !m_styleStale)
            return Id;
        FirstUse?.Invoke();
        FirstUse = null;
        lock (m_lock)
        {
            Gpu.ForgetBoundTexture();
            if (m_stale && m_pixels == null)
            {
                LoadEmpty();
            }
            else if (m_stale)
            {
                fixed (byte* data = m_pixels)
                {
                    if (Id == 0)
                        Id = Rlgl.LoadTexture(data, Width, Height, Format, 1);
                    else
                        Rlgl.UpdateTexture(Id, 0, 0, Width, Height, Format, data);
                }
                m_pixels = null;
                m_styleStale = true;
                m_mipmapsStale = m_mipmaps;
            }
            m_stale = false;
            if (m_mipmapsStale)
            {
                int levels;
                Rlgl.GenTextureMipmaps(Id, Width, Height, Format, &levels);
                m_mipmapsStale = false;
            }
            if (m_styleStale)
            {
                // The numbers are constants of the graphics library: filters for shrinking and enlarging, then repetition across and down.
                Rlgl.TextureParameters(Id, 0x2801, m_mipmaps ? UsesNearestMipmap ? 0x2701 : 0x2703 : m_smooth ? 0x2601 : 0x2600);
                Rlgl.TextureParameters(Id, 0x2800, m_smooth ? 0x2601 : 0x2600);
                Rlgl.TextureParameters(Id, 0x2802, m_repeat ? 0x2901 : 0x812F);
                Rlgl.TextureParameters(Id, 0x2803, m_repeat ? 0x2901 : 0x812F);
                m_styleStale = false;
            }
        }
        return Id;
    }

    /// <summary>Creates an empty texture on the graphics card without a copy in memory, for very large textures that are filled piece by piece.</summary>
    private unsafe void LoadEmpty()
    {
        var nothing = NativeMemory.AllocZeroed((nuint)(Width * Height * PixelSize));
        Id = Rlgl.LoadTexture(nothing, Width, Height, Format, 1);
        NativeMemory.Free(nothing);
        (m_stale, m_styleStale, m_mipmapsStale) = (false, true, m_mipmaps);
    }

    public void Dispose()
    {
        Release();
        GC.SuppressFinalize(this);
    }

    ~Texture() => Release();

    private protected virtual void Release()
    {
        Gpu.Release(Gpu.Thing.Texture, Id);
        Id = 0;
    }
}
