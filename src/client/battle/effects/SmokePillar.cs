/*
 * Keeps a list of points that rise from the object and draws them as a ribbon turned to the
 * camera. Each update adds a point at the source when enough time has passed, lifts the older ones
 * and rebuilds the mesh from the list. The index of a point stands for its height: it decides how
 * faded the point is and when it is dropped. Positions are in world space, so smoke already
 * released stays behind when the source moves.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A column of smoke: a ribbon through points that rise, wiggle and fade.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class SmokePillar : Behaviour
{
    [Bound] private float m_maxHeight = 10;
    [Bound] private float m_speed = 2;

    /// <summary>World units between two points.</summary>
    [Bound] private float m_granularity = 0.2f;
    [Bound] private float m_width = 0.3f;
    [Bound] private float m_wiggleSpeed = 0.4f;
    [Bound] private float m_wiggleStrength = 0.12f;
    [Bound] private Colour m_colour = Colour.Parse("#3A3F46/0.85");

    /// <summary>The points, the newest first. That one stays at the source.</summary>
    private readonly List<(Vector3 Position, float Time)> m_points = [];
    private readonly SimplexNoise2D m_noise = new(1u << 31);
    private FlatMesh m_mesh = null!;
    private float m_time, m_timeSinceLastPoint;

    public int PointCount => m_points.Count;

    protected override void OnCreate()
    {
        m_mesh = new FlatMesh(Object, Texture.Noise, "smoke");
        m_mesh.Material.Set("_DistortionTex", Texture.Noise);
        m_mesh.Material.Set("_DistortionTex_ST", new Vector4(0.4f, 0.22f, 0, 0));
        m_mesh.Material.Set("_MainTex_ST", new Vector4(0.6f, 0.35f, 0, 0));
    }

    protected override void OnStart()
    {
        // OnUpdate writes to index 0 even when it adds no point, so the list must hold one before
        // the first update.
        m_points.Add((Transform.Position, 0));
    }

    protected override void OnDestroy() => m_mesh?.Dispose();

    protected override void OnUpdate()
    {
        m_time += GameTime.Delta;
        m_timeSinceLastPoint += GameTime.Delta;
        // With the defaults, 0.2 / 2 gives a new point every 0.1 seconds, and the limit below is
        // 10 / 0.2 = 50 points.
        var interval = m_granularity / m_speed;
        if (m_timeSinceLastPoint >= interval)
        {
            // The empty entry is filled further down in the same update. Inserting it pushes the
            // former source point to index 1, from where it starts to rise.
            m_points.Insert(0, default);
            if (m_points.Count > (int)MathF.Ceiling(m_maxHeight / m_granularity))
                m_points.RemoveAt(m_points.Count - 1);
            // Only one point is added per update, so the time left over counts towards the next.
            m_timeSinceLastPoint -= interval;
        }
        m_points[0] = (Transform.Position, m_time);
        for (var i = 1; i < m_points.Count; i++)
            m_points[i] = (m_points[i].Position + new Vector3(0, m_speed * GameTime.Delta, 0), m_points[i].Time);
        Draw((SimpleCamera.Instance?.Camera ?? Camera.Main)?.Transform.Position ?? Vector3.Zero);
    }

    /// <summary>The opacity of a point: 1 at the source, 0 at the top. A new pillar fades in as a whole.</summary>
    internal float Opacity(int point) =>
        Math.Clamp(1 - point * m_granularity / m_maxHeight - MathF.Max(1 - m_time * m_speed / m_maxHeight, 0), 0, 1);

    private void Draw(Vector3 eye)
    {
        m_mesh.Reserve(m_points.Count * 2, m_points.Count * 6);
        for (var i = 0; i < m_points.Count; i++)
        {
            var (at, born) = m_points[i];
            // Level and at right angles to the view. It is zero when the eye is straight above the
            // point, and the ribbon then has no width there.
            var side = VectorMath.NormalizeOrZero(Vector3.Cross(eye - at, Vector3.UnitY));
            var across = (born / m_granularity + m_time) * m_wiggleSpeed;
            var along = m_time * m_wiggleSpeed;
            m_mesh.Positions[2 * i] = at - side * (m_width / 2 + m_wiggleStrength * m_noise.Generate(along - 0.5f, across));
            m_mesh.Positions[2 * i + 1] = at + side * (m_width / 2 + m_wiggleStrength * m_noise.Generate(along + 0.5f, across));
            // V comes from the time of birth, so the texture rises with its point.
            m_mesh.Uv[2 * i] = new Vector2(0, born * m_speed);
            m_mesh.Uv[2 * i + 1] = new Vector2(1, born * m_speed);
            m_mesh.Colours[2 * i] = m_mesh.Colours[2 * i + 1] = m_colour.WithAlpha(m_colour.A * Opacity(i)).Premultiplied;
        }
        m_mesh.Upload(m_mesh.WriteRibbonTriangles(m_points.Count));
    }
}
