namespace Zorth.Engine;

/// <summary>Shows a sprite, which is stretched between its borders if it has any. Without a sprite it is invisible, but pointers still hit it.</summary>
public sealed class Image : Graphic, ILayoutElement
{
    [Bound] private Sprite? m_sprite;
    [Bound] private FillKind m_filling;
    [Bound] private float m_fill = 1;
    [Bound] private float m_start;
    [Bound] private bool m_counterclockwise;
    [Bound] private bool m_keepsShape;
    [Bound] private bool m_mirrored;
    [Bound] private bool m_stands;
    /// <summary>Whether layouts give it the sprite's natural size.</summary>
    [Bound] private bool m_asksForSize;

    public Sprite? Sprite
    {
        get => m_sprite;
        set
        {
            if (Set(ref m_sprite, value) && HasObject)
                Layout.MarkDirty(Object);
        }
    }

    /// <summary>In which direction it is filled, if only a part of it is shown.</summary>
    public FillKind Filling
    {
        get => m_filling;
        set => Set(ref m_filling, value);
    }

    /// <summary>The share that is shown, from 0 to 1.</summary>
    public float Fill
    {
        get => m_fill;
        set => Set(ref m_fill, Math.Clamp(value, 0, 1));
    }

    /// <summary>Where a circular fill begins, in degrees clockwise from the top.</summary>
    public float Start
    {
        get => m_start;
        set => Set(ref m_start, value);
    }

    public bool Counterclockwise
    {
        get => m_counterclockwise;
        set => Set(ref m_counterclockwise, value);
    }

    /// <summary>Whether the sprite keeps its proportions, as large as fits into the rectangle.</summary>
    public bool KeepsShape
    {
        get => m_keepsShape;
        set => Set(ref m_keepsShape, value);
    }

    /// <summary>Whether the visible part of the picture is moved down to the rectangle's lower edge.</summary>
    public bool Stands
    {
        get => m_stands;
        set => Set(ref m_stands, value);
    }

    /// <summary>Whether it is mirrored from left to right.</summary>
    public bool Mirrored
    {
        get => m_mirrored;
        set => Set(ref m_mirrored, value);
    }

    internal override bool FollowsControl(bool isOff) => m_sprite is { IsSymbol: true } && (isOff || Colour == Colour.White);

    protected internal override Texture? Surface => m_sprite?.Texture;

    /// <summary>Gives the rectangle the sprite's natural size.</summary>
    public void UseNaturalSize()
    {
        if (m_sprite == null)
            return;
        Rect.SetWidth(m_sprite.Size.X);
        Rect.SetHeight(m_sprite.Size.Y);
    }

    protected internal override float Reach =>
        m_sprite is { } sprite ? Math.Max(Math.Max(sprite.Margin.Left, sprite.Margin.Right), Math.Max(sprite.Margin.Top, sprite.Margin.Bottom)) + 2 : 0;

    protected internal override void Build(UiMesh mesh)
    {
        if (m_sprite == null || m_filling != FillKind.All && m_fill <= 0)
            return;
        var rect = Rect.Rect;
        if (m_keepsShape && m_sprite.Size is { X: > 0, Y: > 0 } natural)
        {
            var size = natural * Math.Min(rect.Width / natural.X, rect.Height / natural.Y);
            rect = new Rect(rect.Centre - size / 2, size);
        }
        var from = mesh.Count;
        m_sprite.Build(mesh, rect, Paint, m_stands);
        if (m_mirrored)
        {
            foreach (ref var corner in mesh.Corners[from..])
                corner.Position.X = rect.Min.X + rect.Max.X - corner.Position.X;
        }
        if (m_filling != FillKind.All && m_fill < 1)
            ImageFill.Cut(mesh, from, rect, m_filling, m_fill, m_start, m_counterclockwise);
    }

    float ILayoutElement.PreferredWidth => m_asksForSize && m_sprite != null ? m_sprite.Size.X : -1;
    float ILayoutElement.PreferredHeight => m_asksForSize && m_sprite != null ? m_sprite.Size.Y : -1;
}
