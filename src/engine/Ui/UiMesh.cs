using System.Numerics;

namespace Zorth.Engine;

/// <summary>The shapes of a graphic in its own coordinates: rectangles and other quads, with four vertices each, in order around the quad.</summary>
public sealed class UiMesh
{
    private Vertex[] m_corners = new Vertex[64];

    public int Count { get; private set; }

    /// <summary>How many pixels a unit has on the screen, for sprites that are drawn at exactly that size.</summary>
    public float Scale { get; internal set; } = 1;

    public Span<Vertex> Corners => m_corners.AsSpan(0, Count);

    public void Clear() => Count = 0;

    internal Span<Vertex> Add(int corners)
    {
        if (Count + corners > m_corners.Length)
            Array.Resize(ref m_corners, Math.Max(Count + corners, m_corners.Length * 2));
        Count += corners;
        return m_corners.AsSpan(Count - corners, corners);
    }

    /// <summary>Adds a rectangle with a part of the texture, given from its upper left corner.</summary>
    public void AddQuad(Rect place, Rect part, Colour colour) => AddQuad(place, part, colour.Premultiplied);

    internal void AddQuad(in Rect place, in Rect part, uint colour)
    {
        var to = Add(4);
        var (min, max) = (place.Min, place.Max);
        to[0] = new Vertex(min, colour, new Vector2(part.Min.X, part.Max.Y));
        to[1] = new Vertex(new Vector2(min.X, max.Y), colour, part.Min);
        to[2] = new Vertex(max, colour, new Vector2(part.Max.X, part.Min.Y));
        to[3] = new Vertex(new Vector2(max.X, min.Y), colour, part.Max);
    }

    /// <summary>Adds a rectangle with a colour gradient from top to bottom.</summary>
    public void AddRectangle(Rect place, Colour top, Colour bottom)
    {
        var at = Count;
        AddQuad(place, UiAtlas.Plain, top.Premultiplied);
        m_corners[at].Colour = m_corners[at + 3].Colour = bottom.Premultiplied;
    }

    public void AddRectangle(Rect place, Colour colour) => AddQuad(place, UiAtlas.Plain, colour.Premultiplied);

    /// <summary>Adds a quad in one colour. For a triangle use one vertex twice.</summary>
    public void AddShape(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Colour colour)
    {
        var to = Add(4);
        var (paint, uv) = (colour.Premultiplied, UiAtlas.Plain.Centre);
        to[0] = new Vertex(a, paint, uv);
        to[1] = new Vertex(b, paint, uv);
        to[2] = new Vertex(c, paint, uv);
        to[3] = new Vertex(d, paint, uv);
    }

    /// <summary>Adds a line.</summary>
    public void AddLine(Vector2 from, Vector2 to, float width, Colour colour)
    {
        var along = to - from;
        if (along == Vector2.Zero)
            return;
        var side = Vector2.Normalize(new Vector2(-along.Y, along.X)) * width / 2;
        AddShape(from - side, from + side, to + side, to - side, colour);
    }

    /// <summary>Cuts the shapes at a line and keeps the inner side, where Dot(inwards, point - on) isn't negative.</summary>
    internal void CutAt(Vector2 on, Vector2 inwards, int from = 0)
    {
        Span<Vertex> polygon = stackalloc Vertex[4], kept = stackalloc Vertex[8];
        var end = Count;
        var write = from;
        var spill = 0;
        for (var quad = from; quad < end; quad += 4)
        {
            m_corners.AsSpan(quad, 4).CopyTo(polygon);
            var count = Clip(polygon, kept, on, inwards);
            if (count < 3)
                continue;
            Fan(kept[..count], ref write, quad + 4, ref spill, end);
        }
        // Some quads became two: the second ones were added at the end.
        if (spill > 0)
        {
            Array.Copy(m_corners, end, m_corners, write, spill);
            write += spill;
        }
        Count = write;
    }

    private void Fan(ReadOnlySpan<Vertex> polygon, ref int write, int free, ref int spill, int end)
    {
        for (var i = 1; i < polygon.Length - 1; i += 2)
        {
            int at;
            if (write + 4 <= free)
            {
                at = write;
                write += 4;
            }
            else
            {
                at = end + spill;
                spill += 4;
                if (at + 4 > m_corners.Length)
                    Array.Resize(ref m_corners, m_corners.Length * 2);
            }
            m_corners[at] = polygon[0];
            m_corners[at + 1] = polygon[i];
            m_corners[at + 2] = polygon[i + 1];
            m_corners[at + 3] = polygon[Math.Min(i + 2, polygon.Length - 1)];
        }
    }

    /// <summary>Cuts a polygon at a line and returns how many vertices are left. The buffer for the result needs room for one vertex more than the polygon has.</summary>
    internal static int Clip(ReadOnlySpan<Vertex> polygon, Span<Vertex> kept, Vector2 on, Vector2 inwards)
    {
        var count = 0;
        for (var i = 0; i < polygon.Length; i++)
        {
            var (a, b) = (polygon[i], polygon[(i + 1) % polygon.Length]);
            var da = Vector2.Dot(inwards, new Vector2(a.Position.X, a.Position.Y) - on);
            var db = Vector2.Dot(inwards, new Vector2(b.Position.X, b.Position.Y) - on);
            if (da >= 0)
                kept[count++] = a;
            if (da >= 0 == db >= 0)
                continue;
            kept[count++] = Between(a, b, da / (da - db));
        }
        return count;
    }

    private static Vertex Between(in Vertex a, in Vertex b, float t) =>
        new(Vector3.Lerp(a.Position, b.Position, t), Mix(a.Colour, b.Colour, t), Vector2.Lerp(a.Uv, b.Uv, t));

    internal static uint Mix(uint a, uint b, float t)
    {
        if (a == b)
            return a;
        var mixed = 0u;
        for (var shift = 0; shift < 32; shift += 8)
        {
            float from = a >> shift & 255, to = b >> shift & 255;
            mixed |= (uint)(from + (to - from) * t + 0.5f) << shift;
        }
        return mixed;
    }

    /// <summary>Multiplies a premultiplied colour with an opacity.</summary>
    internal static uint Fade(uint colour, float opacity)
    {
        var f = (uint)(Math.Clamp(opacity, 0, 1) * 256);
        return (colour & 0xFF00FF) * f >> 8 & 0xFF00FF | (colour >> 8 & 0xFF00FF) * f & 0xFF00FF00;
    }
}
