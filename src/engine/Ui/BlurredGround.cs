/*
 * Copies what the canvas has drawn so far, shrinks the copy, blurs it along the rows and then
 * along the columns, and draws the result over the whole screen. The two small textures take
 * turns, because a pass can't read the texture that it writes. Each instance keeps its textures
 * between frames and frees them in OnDisable, while the blur material is shared by all.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Blurs everything that was drawn before it in the canvas's order, as the background of a dialog. What is behind goes on moving.</summary>
public sealed class BlurredGround : Behaviour, IDrawnOnCanvas
{
    private const int MostRows = 300;
    /// <summary>
    /// Counted in pixels of the small textures, so the blur on screen widens with each halving.
    /// </summary>
    private const float Radius = 1.7f;

    private static readonly Vector2[] s_corners = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];

    private static Material? s_pass;
    private RenderTexture? m_copy, m_first, m_second;

    public BlurredGround() => UiPart = UiPart.Drawn;

    void IDrawnOnCanvas.PaintOnCanvas(float opacity)
    {
        if (!Gpu.IsReady || opacity <= 0)
            return;
        var (width, height) = (Device.ScreenWidth, Device.ScreenHeight);
        var halvings = 0;
        // A height of 1080 is halved twice, to 270; one of 300 or less stays as it is.
        while (height >> halvings > MostRows)
            halvings++;
        // A narrow, high window could otherwise end up with a width of zero.
        var (smallWidth, smallHeight) = (Math.Max(1, width >> halvings), Math.Max(1, height >> halvings));
        Fit(ref m_copy, width, height);
        Fit(ref m_first, smallWidth, smallHeight);
        Fit(ref m_second, smallWidth, smallHeight);
        s_pass ??= new Material("blur") { Name = "blur", TestsDepth = false, WritesDepth = false, Culling = Culling.None };
        // The corners already run from -1 to 1 and need no view to cover the target.
        Painter.View = Matrix4x4.Identity;
        // The copy has to come before the passes, which switch to other targets.
        Gpu.CopyTargetTo(m_copy!.Use(), width, height);
        // The window has its lowest row first, a texture its top row.
        Pass(m_copy, m_first!, new Vector2(0.4f / smallWidth, 0.4f / smallHeight), false);
        Pass(m_first!, m_second!, new Vector2(Radius / smallWidth, 0), true);
        Pass(m_second!, m_first!, new Vector2(0, Radius / smallHeight), true);
        Gpu.UseTarget(0, width, height);
        Fill(m_first!, null, opacity, true);
    }

    private static void Fit(ref RenderTexture? texture, int width, int height)
    {
        texture ??= new RenderTexture(width, height) { Name = "blurred ground" };
        texture.Resize(width, height);
    }

    private static void Pass(Texture from, RenderTexture to, Vector2 step, bool rowsDown)
    {
        Gpu.UseTarget(to.Framebuffer, to.Width, to.Height);
        s_pass!.Set("step", step);
        Fill(from, s_pass, 1, rowsDown);
    }

    private static void Fill(Texture from, Material? material, float opacity, bool rowsDown)
    {
        // The same byte goes into all four channels, so colour fades along with alpha: an opacity
        // of 0.5 gives 0x80808080.
        var shade = (uint)MathF.Round(Math.Clamp(opacity, 0, 1) * 255) * 0x01010101;
        Span<Vertex> corners = stackalloc Vertex[4];
        for (var i = 0; i < 4; i++)
        {
            // Turns -1 to 1 into 0 to 1; rowsDown then flips it for sources whose top row comes
            // first.
            var up = (s_corners[i].Y + 1) / 2;
            corners[i] = new Vertex(s_corners[i], shade, new Vector2((s_corners[i].X + 1) / 2, rowsDown ? 1 - up : up));
        }
        Painter.DrawQuads(corners, from, material);
    }

    protected internal override void OnDisable()
    {
        m_copy?.Dispose();
        m_first?.Dispose();
        m_second?.Dispose();
        // With the fields null, Fit creates new textures if the component is painted again.
        m_copy = m_first = m_second = null;
    }
}
