/*
 * Paints a picture of the sky on a background task and shows it on a ring that follows the camera.
 * Setting Light or enabling the renderer asks Picture for a task, which skies of the same kind
 * share by its name. Make then either unpacks the stored bytes or draws the picture and packs it
 * for later. Paint shows nothing until the task has succeeded, so a frame doesn't wait for the
 * painting; Finish is the way to wait. The shared pictures are held weakly, apart from the latest
 * one, and otherwise live as long as a sky uses them.
 */
using System.Collections.Concurrent;
using System.IO.Compression;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws the sky with its clouds, as a ring around the camera.</summary>
public sealed class Sky : Renderer
{
    private const int Width = 4096, Height = 768, Pieces = 48;
    private const float Lowest = -2, Highest = 48;

    // Only the picture in use is kept uncompressed. The others are kept compressed, since painting one takes much longer than decompressing it.
    private static readonly Dictionary<string, WeakReference<Task<Texture>>> s_pictures = [];
    private static readonly ConcurrentDictionary<string, byte[]> s_packed = new();
    /// <summary>
    /// A strong reference to the task asked for last. It keeps that picture alive while no sky
    /// holds it, such as between PaintAhead and the loading of the map.
    /// </summary>
    private static Task<Texture>? s_latest;

    [Bound] private string m_light = "day";
    private Mesh? m_mesh;
    private Material? m_material;
    private Task<Texture>? m_picture;

    /// <summary>The kind of sky: "day", "morning", "evening" or "grey".</summary>
    public string Light
    {
        get => m_light;
        set
        {
            m_light = value;
            m_picture = Picture(value);
        }
    }

    /// <summary>The colours of the sky at heights in degrees above the horizon.</summary>
    private static (float Up, string Colour)[] Colours(string light) => light switch
    {
        "morning" => [(0, "#FFE6C2"), (2, "#FFEDD9"), (5, "#DBEDF2"), (8, "#A5DCF9"), (14, "#6DBFF8"), (48, "#3C97DE")],
        "evening" => [(0, "#FFE0A0"), (2, "#FFC98C"), (5, "#F5A78E"), (9, "#D69BB2"), (15, "#9E97CC"), (48, "#4E74C2")],
        "grey" => [(0, "#DDE9EE"), (16, "#A9C4D4"), (48, "#7FA3BC")],
        _ => [(0, "#CCF0FC"), (5, "#A6DFFA"), (16, "#6BC2F5"), (48, "#2180DB")],
    };

    public override Bounds WorldBounds => Bounds.Everywhere;

    internal override bool IsStill => true;

    private protected override Material DefaultMaterial() =>
        m_material ??= new Material("sky") { Name = "sky", Queue = 1000, WritesDepth = false, Culling = Culling.None };

    protected internal override void OnEnable()
    {
        base.OnEnable();
        m_picture ??= Picture(m_light);
    }

    private static Task<Texture> Picture(string light)
    {
        // The lock covers both the search and the entry, so that two callers asking for the same
        // light get one task instead of painting twice. An entry whose task was collected is
        // replaced.
        lock (s_pictures)
        {
            if (!s_pictures.TryGetValue(light, out var known) || !known.TryGetTarget(out var picture))
                s_pictures[light] = new(picture = Task.Run(() => Make(light)));
            return s_latest = picture;
        }
    }

    /// <summary>Begins to paint the sky of a map that will be loaded soon.</summary>
    internal static void PaintAhead(string light) => Picture(light).ContinueWith(picture => picture.Result.UploadAhead(), TaskContinuationOptions.OnlyOnRanToCompletion);

    /// <summary>Waits until the sky has been painted, for pictures that must be complete.</summary>
    public void Finish() => (m_picture ??= Picture(m_light)).Wait();

    private static Mesh MakeRing()
    {
        var points = new List<Vector3>();
        var uvs = new List<Vector2>();
        var triangles = new List<int>();
        // Degrees above the horizon. The last ring almost closes the top.
        float[] heights = [Lowest, 12, 30, Highest, 89.9f];
        for (var i = 0; i <= Pieces; i++)
        {
            var turn = i * MathF.Tau / Pieces;
            for (var h = 0; h < heights.Length; h++)
            {
                var up = heights[h] * MathF.PI / 180;
                points.Add(new Vector3(MathF.Sin(turn) * MathF.Cos(up), MathF.Sin(up), MathF.Cos(turn) * MathF.Cos(up)));
                // The picture covers 180 degrees, so U runs to 2 and it is seen twice around. The
                // column at i = Pieces lies where the first one does, but needs its own points for
                // U = 2 instead of 0. V is 0 at the highest row; the minimum of 0.002 keeps points
                // at 48 degrees and above just inside the picture, as a repeating texture would
                // mix in the lowest row at the very edge.
                uvs.Add(new Vector2(i * 2f / Pieces, MathF.Max(0.002f, (Highest - heights[h]) / (Highest - Lowest))));
                if (i == Pieces || h == heights.Length - 1)
                    continue;
                var a = i * heights.Length + h;
                triangles.AddRange([a, a + 1, a + heights.Length, a + 1, a + heights.Length + 1, a + heights.Length]);
            }
        }
        return new Mesh { Name = "sky", Positions = [.. points], Uv = [.. uvs], Triangles = [.. triangles] };
    }

    internal override void Paint(in DrawView view)
    {
        if ((m_picture ??= Picture(m_light)) is not { IsCompletedSuccessfully: true } picture)
            return;
        m_mesh ??= MakeRing();
        Values.Set("_MainTex", picture.Result);
        var variant = Used.Use(view.ViewProjection, OwnValues);
        // Just within the far plane, so that the ring isn't clipped.
        var reach = (view.Camera?.Far ?? 1000) * 0.95f;
        // A full turn takes about 3142 seconds. The remainder is taken before the cast to float,
        // so that the motion stays smooth after a long time.
        var turn = (float)(GameTime.Time * 0.002 % Math.Tau);
        // The order matters: the ring is scaled and turned about its own middle, and only then
        // moved to the eye.
        Gpu.SetUniform(variant.World, Matrix4x4.CreateScale(reach) * Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(view.Eye));
        m_mesh.Draw();
    }

    private static Texture Make(string light)
    {
        var isPacked = s_packed.TryGetValue(light, out var packed);
        var pixels = isPacked ? Unpack(packed!) : Draw(light);
        // Packing runs on its own task, so that the texture needn't wait for it. Until the bytes
        // are stored, another call of Make for this light draws the picture again.
        if (!isPacked)
            Task.Run(() => s_packed[light] = Pack(pixels));
        return new Texture(Width, Height, pixels) { Name = "sky " + light, Repeat = true };
    }

    /// <summary>Compresses a picture. The pixels are stored as differences to the row above, which are mostly small and similar.</summary>
    private static byte[] Pack(byte[] pixels)
    {
        const int row = Width * 4;
        var changes = new byte[pixels.Length];
        // The first row is stored as it is. Differences wrap around at 256 and Unpack's additions
        // wrap back: 3 below 250 is stored as 9, and 250 + 9 gives 3 again.
        for (var i = 0; i < pixels.Length; i++)
            changes[i] = (byte)(pixels[i] - (i < row ? 0 : pixels[i - row]));
        var packed = new MemoryStream();
        // The stream must be closed before ToArray, since it writes its last bytes only then.
        using (var zip = new ZLibStream(packed, CompressionLevel.Fastest))
            zip.Write(changes);
        return packed.ToArray();
    }

    private static byte[] Unpack(byte[] packed)
    {
        const int row = Width * 4;
        var pixels = new byte[row * Height];
        using var zip = new ZLibStream(new MemoryStream(packed), CompressionMode.Decompress);
        zip.ReadExactly(pixels);
        // Goes from the top down, because each row needs the one above it already restored.
        for (var i = row; i < pixels.Length; i++)
            pixels[i] += pixels[i - row];
        return pixels;
    }

    private static byte[] Draw(string light)
    {
        var colours = Array.ConvertAll(Colours(light), c => new ColourKey(c.Up, Colour.Parse(c.Colour)));
        var low = colours[0].Colour;
        // A degree is 15.36 pixels high but about 22.76 wide, so Squash is 0.675.
        var paint = new PuffPainter(Width, Height) { Squash = Height / (Highest - Lowest) / (Width / 180f) };
        float Row(float degrees) => (Highest - degrees) / (Highest - Lowest) * Height;
        paint.FillRows(y =>
        {
            var colour = ColourKey.Sample(colours, Highest - y / Height * (Highest - Lowest));
            return new Vector3(colour.R, colour.G, colour.B);
        });
        paint.Tint = new Vector3(low.R, low.G, low.B);
        paint.Tinted = light switch { "day" => 0, "morning" => 0.18f, _ => 0.35f };
        // The fixed seed gives the same clouds each time. Adding or reordering calls to it changes
        // all clouds drawn afterwards.
        var random = new Random(42);
        const float degree = Width / 180f;
        void Cloud(float turn, float up, float half, float tall, int balls, float haze)
        {
            // The seed is drawn once, before the loop, so that the copies of a cloud at both edges
            // have the same shape. A cloud at 1 degree with a half width of 3 begins at pixel -46;
            // its copy at 4119 fills the part missing at the right edge.
            var (x, seed) = (turn * degree, random.Next());
            // Clouds that reach over one edge go on at the opposite one.
            for (var shift = -1; shift <= 1; shift++)
            {
                if (x + shift * Width + half * degree > -20 && x + shift * Width - half * degree < Width + 20)
                    paint.PaintCloud(new Vector2(x + shift * Width, Row(up)), half * degree, tall * Height / (Highest - Lowest), balls, new Random(seed), haze);
            }
        }
        // Low, hazy clouds along the horizon, 3 to 6 degrees apart, come first; the larger ones at
        // fixed places are painted after them.
        for (var turn = 0f; turn < 180; turn += 3 + 3 * random.NextSingle())
            Cloud(turn, 1.6f + 1.8f * random.NextSingle(), 2 + 3 * random.NextSingle(), 1.4f + 1.5f * random.NextSingle(), 14, 0.8f);
        foreach (var (turn, up, half, tall) in ((float, float, float, float)[])[(14, 6.5f, 9, 7), (34, 7.5f, 5, 4), (52, 5.5f, 7, 5), (76, 7, 11, 8), (93, 6, 4, 3.5f), (118, 5.8f, 8, 6),
            (146, 7, 10, 7.5f), (166, 6, 5, 4),
            (30, 24, 12, 6), (96, 27, 14, 7), (165, 23, 10, 5)])
            Cloud(turn, up, half, tall, 34, 0);
        return paint.ToBytes();
    }
}
