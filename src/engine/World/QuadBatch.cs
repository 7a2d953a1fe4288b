using System.Numerics;

namespace Zorth.Engine;

/// <summary>Collects the rectangles of consecutive effects and draws them together, so that a battle needs only a few draw calls.</summary>
internal static class QuadBatch
{
    /// <summary>The default material of effects.</summary>
    public static readonly Material Flat = new("flat") { Name = "effects", IsTransparent = true, WritesDepth = false, Culling = Culling.None };

    private static Vertex[] s_corners = new Vertex[8192];
    private static int s_count;
    private static (Texture? Texture, Material Material, ShaderValues? Values, Matrix4x4 View) s_common;

    /// <summary>Returns space for so many vertices, four for each rectangle. The caller must fill it before the next call.</summary>
    public static Span<Vertex> Take(int corners, Texture? texture, Material material, ShaderValues? values, in Matrix4x4 view)
    {
        if (s_count > 0 && (texture != s_common.Texture || material != s_common.Material || values != s_common.Values || view != s_common.View))
            Flush();
        s_common = (texture, material, values, view);
        if (s_corners.Length < s_count + corners)
            Array.Resize(ref s_corners, (s_count + corners) * 2);
        s_count += corners;
        return s_corners.AsSpan(s_count - corners, corners);
    }

    /// <summary>Draws the collected rectangles. Must be called before anything else is drawn.</summary>
    public static void Flush()
    {
        if (s_count == 0)
            return;
        var count = s_count;
        s_count = 0;
        Painter.View = s_common.View;
        Painter.DrawQuads(s_corners.AsSpan(0, count), s_common.Texture, s_common.Material, s_common.Values);
    }
}
