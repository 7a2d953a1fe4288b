using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A texture of the water in front of the camera, seen from above, which is drawn in each frame. Its red is foam, green darkens the water and blue lightens it.
/// The water's shader gives the foam its pattern.
/// </summary>
public sealed class SeaFoam
{
    public const float Reach = 44;
    private const int Pixels = 512;

    /// <summary>The number of squares across and down for which it is known whether anything is drawn there.</summary>
    private const int Squares = 64;

    private static readonly List<ISeaMark> s_marks = [];

    private static readonly Lazy<Texture> s_wake = new(MakeWake);

    private readonly RenderTexture m_map = new(Pixels, Pixels) { Name = "foam" };
    private readonly Material m_shadow = new("plain") { TestsDepth = false, WritesDepth = false, Culling = Culling.None };
    private Vertex[] m_vertices = new Vertex[4096];
    private int m_count;
    private Matrix4x4 m_view;

    /// <summary>For each corner between squares, how many of those above and to the left contain something. So an area can be tested in constant time.</summary>
    private readonly int[] m_painted = new int[(Squares + 1) * (Squares + 1)];

    public static void Add(ISeaMark mark) => s_marks.Add(mark);

    public static void Remove(ISeaMark mark) => s_marks.Remove(mark);

    public Texture Map => m_map;

    public Vector2 Centre { get; private set; }

    internal Vector2 Eye { get; private set; }

    internal void Paint(Vector2 eye, Vector2 ahead)
    {
        Eye = eye;
        // Moved by whole pixels only, so that the foam doesn't flicker when the camera moves.
        var pixel = Reach / Pixels;
        var centre = eye + ahead * (Reach * 0.42f);
        Centre = new Vector2(MathF.Round(centre.X / pixel), MathF.Round(centre.Y / pixel)) * pixel;
        if (!Gpu.IsReady)
            return;
        Array.Clear(m_painted);
        var map = new Rect(Centre - new Vector2(Reach / 2), new Vector2(Reach));
        var half = Reach / 2;
        m_view = new Matrix4x4(1 / half, 0, 0, 0, 0, 0, 0, 0, 0, 1 / half, 0, 0, -Centre.X / half, -Centre.Y / half, 0, 1);
        Gpu.UseTarget(m_map.Framebuffer, Pixels, Pixels);
        Gpu.Clear(Colour.Clear, false);
        m_count = 0;
        foreach (var mark in s_marks)
        {
            if (mark.SeaArea.Overlaps(map))
                mark.PaintShadow(this);
        }
        foreach (var mark in s_marks)
        {
            if (mark.SeaArea.Overlaps(map))
                mark.PaintFoam(this);
        }
        for (var i = 0; i < m_count; i += 4)
        {
            var (a, b, c, d) = (m_vertices[i].Position, m_vertices[i + 1].Position, m_vertices[i + 2].Position, m_vertices[i + 3].Position);
            MarkPainted(Vector3.Min(Vector3.Min(a, b), Vector3.Min(c, d)), Vector3.Max(Vector3.Max(a, b), Vector3.Max(c, d)));
        }
        for (var row = Squares + 1; row < m_painted.Length; row += Squares + 1)
        {
            for (var i = row + 1; i <= row + Squares; i++)
                m_painted[i] += m_painted[i - 1] + m_painted[i - Squares - 1] - m_painted[i - Squares - 2];
        }
        Painter.View = m_view;
        Painter.DrawQuads(m_vertices.AsSpan(0, m_count), s_wake.Value);
    }

    private static int Square(float fromCentre) => (int)MathF.Floor((fromCentre / Reach + 0.5f) * Squares);

    /// <summary>The squares that an area touches; right and bottom are exclusive.</summary>
    private (int Left, int Top, int Right, int Bottom) SquaresOf(float minX, float minZ, float maxX, float maxZ) =>
        (Math.Max(Square(minX - Centre.X), 0), Math.Max(Square(minZ - Centre.Y), 0),
        Math.Min(Square(maxX - Centre.X) + 1, Squares), Math.Min(Square(maxZ - Centre.Y) + 1, Squares));

    /// <summary>Notes that something is drawn in an area.</summary>
    private void MarkPainted(Vector3 min, Vector3 max)
    {
        // Texture filtering spreads each pixel to its neighbours.
        const float pixel = Reach / Pixels;
        var (left, top, right, bottom) = SquaresOf(min.X - pixel, min.Z - pixel, max.X + pixel, max.Z + pixel);
        for (var row = top; row < bottom; row++)
        {
            for (var column = left; column < right; column++)
                m_painted[(row + 1) * (Squares + 1) + column + 1] = 1;
        }
    }

    /// <summary>Whether anything may be drawn in an area of the water.</summary>
    internal bool IsPainted(float minX, float minZ, float maxX, float maxZ)
    {
        var (left, top, right, bottom) = SquaresOf(minX, minZ, maxX, maxZ);
        return left < right && top < bottom && m_painted[bottom * (Squares + 1) + right] - m_painted[top * (Squares + 1) + right]
            - m_painted[bottom * (Squares + 1) + left] + m_painted[top * (Squares + 1) + left] > 0;
    }

    /// <summary>Draws the shadow of a mesh on the water. Overlapping parts don't make it darker.</summary>
    internal void DrawShadow(Mesh mesh, in Matrix4x4 world, float height, float strength = 1)
    {
        var sun = Light.ToSun;
        if (sun.Y < 0.1f)
            return;
        var flat = Matrix4x4.Identity with { M21 = -sun.X / sun.Y, M22 = 0, M23 = -sun.Z / sun.Y, M41 = height * sun.X / sun.Y, M43 = height * sun.Z / sun.Y };
        m_shadow.Set("_Color", new Colour(0, strength, 0));
        var variant = m_shadow.Use(m_view);
        Gpu.SetUniform(variant.World, world * flat);
        var area = mesh.Bounds.Transformed(world * flat);
        MarkPainted(area.Min, area.Max);
        mesh.Draw();
    }

    private void Add(Vector2 at, uint colour, Vector2 uv)
    {
        if (m_count == m_vertices.Length)
            Array.Resize(ref m_vertices, m_count * 2);
        m_vertices[m_count++] = new Vertex(new Vector3(at.X, 0, at.Y), colour, uv);
    }

    private static uint Ink(float foam, float dark, float light) => new Colour(foam, dark, light).Premultiplied & 0xFFFFFF;

    // The texture of wakes has plain colour in its last column.
    private static readonly Vector2 s_plain = new(0.98f, 0.5f);

    /// <summary>Draws a filled shape around a middle point.</summary>
    internal void DrawShape(Vector2 middle, ReadOnlySpan<Vector2> outline, float foam, float light = 0)
    {
        var ink = Ink(foam, 0, light);
        for (var i = 0; i < outline.Length; i += 2)
        {
            Add(middle, ink, s_plain);
            Add(outline[i], ink, s_plain);
            Add(outline[(i + 1) % outline.Length], ink, s_plain);
            Add(outline[Math.Min(i + 2, outline.Length) % outline.Length], ink, s_plain);
        }
    }

    /// <summary>Draws a section of a wake between two cross-lines, each given by its left and right end. Age goes from 0 at the ship to 1.</summary>
    public void DrawWake(Vector2 left, Vector2 right, float age, float strength, Vector2 nextLeft, Vector2 nextRight, float nextAge, float nextStrength)
    {
        var (a, b) = (Ink(strength, 0, strength * 0.55f), Ink(nextStrength, 0, nextStrength * 0.55f));
        Add(left, a, new Vector2(0, age));
        Add(nextLeft, b, new Vector2(0, nextAge));
        Add(nextRight, b, new Vector2(0.95f, nextAge));
        Add(right, a, new Vector2(0.95f, age));
    }

    /// <summary>Draws a ring of foam.</summary>
    internal void DrawRing(Vector2 middle, float radius, float width, float foam)
    {
        const int pieces = 20;
        var (strong, none) = (Ink(foam, 0, foam * 0.3f), Ink(0, 0, 0));
        for (var i = 0; i < pieces; i++)
        {
            var a = new Vector2(MathF.Sin(i * MathF.Tau / pieces), MathF.Cos(i * MathF.Tau / pieces));
            var b = new Vector2(MathF.Sin((i + 1) * MathF.Tau / pieces), MathF.Cos((i + 1) * MathF.Tau / pieces));
            for (var side = -1; side <= 1; side += 2)
            {
                var edge = Math.Max(0, radius + side * width);
                Add(middle + a * radius, strong, s_plain);
                Add(middle + a * edge, none, s_plain);
                Add(middle + b * edge, none, s_plain);
                Add(middle + b * radius, strong, s_plain);
            }
        }
    }

    /// <summary>Paints the texture of wakes, across the ship's course: bow waves at four fifths of each half and foam in the middle, both fading with age.</summary>
    private static Texture MakeWake()
    {
        const int width = 128, height = 64;
        var pixels = new byte[width * height * 4];
        for (var y = 0; y < height; y++)
        {
            var age = y / (height - 1f);
            for (var x = 0; x < width; x++)
            {
                var side = MathF.Abs(x / (width * 0.95f) * 2 - 1);
                var bow = MathF.Max(0, 1 - MathF.Abs(side - 0.80f) / (0.17f + 0.03f * age)) * MathF.Pow(1 - age, 0.8f) * 0.70f;
                var churned = Math.Clamp((0.42f - side) / 0.22f, 0, 1) * MathF.Pow(1 - age, 1.1f) * 0.66f;
                var value = x >= width - 5 ? 1 : Math.Clamp(bow + churned, 0, 1);
                pixels.AsSpan((y * width + x) * 4, 4).Fill((byte)(value * 255));
            }
        }
        return new Texture(width, height, pixels) { Name = "wake" };
    }
}
