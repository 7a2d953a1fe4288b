using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws a ribbon through points that always faces the camera.</summary>
public sealed class LineRenderer : Renderer
{
    [Bound] private float m_startWidth = 0.1f;
    [Bound] private float m_endWidth = 0.1f;
    [Bound] private List<ColourKey> m_colours = [];
    [Bound] private bool m_inWorld = true;
    [Bound] private Texture? m_texture;
    [Bound] private bool m_soft;
    [Bound] private bool m_adds;
    [Bound] private bool m_lies;

    /// <summary>The points, in world coordinates or, if <see cref="InWorld"/> is false, in those of the object. They can be changed at any time.</summary>
    public List<Vector3> Points { get; set; } = [];

    /// <summary>The width and colour of each point, instead of those from start to end.</summary>
    public List<(float Width, Colour Colour)>? Looks { get; set; }

    public float StartWidth { get => m_startWidth; set => m_startWidth = value; }

    public float EndWidth { get => m_endWidth; set => m_endWidth = value; }

    /// <summary>The colour gradient from the first point to the last.</summary>
    public List<ColourKey> Colours => m_colours;

    public bool InWorld { get => m_inWorld; set => m_inWorld = value; }

    public Texture? Texture { get => m_texture; set => m_texture = value; }

    /// <summary>Whether it fades towards its sides; only without a texture.</summary>
    public bool Soft { get => m_soft; set => m_soft = value; }

    /// <summary>Whether it adds its light to what lies behind instead of covering it.</summary>
    public bool IsAdditive { get => m_adds; set => m_adds = value; }

    /// <summary>Whether it lies flat on the ground instead of facing the camera.</summary>
    public bool IsFlat { get => m_lies; set => m_lies = value; }

    private protected override Material DefaultMaterial() => QuadBatch.Flat;

    internal override bool IsBatched => true;

    public override Bounds WorldBounds
    {
        get
        {
            if (Points.Count == 0)
                return default;
            var bounds = Bounds.Of(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Points));
            var reach = new Vector3(Looks is [var first, ..] ? first.Width : Math.Max(m_startWidth, m_endWidth));
            bounds = new Bounds(bounds.Min - reach, bounds.Max + reach);
            return m_inWorld ? bounds : bounds.Transformed(Transform.WorldMatrix);
        }
    }

    internal override void Paint(in DrawView view)
    {
        Ribbons.Begin();
        var world = m_inWorld ? Matrix4x4.Identity : Transform.WorldMatrix;
        for (var i = 0; i < Points.Count; i++)
        {
            var share = i / (float)Math.Max(1, Points.Count - 1);
            var (width, colour) = Looks?[i] ?? (m_startWidth + (m_endWidth - m_startWidth) * share, ColourKey.Sample(m_colours, share));
            Ribbons.Add(Vector3.Transform(Points[i], world), width, colour with { A = colour.A * view.Opacity }, share);
        }
        Ribbons.Paint(view, Used, OwnValues, m_texture, m_soft, m_adds, m_lies);
    }
}
