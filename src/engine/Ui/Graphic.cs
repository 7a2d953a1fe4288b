using System.Numerics;

namespace Zorth.Engine;

/// <summary>Something seen on a canvas. A kind says what it looks like in <see cref="Build"/>; it is asked again only when something changed.</summary>
public abstract class Graphic : Behaviour
{
    [Bound] private Colour m_colour = Colour.White;
    [Bound] private bool m_takesPointers = true;
    [Bound] private bool m_adds;
    [Bound] private Material? m_material;
    private Colour m_tint = Colour.White;
    private Canvas? m_canvas;
    private bool m_canvasKnown;

    internal readonly GraphicCache Cache = new();

    protected Graphic() => UiPart = UiPart.Graphic;

    public Colour Colour
    {
        get => m_colour;
        set => Set(ref m_colour, value);
    }

    public float Alpha
    {
        get => m_colour.A;
        set => Colour = m_colour with { A = value };
    }

    /// <summary>A second colour on top, for fading; it isn't copied along.</summary>
    public Colour Tint
    {
        get => m_tint;
        set => Set(ref m_tint, value);
    }

    /// <summary>Whether pointers meet it, or fall through.</summary>
    public bool TakesPointers
    {
        get => m_takesPointers;
        set => m_takesPointers = value;
    }

    /// <summary>Adds its light to what lies behind instead of covering it: glows and flashes.</summary>
    public bool Adds
    {
        get => m_adds;
        set => Set(ref m_adds, value);
    }

    /// <summary>A material of its own; breaks the batch.</summary>
    public Material? Material
    {
        get => m_material;
        set => Set(ref m_material, value);
    }

    /// <summary>The texture that the shapes refer to; null for the shared atlas.</summary>
    protected internal virtual Texture? Surface => null;

    public RectTransform Rect => Object.Rect;

    /// <summary>The nearest canvas.</summary>
    public Canvas? Canvas
    {
        get
        {
            if (!m_canvasKnown || m_canvas is { Missing: true })
            {
                m_canvas = GetInParents<Canvas>();
                m_canvasKnown = ActiveOnce;
            }
            return m_canvas;
        }
    }

    private bool ActiveOnce => EnableTold;

    internal void ForgetCanvas() => m_canvasKnown = false;

    private protected bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return false;
        field = value;
        Redraw();
        return true;
    }

    /// <summary>Has the shapes built anew before the next picture.</summary>
    public void Redraw() => Cache.IsStale = true;

    /// <summary>Adds the shapes, in the object's own space.</summary>
    protected internal abstract void Build(UiMesh mesh);

    /// <summary>What the control around it has its texts and symbols look like; null for the own colour.</summary>
    internal Colour? Given { get; private set; }

    /// <summary>Whether it takes on its control's colour: always when that is off, else only without a colour of its own.</summary>
    internal virtual bool FollowsControl(bool isOff) => false;

    internal void Give(Colour? colour)
    {
        if (Given == colour)
            return;
        Given = colour;
        Redraw();
    }

    /// <summary>The colour of the shapes: the own one, or the control's, and the tint.</summary>
    protected Colour Paint => (Given is { } given ? given with { A = given.A * m_colour.A } : m_colour) * m_tint;

    /// <summary>Whether pointers may meet it at all.</summary>
    internal virtual bool MeetsPointers => m_takesPointers;

    /// <summary>How far the shapes may reach beyond the rectangle; what lies outside of the picture isn't even built.</summary>
    protected internal virtual float Reach => float.PositiveInfinity;

    /// <summary>Whether a point in the object's own space lies on it.</summary>
    protected internal virtual bool IsAt(Vector2 point) => Rect.Rect.Contains(point);

    /// <summary>Moves the opacity over some seconds; real ones don't follow the game's time scale.</summary>
    public void FadeOpacity(float to, float seconds, bool realTime = true) => Fades.Start(this, m_tint with { A = to }, seconds, realTime);
}
