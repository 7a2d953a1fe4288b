using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Draws the sea up to the horizon. Its grid moves with the camera and is finer near it. The heights come from <see cref="Heights"/>, which ships and buoys use
/// too.
/// </summary>
public sealed class SeaSurface : Renderer
{
    private const int CoarseRows = 84, CoarseColumns = 48, Finer = 2;
    private const float Horizon = 900, ShoreReach = 3.2f;

    /// <summary>A vertex stores its distance from land in such parts of a unit; the fractional part is the shadow there.</summary>
    private const float LandSteps = 32;

    private static readonly string[] s_keywords = ["", "WAKE", "SHORE", "SHORE WAKE"];
    private static RenderTexture? s_mirror;

    [Bound] private float m_calm;
    private Vector3[] m_points = [], m_normals = [];
    private byte[] m_kinds = [];
    private int[] m_indices = [];
    private readonly int[] m_counts = new int[4];
    private readonly Mesh m_mesh = new() { Name = "sea", Bounds = Bounds.Everywhere };
    private readonly SeaFoam m_foam = new();
    private readonly Material[] m_materials = new Material[4];
    private ISeaHeights m_heights = new SeaWaves();
    private FrameWorker? m_worker;
    private View m_view;
    private bool m_isFine;

    /// <summary>The view for which the grid is computed.</summary>
    private readonly record struct View(Vector3 Eye, Vector3 Forward, Vector2 Ahead, float FieldOfView, float Aspect);

    /// <summary>The sea of the current scene.</summary>
    public static SeaSurface? Current { get; private set; }

    public ISeaHeights Heights { get => m_heights; set => m_heights = value; }

    private int Rows => m_isFine ? CoarseRows * Finer : CoarseRows;

    private int Columns => m_isFine ? CoarseColumns * Finer : CoarseColumns;

    /// <summary>Whether the grid is finer, which shows distant waves better but takes four times as long; for pictures.</summary>
    public bool IsFine
    {
        get => m_isFine;
        set
        {
            m_worker?.Finish();
            m_isFine = value;
            m_points = [];
        }
    }

    /// <summary>The distance from land, 0 on land; null on the open sea.</summary>
    public MapGrid? Land { get; set; }

    /// <summary>The shadows of the land on the water, from 0 to 1; null until they have been computed.</summary>
    public MapGrid? Shadows { get; set; }

    /// <summary>How calm the water is: 1 in a harbour, with small waves and no crests.</summary>
    public float Calm
    {
        get => m_calm;
        set
        {
            m_calm = value;
            m_heights = new SeaWaves(1 - 0.78f * value);
        }
    }

    public SeaFoam Foam => m_foam;

    public float Height(float x, float z) => m_heights.At(x, z).W;

    private protected override Material DefaultMaterial() => m_materials[0];

    public override Bounds WorldBounds => Bounds.Everywhere;

    protected internal override void OnCreate()
    {
        for (var i = 0; i < 4; i++)
        {
            m_materials[i] = new Material("sea") { Name = "sea", Culling = Culling.None, Queue = -1000 };
            foreach (var keyword in s_keywords[i].Split(' ', StringSplitOptions.RemoveEmptyEntries))
                m_materials[i].SetKeyword(keyword, true);
        }
        if (m_calm > 0)
            Calm = m_calm;
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Current = this;
    }

    protected internal override void OnDisable()
    {
        base.OnDisable();
        m_worker?.Dispose();
        m_worker = null;
        if (Current == this)
            Current = null;
    }

    /// <summary>Takes the heights from the scene's component that computes the waves, if there is one.</summary>
    protected internal override void OnStart()
    {
        if (Scenes.FindOne<ISeaHeights>() is { } heights)
            m_heights = heights;
    }

    internal override void OnSeen(Camera camera)
    {
        var forward = camera.Transform.Forward;
        var ahead = new Vector2(forward.X, forward.Z);
        ahead = ahead.LengthSquared() > 1e-6f ? Vector2.Normalize(ahead) : Vector2.UnitY;
        var eye = camera.Transform.Position;
        // Another thread computes the grid while this one draws the foam and everything that comes before the sea.
        m_worker ??= new FrameWorker("Sea", () => Spread(m_view));
        m_worker.Finish();
        MakeRoom();
        m_view = new View(eye, forward, ahead, camera.FieldOfView, camera.Aspect);
        m_worker.Start();
        m_foam.Paint(new Vector2(eye.X, eye.Z), ahead);
        var mirrors = m_calm > 0.5f;
        foreach (var material in m_materials)
            material.SetKeyword("MIRROR", mirrors);
        if (mirrors)
            Drawing.DrawMirror(camera, s_mirror = Fit(s_mirror, camera));
    }

    private void MakeRoom()
    {
        if (m_points.Length > 0)
            return;
        (m_points, m_normals) = (new Vector3[(Rows + 1) * (Columns + 1)], new Vector3[(Rows + 1) * (Columns + 1)]);
        (m_kinds, m_indices) = (new byte[Rows * Columns], new int[Rows * Columns * 6]);
    }

    /// <summary>Keeps the texture for reflections at a third of the picture's size: ripples distort them anyway.</summary>
    private static RenderTexture Fit(RenderTexture? mirror, Camera camera)
    {
        mirror ??= new RenderTexture(1, 1) { Name = "mirror" };
        mirror.Resize(Math.Max(1, camera.PixelWidth / 3), Math.Max(1, camera.PixelHeight / 3));
        return mirror;
    }

    /// <summary>Computes the grid: rows that are evenly spaced in the picture, with the heights of the waves.</summary>
    private void Spread(in View view)
    {
        var (eye, ahead) = (view.Eye, view.Ahead);
        var height = MathF.Max(0.5f, eye.Y);
        var pitch = -MathF.Asin(Math.Clamp(view.Forward.Y, -1, 1));
        var half = view.FieldOfView * MathF.PI / 360;
        var wide = MathF.Tan(half) * view.Aspect;
        // From the lowest line of the picture up to the horizon, with a margin for the picture's corners and for high waves.
        var lowest = Math.Clamp(pitch + half + 0.12f, 0.3f, 2.9f);
        var right = new Vector2(ahead.Y, -ahead.X);
        var foot = new Vector2(eye.X, eye.Z);
        var slack = 0.6f + 0.1f * height;
        for (var i = 0; i <= Rows; i++)
        {
            var angle = lowest * (1 - MathF.Pow(i / (float)Rows, 0.62f));
            var distance = i == Rows ? Horizon : MathF.Min(Horizon * 0.8f, height * MathF.Cos(angle) / MathF.Max(1e-5f, MathF.Sin(angle)));
            var depth = MathF.Max(0, distance * MathF.Cos(pitch) + height * MathF.Sin(pitch));
            var reach = depth * wide * 1.06f + slack;
            var line = foot + ahead * distance;
            for (var j = 0; j <= Columns; j++)
            {
                var at = line + right * (reach * (j * 2f / Columns - 1));
                var index = i * (Columns + 1) + j;
                var far = Vector2.DistanceSquared(at, foot);
                var wave = far < 250 * 250 ? m_heights.At(at.X, at.Y) : new Vector4(0, 1, 0, 0);
                var fade = 1 / (1 + 0.0009f * far);
                var land = Land == null ? m_calm > 0 ? 9 - 7 * m_calm : 99 : Inside(at) ? Land.Sample(at.X, at.Y) : 99;
                m_points[index] = new Vector3(at.X, wave.W * fade, at.Y);
                var shadow = Shadows is { } shadows && MathF.Max(MathF.Abs(at.X), MathF.Abs(at.Y)) < shadows.Size / 2 ? shadows.Sample(at.X, at.Y) : 0;
                m_normals[index] = new Vector3(wave.X * fade, MathF.Floor(MathF.Max(land, 0) * LandSteps) + 0.9f * shadow, wave.Z * fade);
            }
        }
    }

    private bool Inside(Vector2 at) => MathF.Max(MathF.Abs(at.X), MathF.Abs(at.Y)) < Land!.Size / 2;

    /// <summary>Sorts the cells of the grid into four groups, each with its own shader: most of the sea needs neither surf nor wakes.</summary>
    private void Sort()
    {
        Array.Clear(m_counts);
        var land = Land != null;
        for (var i = 0; i < Rows; i++)
        {
            for (var j = 0; j < Columns; j++)
            {
                var a = i * (Columns + 1) + j;
                var (p, q, r, s) = (m_points[a], m_points[a + 1], m_points[a + Columns + 1], m_points[a + Columns + 2]);
                var (minX, maxX) = (MathF.Min(MathF.Min(p.X, q.X), MathF.Min(r.X, s.X)), MathF.Max(MathF.Max(p.X, q.X), MathF.Max(r.X, s.X)));
                var (minZ, maxZ) = (MathF.Min(MathF.Min(p.Z, q.Z), MathF.Min(r.Z, s.Z)), MathF.Max(MathF.Max(p.Z, q.Z), MathF.Max(r.Z, s.Z)));
                var kind = m_foam.IsPainted(minX, minZ, maxX, maxZ) ? 1 : 0;
                if (land && MathF.Min(MathF.Min(m_normals[a].Y, m_normals[a + 1].Y), MathF.Min(m_normals[a + Columns + 1].Y, m_normals[a + Columns + 2].Y)) < ShoreReach * LandSteps)
                    kind |= 2;
                m_kinds[i * Columns + j] = (byte)kind;
                m_counts[kind]++;
            }
        }
        Span<int> next = [0, m_counts[0] * 6, (m_counts[0] + m_counts[1]) * 6, (m_counts[0] + m_counts[1] + m_counts[2]) * 6];
        for (var cell = 0; cell < m_kinds.Length; cell++)
        {
            var a = cell / Columns * (Columns + 1) + cell % Columns;
            ref var at = ref next[m_kinds[cell]];
            m_indices[at++] = a;
            m_indices[at++] = a + Columns + 1;
            m_indices[at++] = a + 1;
            m_indices[at++] = a + 1;
            m_indices[at++] = a + Columns + 1;
            m_indices[at++] = a + Columns + 2;
        }
    }

    internal override void Paint(in DrawView view)
    {
        m_worker?.Finish();
        Sort();
        m_mesh.Positions = m_points;
        m_mesh.Normals = m_normals;
        m_mesh.Triangles = m_indices;
        var values = Values;
        values.Set("time", (float)(GameTime.Time % 3600));
        values.Set("calm", m_calm);
        values.Set("ripples", SeaTextures.Ripples);
        values.Set("foam", m_foam.Map);
        values.Set("mirror", s_mirror);
        values.Set("pixels", new Vector2(1f / (view.Camera?.PixelWidth ?? 1), 1f / (view.Camera?.PixelHeight ?? 1)));
        values.Set("foamArea", new Vector4(m_foam.Centre, 1 / SeaFoam.Reach, 0));
        var first = 0;
        for (var kind = 0; kind < 4; kind++)
        {
            if (m_counts[kind] == 0)
                continue;
            m_materials[kind].Use(view.ViewProjection, values);
            m_mesh.Draw(first, m_counts[kind] * 6);
            first += m_counts[kind] * 6;
        }
        // Let the graphics library begin with the water while this thread prepares the ships.
        Gpu.Flush();
    }
}
