/*
 * Places an object at the height of the sea from SubdivisionWater, and also tilts it to the wave
 * if m_useWaterNormal is set. With m_float, OnUpdate adds an offset that grows with the change in
 * water height since the last update and then fades. OnEnable takes the height from which the
 * first of these changes is measured.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Keeps its object on the waves. A floating object overshoots a little when the water rises or falls.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class FollowWater : Behaviour
{
    /// <summary>The share of an overshoot that is left after a second.</summary>
    private const float LeftAfterSecond = 0.05f;

    [Bound] private bool m_useWaterNormal;
    [Bound] private bool m_float;
    [Bound] private float m_minOffset;
    [Bound] private float m_maxOffset;
    [Bound] private float m_reactionSpeed;
    private float m_offset, m_oldHeight;

    protected override void OnEnable()
    {
        if (m_float && SubdivisionWater.Instance is { } water)
            m_oldHeight = water.Height(Transform.Position.X, Transform.Position.Z);
    }

    protected override void OnUpdate()
    {
        if (SubdivisionWater.Instance is not { } water)
            return;
        var at = Transform.Position;
        var height = 0f;
        if (m_useWaterNormal)
        {
            var wave = water.NormalAndHeight(at.X, at.Z);
            height = wave.W;
            var up = Vector3.Normalize(new Vector3(wave.X, wave.Y, wave.Z));
            var axis = Vector3.Cross(Transform.Up, up);
            // This is the shortest turn from the object's up to the wave's. As the left factor it
            // acts in world space, after the present rotation.
            Transform.Rotation = Quaternion.Normalize(new Quaternion(axis, 1 + Vector3.Dot(Transform.Up, up))) * Transform.Rotation;
        }
        else
        {
            height = water.Height(at.X, at.Z);
        }
        if (m_float && GameTime.Delta > 0)
        {
            // Pow makes the fading independent of the frame rate: half a second leaves 0.05^0.5,
            // about 22 percent.
            m_offset = (m_offset + (height - m_oldHeight) * m_reactionSpeed) * MathF.Pow(LeftAfterSecond, GameTime.Delta);
            m_offset = MathF.Max(MathF.Min(m_offset, m_maxOffset), m_minOffset);
            m_oldHeight = height;
        }
        Transform.Position = at with { Y = height + m_offset };
    }
}
