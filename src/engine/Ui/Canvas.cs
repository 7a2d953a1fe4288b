using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The root of a part of the user interface, or a layer inside another canvas. A root without a camera covers the screen, and its world positions are pixels.
/// One with a camera covers the camera's view, or is an object in the world if <see cref="InWorld"/> is set.
/// </summary>
public sealed class Canvas : Behaviour
{
    /// <summary>The height of the screen in canvas units, for which screens are designed.</summary>
    public const float Height = 1536;

    private static readonly List<Canvas> s_all = [];

    [Bound] private int? m_order;
    [Bound] private Camera? m_camera;
    [Bound] private float m_pixelsPerUnit;
    [Bound] private float m_distance = 10;
    [Bound] private bool m_inWorld;
    [Bound] private bool m_takesPointers = true;
    [Bound] private bool m_takesEveryPress;

    public Canvas() => UiPart = UiPart.Canvas;

    /// <summary>
    /// The drawing order: higher ones are in front. On a canvas with a camera a negative order is behind the solid objects. A nested canvas is drawn
    /// with its parent until this is set.
    /// </summary>
    public int Order
    {
        get => m_order ?? (Above is { } above ? above.Order : 0);
        set => m_order = value;
    }

    /// <summary>Whether an order was set, so that a nested canvas is drawn separately from its parent.</summary>
    public bool HasOwnOrder => m_order != null;

    /// <summary>Removes the order, so that a nested canvas is drawn with its parent again.</summary>
    public void UseTreeOrder() => m_order = null;

    /// <summary>The camera that draws this canvas; null for one on the screen.</summary>
    public Camera? Camera
    {
        get => IsRoot ? m_camera : Root.m_camera;
        set
        {
            m_camera = value;
            Fit();
        }
    }

    /// <summary>How many pixels a canvas unit has. It follows the height of the screen, or of the camera's picture, until it is set.</summary>
    public float PixelsPerUnit
    {
        get => !IsRoot ? Root.PixelsPerUnit : m_pixelsPerUnit > 0 ? m_pixelsPerUnit : (m_camera?.PixelHeight ?? Device.ScreenHeight) / Height;
        set
        {
            m_pixelsPerUnit = value;
            Fit();
        }
    }

    /// <summary>The distance from the camera to the canvas.</summary>
    public float Distance
    {
        get => m_distance;
        set
        {
            m_distance = value;
            Fit();
        }
    }

    /// <summary>Whether a canvas with a camera keeps its own position in the world instead of covering the view.</summary>
    public bool InWorld
    {
        get => m_inWorld;
        set => m_inWorld = value;
    }

    /// <summary>Whether pointers can hit the objects on this canvas.</summary>
    public bool TakesPointers
    {
        get => m_takesPointers;
        set => m_takesPointers = value;
    }

    /// <summary>Whether controls on this canvas also take presses when they have only just appeared, see <see cref="Presses"/>; for the controls of a battle.</summary>
    public bool TakesEveryPress
    {
        get => m_takesEveryPress;
        set => m_takesEveryPress = value;
    }

    private Canvas? Above => Object.Parent?.GetInParents<Canvas>();

    public bool IsRoot => Above == null;

    public Canvas Root
    {
        get
        {
            var root = this;
            while (root.Above is { } above)
                root = above;
            return root;
        }
    }

    /// <summary>All enabled canvases, unsorted.</summary>
    internal static List<Canvas> All => s_all;

    protected internal override void OnCreate()
    {
        if (Transform is not RectTransform)
            Object.AddSilently(typeof(RectTransform));
    }

    protected internal override void OnEnable()
    {
        s_all.Add(this);
        Fit();
    }

    protected internal override void OnDisable() => s_all.Remove(this);

    internal static void FitAll()
    {
        for (var i = 0; i < s_all.Count; i++)
            s_all[i].Fit();
    }

    /// <summary>Gives a root canvas the size and position of the screen, or of its camera's view.</summary>
    internal void Fit()
    {
        if (!HasObject || Transform is not RectTransform rect || !IsRoot || m_camera != null && m_inWorld)
            return;
        var pixels = PixelsPerUnit;
        var screen = m_camera == null ? new Vector2(Device.ScreenWidth, Device.ScreenHeight) : new Vector2(m_camera.PixelWidth, m_camera.PixelHeight);
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f);
        rect.SizeDelta = screen / pixels;
        if (m_camera == null)
        {
            rect.LocalPosition = new Vector3(screen / 2, 0);
            rect.LocalScale = new Vector3(pixels);
            return;
        }
        CanvasCameras.Place(rect, m_camera, m_distance, pixels);
    }

    internal static void Reset() => s_all.Clear();
}
