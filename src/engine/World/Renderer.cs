using System.Numerics;

namespace Zorth.Engine;

/// <summary>Something that cameras see. Below a canvas it is painted in its place in the canvas's order instead.</summary>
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

    /// <summary>The material, perhaps shared with others.</summary>
    public Material? SharedMaterial
    {
        get => m_material;
        set
        {
            m_material = value;
            m_ownsMaterial = false;
        }
    }

    /// <summary>A material of this renderer alone: a copy is made when first asked for.</summary>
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

    /// <summary>Values for the shader that count for this renderer only.</summary>
    public ShaderValues Values => m_values ??= new ShaderValues();

    private protected ShaderValues? OwnValues => m_values;

    /// <summary>Among transparent things, higher ones lie in front whatever their distance.</summary>
    public int Order
    {
        get => m_order;
        set => m_order = value;
    }

    /// <summary>Some camera drew it in this frame or the last one.</summary>
    public bool IsVisible => SeenInFrame >= GameTime.Frame - 1;

    public abstract Bounds WorldBounds { get; }

    private protected abstract Material DefaultMaterial();

    private protected Material Used => m_material ??= DefaultMaterial();

    internal virtual bool IsTransparent => Used.IsTransparent;

    /// <summary>Never moves or changes by itself.</summary>
    internal virtual bool IsStill => false;

    /// <summary>Collects its pictures in <see cref="QuadBatch"/>.</summary>
    internal virtual bool IsBatched => false;

    internal int Queue => Used.Queue;

    protected internal override void OnEnable()
    {
        All.Add(this);
        OnCanvas = Object.GetInParents<Canvas>() != null;
    }

    protected internal override void OnDisable() => All.Remove(this);

    /// <summary>A camera sees it in this frame and will paint it next.</summary>
    internal virtual void OnSeen(Camera camera) { }

    /// <summary>Paints it; only called when there is a window.</summary>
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
