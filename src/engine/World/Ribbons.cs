/*
 * Collects points in one static list and turns them into quads for QuadBatch. A caller runs Begin,
 * then Add for each point in order along the band, then Paint. The list is shared, so one ribbon
 * must be painted before the next begins.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws a row of points as a band that faces the camera.</summary>
internal static class Ribbons
{
    private static readonly List<(Vector3 At, float Width, Colour Colour, float Along)> s_points = [];

    public static void Begin() => s_points.Clear();

    public static void Add(Vector3 at, float width, Colour colour, float along) => s_points.Add((at, width, colour, along));

    /// <param name="soft">Whether it fades towards its sides; only without a texture.</param>
    public static void Paint(in DrawView view, Material material, ShaderValues? values, Texture? texture, bool soft, bool isAdditive, bool isFlat)
    {
        var count = s_points.Count;
        // A single point has no direction, so a band needs at least two.
        if (count < 2)
            return;
        var part = new Rect(0, 0, 1, 1);
        if (texture == null && soft)
            (texture, part) = EffectPictures.Get("streak");
        // Each gap between neighbouring points takes four corners: 5 points need 16.
        var corners = QuadBatch.Take((count - 1) * 4, texture ?? Texture.White, material, values, view.ViewProjection);
        var used = 0;
        Vertex lastA = default, lastB = default;
        for (var i = 0; i < count; i++)
        {
            var (at, width, colour, along) = s_points[i];
            // The direction runs from the previous point to the next; at either end the point
            // itself stands in for the missing neighbour.
            var direction = s_points[Math.Min(i + 1, count - 1)].At - s_points[Math.Max(i - 1, 0)].At;
            var side = Vector3.Cross(direction, isFlat ? Vector3.UnitY : view.Eye - at);
            // The cross product vanishes when points coincide or the band points straight at the
            // eye. Normalizing it would give NaN, so the band narrows to nothing there.
            side = side.LengthSquared() > 1e-12f ? Vector3.Normalize(side) * (width / 2) : Vector3.Zero;
            var paint = colour.Premultiplied;
            // Without alpha, the premultiplied colour is added to what lies behind instead of
            // covering it.
            if (isAdditive)
                paint &= 0xFFFFFF;
            var x = part.Min.X + part.Width * along;
            var (a, b) = (new Vertex(at - side, paint, new Vector2(x, part.Min.Y)), new Vertex(at + side, paint, new Vector2(x, part.Max.Y)));
            if (i > 0)
            {
                corners[used++] = lastA;
                corners[used++] = lastB;
                corners[used++] = b;
                corners[used++] = a;
            }
            (lastA, lastB) = (a, b);
        }
    }
}
