using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Caches the picture of land and sky, with its depth, while the camera doesn't move, and copies it into each frame. That saves software rendering tens of
/// thousands of triangles. When the camera moves, everything is drawn as usual.
/// </summary>
internal static class Backdrop
{
    private const int FramesOfRest = 4;

    private static readonly Vertex[] s_corners =
    [
        new(new Vector2(-1, -1), 0xFFFFFFFF, new Vector2(0, 1)), new(new Vector2(-1, 1), 0xFFFFFFFF, new Vector2(0, 0)),
        new(new Vector2(1, 1), 0xFFFFFFFF, new Vector2(1, 0)), new(new Vector2(1, -1), 0xFFFFFFFF, new Vector2(1, 1)),
    ];

    private static RenderTexture? s_picture, s_mirror;
    private static Material? s_copy;
    private static Matrix4x4 s_view;
    private static Vector4 s_storm;
    private static int s_count, s_rest;
    private static bool s_isMade, s_isMirrorMade;

    /// <summary>Whether this frame uses the cached picture, so that land and sky aren't drawn.</summary>
    public static bool IsUsed { get; private set; }

    /// <summary>Draws land and sky from the cache, or fills that, if the camera hasn't moved for a while. Otherwise does nothing, and they must be drawn as usual.</summary>
    public static void Paint(in DrawView view, ReadOnlySpan<Renderer> renderers)
    {
        IsUsed = false;
        // Not with a graphics card: that is fast enough, and the copy would have no anti-aliasing.
        if (Gpu.HasCard || view.Camera is not { Target: null } camera)
            return;
        var count = 0;
        foreach (var renderer in renderers)
            count += renderer.IsStill ? 1 : 0;
        if (view.ViewProjection != s_view || Storm.Shown != s_storm || count != s_count || s_picture != null && (s_picture.Width, s_picture.Height) != (camera.PixelWidth, camera.PixelHeight))
        {
            (s_view, s_storm, s_count, s_rest, s_isMade, s_isMirrorMade) = (view.ViewProjection, Storm.Shown, count, 0, false, false);
            s_picture?.Resize(camera.PixelWidth, camera.PixelHeight);
        }
        // Drawing only the sky is faster than copying it.
        if (count < 2 || !s_isMade && ++s_rest < FramesOfRest)
            return;
        if (!s_isMade)
        {
            s_picture ??= new RenderTexture(camera.PixelWidth, camera.PixelHeight, true) { Name = "backdrop", Smooth = false };
            Gpu.UseTarget(s_picture.Framebuffer, s_picture.Width, s_picture.Height);
            Gpu.Clear(camera.Background ?? Colour.Black, true);
            foreach (var renderer in renderers)
            {
                if (renderer.IsStill)
                    renderer.Paint(view);
            }
            Gpu.UseTarget(0, camera.PixelWidth, camera.PixelHeight);
            s_isMade = true;
        }
        s_copy ??= new Material("backdrop") { Name = "backdrop", Culling = Culling.None };
        s_copy.Set("depths", s_picture!.Depth);
        Painter.View = Matrix4x4.Identity;
        Painter.DrawQuads(s_corners, s_picture, s_copy);
        IsUsed = true;
    }

    /// <summary>The same for the reflection in calm water. Returns false if land and sky must be drawn as usual.</summary>
    public static bool PaintMirror(in DrawView view, RenderTexture target, IReadOnlyList<Renderer> renderers)
    {
        if (!IsUsed)
            return false;
        if (!s_isMirrorMade)
        {
            s_mirror ??= new RenderTexture(target.Width, target.Height) { Name = "mirrored backdrop", Smooth = false };
            s_mirror.Resize(target.Width, target.Height);
            Gpu.UseTarget(s_mirror.Framebuffer, s_mirror.Width, s_mirror.Height);
            Gpu.Clear(Colour.Clear, true);
            foreach (var renderer in renderers)
            {
                if (renderer is MapPieceRenderer && !renderer.OnCanvas && renderer.IsVisible)
                    renderer.Paint(view);
            }
            Gpu.UseTarget(target.Framebuffer, target.Width, target.Height);
            s_isMirrorMade = true;
        }
        Painter.View = Matrix4x4.Identity;
        Painter.DrawQuads(s_corners, s_mirror);
        return true;
    }

    public static void Reset()
    {
        s_picture?.Dispose();
        s_mirror?.Dispose();
        s_picture = s_mirror = null;
        (s_view, s_isMade, s_isMirrorMade, IsUsed) = (default, false, false, false);
    }
}
