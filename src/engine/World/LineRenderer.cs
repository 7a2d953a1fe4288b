using System.Numerics;

namespace Zorth.Engine;

/// <summary>A ribbon through points that always faces the eye.</summary>
public sealed class LineRenderer : Renderer
{
    private static readonly Material s_lines = new("flat") { Name = "lines", IsTransparent = true, WritesDepth = false, Culling = Culling.None };

    [Bound] private float m_startWidth = 0.1f;
    [Bound] private float m_endWidth = 0.1f;
    [Bound] private List<ColourKey> m_colours = [];
    [Bound] private bool m_inWorld = true;
    [Bound] private Texture? m_texture;
    [Bound] private bool m_adds;
    [Bound] private bool m_lies;
    private readonly List<Vector3> m_points = [];

    /// <summary>Points in the world, or in the object's own space if <see cref="InWorld"/> is off. Change them freely.</summary>
    public List<Vector3> Points => m_points;

    public float StartWidth { get => m_startWidth; set => m_startWidth = value; }

    public float EndWidth { get => m_endWidth; set => m_endWidth = value; }

    /// <summary>Colours from the first point to the last.</summary>
    public List<ColourKey> Colours => m_colours;

    public bool InWorld { get => m_inWorld; set => m_inWorld = value; }

    public Texture? Texture { get => m_texture; set => m_texture = value; }

    /// <summary>Only adds light.</summary>
    public bool Adds { get => m_adds; set => m_adds = value; }

    /// <summary>Lies flat on the ground instead of facing the eye.</summary>
    public bool Lies { get => m_lies; set => m_lies = value; }

    private protected override Material DefaultMaterial() => s_lines;

    public override Bounds WorldBounds
    {
        get
        {
            var bounds = Bounds.Of(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_points));
            var reach = new Vector3(Math.Max(m_startWidth, m_endWidth));
            bounds = new Bounds(bounds.Min - reach, bounds.Max + reach);
            return m_inWorld ? bounds : bounds.Transformed(Transform.WorldMatrix);
        }
    }

    internal override void Paint(in DrawView view)
    {
        Ribbons.Begin();
        var world = m_inWorld ? Matrix4x4.Identity : Transform.WorldMatrix;
        for (var i = 0; i < m_points.Count; i++)
        {
            var share = i / (float)Math.Max(1, m_points.Count - 1);
            var colour = ColourKey.Sample(m_colours, share);
            Ribbons.Add(Vector3.Transform(m_points[i], world), m_startWidth + (m_endWidth - m_startWidth) * share, colour with { A = colour.A * view.Opacity }, share);
        }
        Ribbons.Paint(view, Used, OwnValues, m_texture, m_adds, m_lies);
    }
}
