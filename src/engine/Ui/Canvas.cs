using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// The root of a part of the user interface, or a layer inside one. A root without a camera covers the screen, its world positions are screen points;
/// one with a camera covers the camera's view, or stands in the world as any object does.
/// </summary>
public sealed class Canvas : Behaviour
{
    /// <summary>Screens are laid out for this many units from bottom to top.</summary>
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

    /// <summary>Canvases are drawn by their order, higher ones in front; on a camera's canvas a negative one lies behind the solid things. Set on a nested canvas it leaves the tree's order.</summary>
    public int Order
    {
        get => m_order ?? (Above is { } above ? above.Order : 0);
        set => m_order = value;
    }

    /// <summary>Whether it is a layer of its own rather than a part of the canvas around it.</summary>
    public bool HasOwnOrder => m_order != null;

    /// <summary>Puts a nested canvas back into the tree's order.</summary>
    public void UseTreeOrder() => m_order = null;

    /// <summary>The camera that sees this canvas; null on the screen.</summary>
    public Camera? Camera
    {
        get => IsRoot ? m_camera : Root.m_camera;
        set
        {
            m_camera = value;
            Fit();
        }
    }

    /// <summary>Pixels a canvas unit; follows the height of the screen, or of its camera's picture, until it is set.</summary>
    public float PixelsPerUnit
    {
        get => !IsRoot ? Root.PixelsPerUnit : m_pixelsPerUnit > 0 ? m_pixelsPerUnit : (m_camera?.PixelHeight ?? Device.ScreenHeight) / Height;
        set
        {
            m_pixelsPerUnit = value;
            Fit();
        }
    }

    /// <summary>How far before its camera the canvas stands.</summary>
    public float Distance
    {
        get => m_distance;
        set
        {
            m_distance = value;
            Fit();
        }
    }

    /// <summary>Whether a canvas with a camera keeps its own place in the world instead of covering the view.</summary>
    public bool InWorld
    {
        get => m_inWorld;
        set => m_inWorld = value;
    }

    /// <summary>Whether pointers meet what has this canvas as its nearest.</summary>
    public bool TakesPointers
    {
        get => m_takesPointers;
        set => m_takesPointers = value;
    }

    /// <summary>Also quick presses on what has only just come up, see <see cref="Presses"/>: for the controls of a battle. The nearest canvas says it.</summary>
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

    /// <summary>All canvases that are on, in no order.</summary>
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

    /// <summary>Gives a root the size and place of the screen or of its camera's view.</summary>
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
