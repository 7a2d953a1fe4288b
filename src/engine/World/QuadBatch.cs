using System.Numerics;

namespace Zorth.Engine;

/// <summary>Collects the flat pictures of effects that follow each other, so that a fight takes a few draw calls instead of a hundred.</summary>
internal static class QuadBatch
{
    /// <summary>What effects are painted with, unless they have a material of their own.</summary>
    public static readonly Material Flat = new("flat") { Name = "effects", IsTransparent = true, WritesDepth = false, Culling = Culling.None };

    private static Vertex[] s_corners = new Vertex[8192];
    private static int s_count;
    private static (Texture? Texture, Material Material, ShaderValues? Values, Matrix4x4 View) s_common;

    /// <summary>Room for so many corners, four a picture; to be filled at once.</summary>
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

    /// <summary>Paints what was collected, before anything else is.</summary>
    public static void Flush()
    {
        if (s_count == 0)
            return;
        var count = s_count;
        s_count = 0;
        Painter.View = s_common.View;
        Painter.Quads(s_corners.AsSpan(0, count), s_common.Texture, s_common.Material, s_common.Values);
    }
}
