using System.Numerics;

namespace Zorth.Engine;

/// <summary>The base of components that are drawn in the world. Below a canvas they are drawn with that, in its order.</summary>
public abstract class Renderer : Behaviour, IDrawnOnCanvas
{
    internal static readonly List<Renderer> All = [];

    [Bound] private Material? m_material;
    [Bound] private int m_order;
    private bool m_ownsMaterial;
    private ShaderValues? m_values;
    internal bool OnCanvas;
    internal int SeenInFrame = -1;
    internal Camera? SeenBy;

    protected Renderer() => UiPart = UiPart.Drawn;

    /// <summary>The material, which may be shared with other renderers.</summary>
    public Material? SharedMaterial
    {
        get => m_material;
        set
        {
            m_material = value;
            m_ownsMaterial = false;
        }
    }

    /// <summary>A material for this renderer alone; the first call makes a copy of the shared one.</summary>
    public Material Material
    {
        get
        {
            m_material ??= DefaultMaterial();
            if (!m_ownsMaterial)
                m_material = m_material.Copy();
            m_ownsMaterial = true;
            return m_material;
        }
        set
        {
            m_material = value;
            m_ownsMaterial = true;
        }
    }

    /// <summary>Shader values for this renderer alone.</summary>
    public ShaderValues Values => m_values ??= new ShaderValues();

    private protected ShaderValues? OwnValues => m_values;

    /// <summary>The order among transparent objects: higher ones are drawn in front, whatever their distance.</summary>
    public int Order
    {
        get => m_order;
        set => m_order = value;
    }

    /// <summary>Whether a camera has drawn it in this frame or the last one.</summary>
    public bool IsVisible => SeenInFrame >= GameTime.Frame - 1;

    public abstract Bounds WorldBounds { get; }

    private protected abstract Material DefaultMaterial();

    private protected Material Used => m_material ??= DefaultMaterial();

    internal virtual bool IsTransparent => Used.IsTransparent;

    /// <summary>Whether it never moves or changes, so that <see cref="Backdrop"/> can cache it.</summary>
    internal virtual bool IsStill => false;

    /// <summary>Whether it draws by <see cref="QuadBatch"/>.</summary>
    internal virtual bool IsBatched => false;

    internal int Queue => Used.Queue;

    protected internal override void OnEnable()
    {
        All.Add(this);
        OnCanvas = Object.GetInParents<Canvas>() != null;
    }

    protected internal override void OnDisable() => All.Remove(this);

    /// <summary>Called when a camera sees it and will draw it in this frame.</summary>
    internal virtual void OnSeen(Camera camera) { }

    /// <summary>Draws it; only called if there is a window.</summary>
    internal abstract void Paint(in DrawView view);

    void IDrawnOnCanvas.PaintOnCanvas(float opacity)
    {
        SeenInFrame = GameTime.Frame;
        if (Gpu.IsReady)
        {
            Paint(new DrawView(null, Painter.View, Vector3.UnitX, Vector3.UnitY, new Vector3(0, 0, -1e6f), opacity));
            QuadBatch.Flush();
        }
    }
}
