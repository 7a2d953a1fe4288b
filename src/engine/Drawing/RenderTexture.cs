using Raylib_cs;

namespace Zorth.Engine;

/// <summary>A texture that can be drawn into, such as a camera's target.</summary>
public sealed class RenderTexture : Texture
{
    private readonly bool m_readsDepth;
    private uint m_framebuffer;

    /// <param name="readsDepth">Whether shaders can read the depth too.</param>
    public RenderTexture(int width, int height, bool readsDepth = false) : base(width, height)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        Smooth = true;
        m_readsDepth = readsDepth;
    }

    /// <summary>The texture with the depth of each pixel; null unless requested in the constructor.</summary>
    internal Texture? Depth { get; private set; }

    /// <summary>Changes the size; the contents are lost.</summary>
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
            Gpu.ForgetBoundTexture();
            Id = Rlgl.LoadTexture(null, Width, Height, PixelFormat.UncompressedR8G8B8A8, 1);
            var depth = Rlgl.LoadTextureDepth(Width, Height, !m_readsDepth);
            Depth = m_readsDepth ? new Attached(Width, Height, depth) : null;
            m_framebuffer = Rlgl.LoadFramebuffer();
            Rlgl.FramebufferAttach(m_framebuffer, Id, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
            Rlgl.FramebufferAttach(m_framebuffer, depth, FramebufferAttachType.Depth, m_readsDepth ? FramebufferAttachTextureType.Texture2D : FramebufferAttachTextureType.Renderbuffer, 0);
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
        // The depth buffer belongs to the framebuffer and is freed with it.
        Gpu.Release(Gpu.Thing.Framebuffer, m_framebuffer);
        m_framebuffer = 0;
        Depth = null;
    }

    /// <summary>A texture that belongs to a framebuffer.</summary>
    private sealed class Attached : Texture
    {
        public Attached(int width, int height, uint id) : base(width, height) => Id = id;

        internal override uint Use() => Id;

        private protected override void Release() { }
    }
}
