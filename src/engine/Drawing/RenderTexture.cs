using Raylib_cs;

namespace Zorth.Engine;

/// <summary>A texture that can be painted into: a camera's target, a live view on a canvas.</summary>
public sealed class RenderTexture : Texture
{
    private uint m_framebuffer, m_depth;

    public RenderTexture(int width, int height) : base(width, height)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        Smooth = true;
    }

    /// <summary>Changes the size; the picture is lost.</summary>
    public void Resize(int width, int height)
    {
        if ((width, height) == (Width, Height) || width <= 0 || height <= 0)
            return;
        Release();
        (Width, Height) = (width, height);
        Smooth = Smooth;
    }

    internal override unsafe uint Use()
    {
        if (Id == 0)
        {
            Gpu.TexturesTouched();
            Id = Rlgl.LoadTexture(null, Width, Height, PixelFormat.UncompressedR8G8B8A8, 1);
            m_depth = Rlgl.LoadTextureDepth(Width, Height, true);
            m_framebuffer = Rlgl.LoadFramebuffer();
            Rlgl.FramebufferAttach(m_framebuffer, Id, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
            Rlgl.FramebufferAttach(m_framebuffer, m_depth, FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
            if (!Rlgl.FramebufferComplete(m_framebuffer))
                Log.Error($"A picture of {Width} × {Height} can't be painted into");
            Rlgl.DisableFramebuffer();
            Smooth = Smooth;
        }
        return base.Use();
    }

    internal uint Framebuffer
    {
        get
        {
            Use();
            return m_framebuffer;
        }
    }

    private protected override void Release()
    {
        base.Release();
        // The depth part belongs to the framebuffer and goes with it.
        Gpu.Release(Gpu.Thing.Framebuffer, m_framebuffer);
        m_framebuffer = m_depth = 0;
    }
}
