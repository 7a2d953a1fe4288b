using System.Numerics;

namespace Zorth.Engine;

/// <summary>Shows a number as a row of marks, some of which are filled, with a preview of those that would be gained.</summary>
public sealed class Pips : Graphic
{
    [Bound] private Sprite? m_sprite;
    [Bound] private int m_count = 5;
    [Bound] private int m_filled;
    [Bound] private int m_gained;
    [Bound] private float m_spacing = 6;
    [Bound] private Colour m_gainColour = Colour.Parse("#6FDB8A");
    [Bound] private Colour m_emptyColour = Colour.Parse("#071A29");

    public int Count { get => m_count; set => Set(ref m_count, value); }
    public int Filled { get => m_filled; set => Set(ref m_filled, value); }

    /// <summary>How many further marks are shown as a gain.</summary>
    public int Gained { get => m_gained; set => Set(ref m_gained, value); }
    public float Spacing { get => m_spacing; set => Set(ref m_spacing, value); }

    protected internal override void Build(UiMesh mesh)
    {
        if (m_sprite == null || m_count <= 0)
            return;
        var (rect, paint) = (Rect.Rect, Paint);
        var width = (rect.Width - m_spacing * (m_count - 1)) / m_count;
        for (var i = 0; i < m_count; i++)
        {
            var colour = i < m_filled ? paint : (i < m_filled + m_gained ? m_gainColour : m_emptyColour) is var other ? other with { A = other.A * paint.A } : default;
            m_sprite.Build(mesh, new Rect(new Vector2(rect.Min.X + i * (width + m_spacing), rect.Min.Y), new Vector2(width, rect.Height)), colour);
        }
    }
}
