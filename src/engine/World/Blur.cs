using System.Numerics;

namespace Zorth.Engine;

/// <summary>Makes plain and blurred copies of the current picture, as backgrounds for screens.</summary>
public static class Blur
{
    private static Material? s_pass;

    /// <summary>Copies the current picture without blurring it. Call it when <see cref="Camera.Rendered"/> is raised or at the end of a frame.</summary>
    public static Texture Copy(int width, int height)
    {
        var copy = new RenderTexture(width, height);
        if (!Gpu.IsReady)
            return copy;
        Gpu.CopyTargetTo(copy.Use(), width, height);
        Gpu.ForgetBoundTexture();
        return copy;
    }

    /// <summary>Makes a blurred copy of a camera's picture, or of the screen without one. Each halving makes it half as large. The caller must dispose of it.</summary>
    public static Texture Capture(Camera? camera = null, int halvings = 1, float radius = 2.5f)
    {
        var (width, height) = (camera?.PixelWidth ?? Device.ScreenWidth, camera?.PixelHeight ?? Device.ScreenHeight);
        var (smallWidth, smallHeight) = (Math.Max(1, width >> halvings), Math.Max(1, height >> halvings));
        var result = new RenderTexture(smallWidth, smallHeight);
        if (!Gpu.IsReady)
            return result;
        // The window has its lowest row first, a texture its top row.
        var fromWindow = !Gpu.IsFlipped;
        using var copy = Copy(width, height);
        using var between = new RenderTexture(smallWidth, smallHeight);
        s_pass ??= new Material("blur") { TestsDepth = false, WritesDepth = false, Culling = Culling.None };
        Pass(copy, result, default, fromWindow);
        Pass(result, between, new Vector2(radius / smallWidth, 0), false);
        Pass(between, result, new Vector2(0, radius / smallHeight), false);
        if (camera?.Target is { } target)
            Gpu.UseTarget(target.Framebuffer, target.Width, target.Height);
        else
            Gpu.UseTarget(0, Device.ScreenWidth, Device.ScreenHeight);
        return result;
    }

    private static void Pass(Texture from, RenderTexture to, Vector2 step, bool turned)
    {
        Gpu.UseTarget(to.Framebuffer, to.Width, to.Height);
        s_pass!.Set("step", step);
        var (top, bottom) = turned ? (1f, 0f) : (0f, 1f);
        Painter.View = Matrix4x4.Identity;
        Painter.DrawQuads([
            new Vertex(new Vector2(-1, -1), 0xFFFFFFFF, new Vector2(0, bottom)),
            new Vertex(new Vector2(-1, 1), 0xFFFFFFFF, new Vector2(0, top)),
            new Vertex(new Vector2(1, 1), 0xFFFFFFFF, new Vector2(1, top)),
            new Vertex(new Vector2(1, -1), 0xFFFFFFFF, new Vector2(1, bottom)),
        ], from, s_pass);
    }
}
