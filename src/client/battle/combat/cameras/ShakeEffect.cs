using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>One thing that shakes the camera, such as an explosion.</summary>
/// <param name="frequency">Swings a second.</param>
/// <param name="amplitude">World units.</param>
/// <param name="decay">The exponent by which the strength changes in a second; negative to let it fade.</param>
/// <param name="minRadius">Up to this distance the camera shakes fully.</param>
/// <param name="maxRadius">From this distance on it doesn't shake.</param>
public sealed class ShakeEffect(Vector3 position, float frequency, float amplitude, float decay, float minRadius, float maxRadius)
{
    private static readonly SimplexNoise2D s_noise = new(1);

    private float m_shakeTime, m_shakePhase = 1;

    public bool IsDone => m_shakePhase < 0.01f;

    public void Update()
    {
        m_shakeTime += GameTime.Delta;
        m_shakePhase = MathF.Exp(m_shakeTime * decay);
    }

    /// <summary>By how much the effect moves a point.</summary>
    public Vector3 Apply(Vector3 point, float seed)
    {
        if (maxRadius == minRadius)
            return Vector3.Zero;
        var near = Math.Clamp((Vector3.Distance(point, position) - maxRadius) / (minRadius - maxRadius), 0, 1);
        var u = GameTime.SinceSceneLoad * frequency + seed;
        // The noise goes from -1 to 1, while the amplitude is the whole range.
        return near * m_shakePhase * amplitude / 2 * new Vector3(s_noise.Generate(u, 0), s_noise.Generate(0, u), s_noise.Generate(u, u));
    }
}
