/*
 * Remembers where its object has been and draws those places as a ribbon that fades with age.
 * OnLateUpdate drops expired points and adds or moves the newest one, while WorldBounds and Paint
 * only read the list. The points run from oldest to newest, and both the dropping and the drawing
 * rely on that order.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A ribbon along the way that its object took; it fades from its far end.</summary>
public sealed class Trail : Renderer
{
    private static readonly Material s_trails = new("flat") { Name = "trails", IsTransparent = true, WritesDepth = false, Culling = Culling.None };

    [Bound] private float m_life = 0.5f;
    [Bound] private float m_step = 0.05f;
    [Bound] private float m_startWidth = 0.1f;
    [Bound] private float m_endWidth;
    [Bound] private List<ColourKey> m_colours = [];
    [Bound] private Texture? m_texture;
    [Bound] private bool m_adds;
    [Bound] private bool m_emits = true;
    private readonly List<(Vector3 At, double Time)> m_points = [];

    /// <summary>Seconds that a piece of it lives.</summary>
    public float Life { get => m_life; set => m_life = value; }

    /// <summary>Width at the object and at the far end.</summary>
    public float StartWidth { get => m_startWidth; set => m_startWidth = value; }

    public float EndWidth { get => m_endWidth; set => m_endWidth = value; }

    /// <summary>Colours from the object to the far end.</summary>
    public List<ColourKey> Colours => m_colours;

    public bool Adds { get => m_adds; set => m_adds = value; }

    /// <summary>Whether it still grows; what is there fades all the same.</summary>
    public bool Emits { get => m_emits; set => m_emits = value; }

    public bool IsAlive => m_points.Count > 1;

    public void Clear() => m_points.Clear();

    private protected override Material DefaultMaterial() => s_trails;

    protected internal override void OnEnable()
    {
        base.OnEnable();
        // Otherwise the ribbon could stretch from where the object was disabled to where it
        // appears again.
        m_points.Clear();
    }

    protected internal override void OnLateUpdate()
    {
        var now = GameTime.Time;
        var dead = 0;
        // Times never fall along the list, so the first point that is young enough ends the
        // search. With a life of 0.5 at time 10, the points from before 9.5 go.
        while (dead < m_points.Count && m_points[dead].Time < now - m_life)
            dead++;
        m_points.RemoveRange(0, dead);
        if (!m_emits)
            return;
        var at = Transform.Position;
        // The last point follows the object, and the one before it stays fixed. Once the object is
        // more than m_step from the fixed one, a new last point starts and the previous one stays
        // behind. With fewer than two points there is nothing fixed to measure from.
        if (m_points.Count < 2 || Vector3.DistanceSquared(m_points[^2].At, at) > m_step * m_step)
            m_points.Add((at, now));
        else
            m_points[^1] = (at, now);
    }

    public override Bounds WorldBounds
    {
        get
        {
            var bounds = Bounds.Empty;
            foreach (var (at, _) in m_points)
                bounds = bounds.With(at);
            var reach = new Vector3(Math.Max(m_startWidth, m_endWidth));
            return m_points.Count == 0 ? default : new Bounds(bounds.Min - reach, bounds.Max + reach);
        }
    }

    internal override void Paint(in DrawView view)
    {
        Ribbons.Begin();
        for (var i = m_points.Count - 1; i >= 0; i--)
        {
            // With a life of 0.5, a point set 0.25 seconds ago has age 0.5 and, with the default
            // widths, is 0.05 wide.
            var age = Math.Clamp((float)(GameTime.Time - m_points[i].Time) / m_life, 0, 1);
            var colour = m_colours.Count == 0 ? Colour.White with { A = 1 - age } : ColourKey.Sample(m_colours, age);
            Ribbons.Add(m_points[i].At, m_startWidth + (m_endWidth - m_startWidth) * age, colour with { A = colour.A * view.Opacity }, age);
        }
        Ribbons.Paint(view, Used, OwnValues, m_texture, m_adds);
    }
}
