/*
 * Bobs and tilts an object by treating 2D noise as a height field that drifts past it with time.
 * The height at the sampled point becomes the local Y, and the slopes towards two nearby points
 * become the X and Z angles, so tilt and height agree.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Moves the ship in the shipyard as if on small waves.</summary>
public sealed class ShipyardShipRocking : Behaviour
{
    private const float Delta = 0.1f;

    [Bound] private Vector2 m_waveScale = Vector2.One;
    [Bound] private Vector2 m_waveVelocity = Vector2.One;
    [Bound] private float m_waveAmplitude = 0.1f;
    [Bound] private float m_yRotation = 130;
    private readonly SimplexNoise2D m_noise = new(0);

    protected override void OnEnable() => OnUpdate();

    protected override void OnUpdate()
    {
        var at = GameTime.SinceSceneLoad * m_waveVelocity * m_waveScale;
        var here = m_waveAmplitude * m_noise.Generate(at.X, at.Y);
        var aside = m_waveAmplitude * m_noise.Generate(at.X + m_waveScale.X * Delta, at.Y);
        var ahead = m_waveAmplitude * m_noise.Generate(at.X, at.Y + m_waveScale.Y * Delta);
        static float Degrees(float slope) => MathF.Atan(slope) * (180 / MathF.PI);
        // A height difference of 0.01 over Delta is a slope of 0.1, which gives about 5.7 degrees.
        Transform.LocalAngles = new Vector3(Degrees((here - aside) / Delta), m_yRotation, Degrees((ahead - here) / Delta));
        Transform.LocalPosition = Transform.LocalPosition with { Y = here };
    }
}
