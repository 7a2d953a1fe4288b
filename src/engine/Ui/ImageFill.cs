/*
 * Trims the corners that a mesh holds from a given index on, so that just the filled share of a
 * rectangle remains. Straight fills need one cut; angular fills go through CutAngle, which
 * combines half planes between two rays from the centre. Each cut gets a point on its line and a
 * vector towards the side that stays.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Cuts the shapes of a partly filled image.</summary>
internal static class ImageFill
{
    /// <summary>
    /// Scratch space shared by all calls, so two cuts mustn't run at the same time. It grows when
    /// needed and is kept.
    /// </summary>
    private static Vertex[] s_copy = [];

    public static void Cut(UiMesh mesh, int from, Rect rect, FillKind kind, float fill, float start, bool counterclockwise)
    {
        switch (kind)
        {
            case FillKind.ToRight:
                mesh.CutAt(new Vector2(rect.Min.X + rect.Width * fill, 0), -Vector2.UnitX, from);
                break;
            case FillKind.ToLeft:
                mesh.CutAt(new Vector2(rect.Max.X - rect.Width * fill, 0), Vector2.UnitX, from);
                break;
            case FillKind.Up:
                mesh.CutAt(new Vector2(0, rect.Min.Y + rect.Height * fill), -Vector2.UnitY, from);
                break;
            case FillKind.Down:
                mesh.CutAt(new Vector2(0, rect.Max.Y - rect.Height * fill), Vector2.UnitY, from);
                break;
            case FillKind.Angle:
                CutAngle(mesh, from, rect.Centre, fill, start, counterclockwise);
                break;
        }
    }

    private static Vector2 Direction(float degrees)
    {
        // With the sine as X, 0 degrees points up and 90 to the right, so angles run clockwise.
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new Vector2(sin, cos);
    }

    private static void CutAngle(UiMesh mesh, int from, Vector2 centre, float fill, float start, bool counterclockwise)
    {
        var turn = fill * 360;
        var first = Direction(counterclockwise ? start - turn : start);
        var last = Direction(counterclockwise ? start : start + turn);
        // Angles increase to the right of a ray, seen in its direction.
        var afterFirst = new Vector2(first.Y, -first.X);
        var beforeLast = new Vector2(-last.Y, last.X);
        if (turn <= 180)
        {
            mesh.CutAt(centre, afterFirst, from);
            mesh.CutAt(centre, beforeLast, from);
            return;
        }
        // For more than a half circle: everything on one side of the first ray, and the other side up to the last ray.
        var count = mesh.Count - from;
        if (s_copy.Length < count)
            s_copy = new Vertex[count * 2];
        // Both pieces start from the uncut corners, and the next cut changes them. With start 0
        // and fill 0.75 the first piece is the right half, the second the lower left quarter.
        mesh.Corners.Slice(from, count).CopyTo(s_copy);
        mesh.CutAt(centre, afterFirst, from);
        var second = mesh.Count;
        s_copy.AsSpan(0, count).CopyTo(mesh.Add(count));
        // Cutting from here on spares the finished first piece.
        mesh.CutAt(centre, -afterFirst, second);
        mesh.CutAt(centre, beforeLast, second);
    }
}
