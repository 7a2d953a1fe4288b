using System.Numerics;

namespace Zorth.Engine;

/// <summary>The base of everything visible on a canvas. Classes create their shapes in <see cref="Build"/>, which is called only when something has changed.</summary>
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

    /// <summary>A second colour that is multiplied with the first, for fading; not copied with the object.</summary>
    public Colour Tint
    {
        get => m_tint;
        set => Set(ref m_tint, value);
    }

    /// <summary>Whether pointers hit it, or what is behind it.</summary>
    public bool TakesPointers
    {
        get => m_takesPointers;
        set => m_takesPointers = value;
    }

    /// <summary>Whether it adds its light to what lies behind instead of covering it, for glows and flashes.</summary>
    public bool IsAdditive
    {
        get => m_adds;
        set => Set(ref m_adds, value);
    }

    /// <summary>A material for this graphic alone; it then needs a draw call of its own.</summary>
    public Material? Material
    {
        get => m_material;
        set => Set(ref m_material, value);
    }

    /// <summary>The texture of the shapes; null for the shared atlas.</summary>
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

    private bool ActiveOnce => OnEnableCalled;

    internal void ForgetCanvas() => m_canvasKnown = false;

    private protected bool Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return false;
        field = value;
        Redraw();
        return true;
    }

    /// <summary>Makes the shapes be built again before the next frame.</summary>
    public void Redraw() => Cache.IsStale = true;

    /// <summary>Adds the shapes to a mesh, in the object's coordinates.</summary>
    protected internal abstract void Build(UiMesh mesh);

    /// <summary>The colour that the surrounding control gives to its texts and symbols; null to use the graphic's own.</summary>
    internal Colour? ControlColour { get; private set; }

    /// <summary>Whether it takes the colour of its control, given whether that is disabled.</summary>
    internal virtual bool FollowsControl(bool isOff) => false;

    internal void SetControlColour(Colour? colour)
    {
        if (ControlColour == colour)
            return;
        ControlColour = colour;
        Redraw();
    }

    /// <summary>The colour of the shapes: its own or that of its control, multiplied with the tint.</summary>
    protected Colour Paint => (ControlColour is { } given ? given with { A = given.A * m_colour.A } : m_colour) * m_tint;

    /// <summary>Whether pointers can hit it.</summary>
    internal virtual bool MeetsPointers => m_takesPointers;

    /// <summary>How far the shapes may reach beyond the rectangle. Graphics outside of the picture aren't built.</summary>
    protected internal virtual float Reach => float.PositiveInfinity;

    /// <summary>Whether a point, in the object's coordinates, lies on the graphic.</summary>
    protected internal virtual bool IsAt(Vector2 point) => Rect.Rect.Contains(point);

    /// <summary>Changes the opacity gradually. With <paramref name="realTime"/> the game's time scale is ignored.</summary>
    public void FadeOpacity(float to, float seconds, bool realTime = true) => Fades.Start(this, m_tint with { A = to }, seconds, realTime);
}
