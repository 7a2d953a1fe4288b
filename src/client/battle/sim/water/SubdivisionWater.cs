using System.Numerics;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Waves;

namespace Zorth.Client.Battle.Sim;

/// <summary>The sea of the current map: it gives the height and the normal of the waves at any point, by default at the time of this frame.</summary>
[UpdateOrder(UpdateOrders.Water)]
public sealed class SubdivisionWater : SingletonBehaviour<SubdivisionWater>, ISeaHeights
{
    private float m_currentTime;
    private SeaSurface? m_surface;

    /// <summary>The waves, which the server computes in the same way.</summary>
    public WaveField Field { get; private set; } = null!;

    protected override void OnCreate()
    {
        base.OnCreate();
        var map = PlayedMap.MapData is { } row ? MapFiles.Load(row.FileName) : null;
        var drift = PlayedMap.WaveSpeed;
        Field = MapSimulation.MakeWaves(map, PlayedMap.WaveScale, new Vector2(drift.x, drift.y), PlayedMap.WaveAmpMult, PlayedMap.WaveAmpShift);
        UpdateTime();
    }

    // The sea is drawn with the same heights that ships and shells use.
    protected override void OnStart()
    {
        m_surface = GetInChildren<SeaSurface>(true) ?? SeaSurface.Current;
        m_surface?.Heights = this;
    }

    /// <summary>Sets whether the sea is drawn with a finer mesh, for pictures by the free camera.</summary>
    public void SetCaptureQuality(bool enable) => m_surface?.IsFine = enable;

    protected override void OnUpdate() => UpdateTime();

    Vector4 ISeaHeights.At(float x, float z) => NormalAndHeight(x, z);

    private void UpdateTime()
    {
        // Without a connection, as in a test scene, the game's own time moves the sea.
        m_currentTime = SyncedTime.Connection == null ? (float)GameTime.Time : SyncedTime.FrameFixedNow.SecondsWrapped;
        Field.Cover(m_currentTime, MapSimulation.WaveSeconds);
    }

    /// <summary>The height that is drawn at the current time. In a storm it is greater than the one that ships and shells use.</summary>
    public float Height(float x, float z) => Field.Height(x, z, m_currentTime) * Swell(x, z);

    private static float Swell(float x, float z) => 1 + 0.8f * Storm.At(x, z);

    /// <summary>The height that ships and shells use at a time, without the storm.</summary>
    public float Height(float x, float z, float time) => Field.Height(x, z, time);

    /// <summary>Sets the height of every point to that of the drawn water.</summary>
    public void Height(Span<Vector3> points)
    {
        foreach (ref var point in points)
            point.Y = Height(point.X, point.Z);
    }

    public float HeightAccurate(float x, float z, float time) => Field.HeightAccurate(x, z, time);

    public Vector3 Normal(float x, float z, float time) => Field.Normal(x, z, time);

    /// <summary>The normal of the drawn water, with its height in W.</summary>
    public Vector4 NormalAndHeight(float x, float z)
    {
        var calm = Field.NormalAndHeight(x, z, m_currentTime);
        return Swell(x, z) is > 1 and var swell ? new Vector4(Vector3.Normalize(new Vector3(calm.X * swell, calm.Y, calm.Z * swell)), calm.W * swell) : calm;
    }

    public Vector4 NormalAndHeightAccurate(float x, float z) => Field.NormalAndHeightAccurate(x, z, m_currentTime);

    public float SampleAmplitude(float x, float z) => Field.SampleAmplitude(x, z);

    public bool IsOverWater(Vector3 point, float time) => Field.IsOverWater(point, time);
}
