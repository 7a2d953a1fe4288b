using System.Numerics;

namespace Zorth.Engine;

/// <summary>Turns a row of points into a band that faces the eye.</summary>
internal static class Ribbons
{
    private static readonly List<(Vector3 At, float Width, Colour Colour, float Along)> s_points = [];
    private static Vertex[] s_corners = new Vertex[256];

    public static void Begin() => s_points.Clear();

    public static void Add(Vector3 at, float width, Colour colour, float along) => s_points.Add((at, width, colour, along));

    public static void Paint(in DrawView view, Material material, ShaderValues? values, Texture? texture, bool adds, bool lies = false)
    {
        var count = s_points.Count;
        if (count < 2)
            return;
        if (s_corners.Length < count * 4)
            s_corners = new Vertex[count * 8];
        Span<Vertex> last = stackalloc Vertex[2];
        var used = 0;
        for (var i = 0; i < count; i++)
        {
            var (at, width, colour, along) = s_points[i];
            var direction = s_points[Math.Min(i + 1, count - 1)].At - s_points[Math.Max(i - 1, 0)].At;
            var side = Vector3.Cross(direction, lies ? Vector3.UnitY : view.Eye - at);
            side = side.LengthSquared() > 1e-12f ? Vector3.Normalize(side) * (width / 2) : Vector3.Zero;
            var paint = colour.Premultiplied;
            if (adds)
                paint &= 0xFFFFFF;
            var (a, b) = (new Vertex(at - side, paint, new Vector2(along, 0)), new Vertex(at + side, paint, new Vector2(along, 1)));
            if (i > 0)
            {
                s_corners[used++] = last[0];
                s_corners[used++] = last[1];
                s_corners[used++] = b;
                s_corners[used++] = a;
            }
            (last[0], last[1]) = (a, b);
        }
        Painter.View = view.ViewProjection;
        Painter.Quads(s_corners.AsSpan(0, used), texture ?? Texture.White, material, values);
    }
}
