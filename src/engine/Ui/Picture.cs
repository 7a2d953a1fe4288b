using System.Numerics;

namespace Zorth.Engine;

/// <summary>Shows a texture on a canvas, such as the picture of a camera. Without a texture it is invisible.</summary>
public sealed class Picture : Graphic
{
    [Bound] private Texture? m_texture;
    [Bound] private Vector4 m_part = new(0, 0, 1, 1);
    [Bound] private bool m_covers;

    public Texture? Texture
    {
        get => m_texture;
        set => Set(ref m_texture, value);
    }

    /// <summary>The part of the texture to show, as shares from its lower left corner.</summary>
    public Rect Part
    {
        get => new(m_part.X, m_part.Y, m_part.Z, m_part.W);
        set => Set(ref m_part, new Vector4(value.Min, value.Width, value.Height));
    }

    /// <summary>Whether the picture keeps its proportions and fills the rectangle, with its edges cut off if necessary.</summary>
    public bool Covers
    {
        get => m_covers;
        set => Set(ref m_covers, value);
    }

    protected internal override Texture? Surface => m_texture;

    protected internal override float Reach => 0;

    protected internal override void Build(UiMesh mesh)
    {
        if (m_texture == null)
            return;
        var (rect, part) = (Rect.Rect, Part);
        if (m_covers && rect is { Width: > 0, Height: > 0 })
        {
            var have = m_texture.Width * part.Width / (m_texture.Height * part.Height);
            var want = rect.Width / rect.Height;
            var size = have > want ? part.Size with { X = part.Width * want / have } : part.Size with { Y = part.Height * have / want };
            part = new Rect(part.Centre - size / 2, size);
        }
        mesh.AddQuad(rect, new Rect(part.Min.X, 1 - part.Max.Y, part.Width, part.Height), Paint);
    }
}
