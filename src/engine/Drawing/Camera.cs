using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws the world as seen from its object's position along its forward direction.</summary>
public sealed class Camera : Behaviour
{
    private static readonly List<Camera> s_all = [];

    [Bound] private float m_fieldOfView = 50;
    [Bound] private float m_near = 0.1f;
    [Bound] private float m_far = 1000;
    [Bound] private bool m_isOrthographic;
    [Bound] private float m_orthographicSize = 5;
    [Bound] private int m_order;
    [Bound] private int m_layers = -1;
    [Bound] private Colour? m_background;
    [Bound] private float m_aspect;
    [Bound] private bool m_draws = true;
    private RenderTexture? m_target;

    /// <summary>The vertical field of view, in degrees.</summary>
    public float FieldOfView { get => m_fieldOfView; set => m_fieldOfView = Math.Clamp(value, 1, 179); }

    public float Near { get => m_near; set => m_near = value; }

    public float Far { get => m_far; set => m_far = value; }

    /// <summary>Whether it draws without perspective.</summary>
    public bool IsOrthographic { get => m_isOrthographic; set => m_isOrthographic = value; }

    /// <summary>Half the height of the visible area, for a camera without perspective.</summary>
    public float OrthographicSize { get => m_orthographicSize; set => m_orthographicSize = value; }

    /// <summary>Cameras with a higher order draw later, over the others.</summary>
    public int Order { get => m_order; set => m_order = value; }

    /// <summary>The layers that it draws, a bit for each.</summary>
    public int Layers { get => m_layers; set => m_layers = value; }

    /// <summary>The colour that fills the picture before it draws; null to draw over the existing picture.</summary>
    public Colour? Background { get => m_background; set => m_background = value; }

    /// <summary>The texture to draw into; null for the screen.</summary>
    public RenderTexture? Target { get => m_target; set => m_target = value; }

    /// <summary>Whether it draws at all; off for a camera that is only used for its matrices.</summary>
    public bool Draws { get => m_draws; set => m_draws = value; }

    /// <summary>Raised when it has drawn its picture, which can then be captured.</summary>
    public event Action? Rendered;

    internal void RaiseRendered()
    {
        try { Rendered?.Invoke(); }
        catch (Exception e) { Log.Exception(e, this); }
    }

    /// <summary>The ratio of width to height; that of the picture unless it is set.</summary>
    public float Aspect
    {
        get => m_aspect > 0 ? m_aspect : PixelWidth / (float)PixelHeight;
        set => m_aspect = value;
    }

    public int PixelWidth => m_target?.Width ?? Device.ScreenWidth;

    public int PixelHeight => m_target?.Height ?? Device.ScreenHeight;

    /// <summary>The first active camera tagged "MainCamera", else the first that draws to the screen.</summary>
    public static Camera? Main
    {
        get
        {
            Camera? first = null;
            foreach (var camera in s_all)
            {
                if (camera.Object.Tag == "MainCamera")
                    return camera;
                if (camera.m_target == null && camera.m_draws && (first == null || camera.m_order < first.m_order))
                    first = camera;
            }
            return first;
        }
    }

    /// <summary>All enabled cameras.</summary>
    public static IReadOnlyList<Camera> All => s_all;

    // For loops in each frame: enumerating the interface would allocate.
    internal static List<Camera> AllList => s_all;

    protected internal override void OnEnable() => s_all.Add(this);

    protected internal override void OnDisable() => s_all.Remove(this);

    public Matrix4x4 WorldToCamera =>
        Matrix4x4.CreateTranslation(-Transform.Position) * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Transform.Rotation));

    /// <summary>The matrix from the camera's space to the picture, in which x, y and depth go from -1 to 1.</summary>
    public Matrix4x4 Projection
    {
        get
        {
            var (near, far) = (m_near, Math.Max(m_far, m_near + 0.001f));
            if (m_isOrthographic)
            {
                return new Matrix4x4(
                    1 / (m_orthographicSize * Aspect), 0, 0, 0,
                    0, 1 / m_orthographicSize, 0, 0,
                    0, 0, 2 / (far - near), 0,
                    0, 0, -(far + near) / (far - near), 1);
            }
            var scale = 1 / MathF.Tan(m_fieldOfView * MathF.PI / 360);
            return new Matrix4x4(
                scale / Aspect, 0, 0, 0,
                0, scale, 0, 0,
                0, 0, (far + near) / (far - near), 1,
                0, 0, -2 * far * near / (far - near), 0);
        }
    }

    public Matrix4x4 ViewProjection => WorldToCamera * Projection;

    /// <summary>
    /// Converts a world position to the picture, from 0,0 in the lower left corner to 1,1. Z is the distance from the camera; it is negative behind
    /// the camera, where x and y are mirrored.
    /// </summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var view = Vector3.Transform(world, WorldToCamera);
        var clip = Vector4.Transform(new Vector4(view, 1), Projection);
        var w = Math.Abs(clip.W) < 1e-6f ? 1e-6f : clip.W;
        return new Vector3(clip.X / w / 2 + 0.5f, clip.Y / w / 2 + 0.5f, view.Z);
    }

    public Vector3 WorldToScreen(Vector3 world) => WorldToViewport(world) * new Vector3(PixelWidth, PixelHeight, 1);

    /// <summary>The world position at a point of the picture, so far in front of the camera.</summary>
    public Vector3 ViewportToWorld(Vector2 point, float distance)
    {
        var half = m_isOrthographic ? m_orthographicSize : distance * MathF.Tan(m_fieldOfView * MathF.PI / 360);
        var local = new Vector3((point.X * 2 - 1) * half * Aspect, (point.Y * 2 - 1) * half, distance);
        return Transform.Position + Vector3.Transform(local, Transform.Rotation);
    }

    public Vector3 ScreenToWorld(Vector2 point, float distance) => ViewportToWorld(point / new Vector2(PixelWidth, PixelHeight), distance);

    public Ray ViewportRay(Vector2 point)
    {
        var from = m_isOrthographic ? ViewportToWorld(point, 0) : Transform.Position;
        return new Ray(from, ViewportToWorld(point, 1) - from);
    }

    public Ray ScreenRay(Vector2 point) => ViewportRay(point / new Vector2(PixelWidth, PixelHeight));

    /// <summary>How many pixels one world unit covers at a position.</summary>
    public float PixelsPerUnit(Vector3 at)
    {
        if (m_isOrthographic)
            return PixelHeight / (2 * m_orthographicSize);
        var distance = Math.Max(m_near, Vector3.Dot(at - Transform.Position, Transform.Forward));
        return PixelHeight / (2 * distance * MathF.Tan(m_fieldOfView * MathF.PI / 360));
    }
}
