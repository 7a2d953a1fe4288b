/*
 * Sets the height of a transform, m_root or the object's own, to that of the drawn water plus an
 * offset. OnCreate stores the offset and the first rotation, and OnDraw uses both for each camera
 * draw.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Keeps its object on the water, just before it is drawn.</summary>
public sealed class WaterSurfaceFloater : Behaviour
{
    [Bound] private Transform? m_root;
    [Bound] private bool m_useWaterNormal;

    /// <summary>Keep the height above the water that the object begins with.</summary>
    [Bound] private bool m_useLocalOffset = true;
    [Bound] private float m_waterOffset;

    private Quaternion m_originalOrientation;

    private Transform Root => m_root ?? Transform;

    protected override void OnCreate()
    {
        // The starting world height replaces the bound offset, so an object created at Y 2 stays 2
        // above the water.
        if (m_useLocalOffset)
            m_waterOffset = Root.Position.Y;
        m_originalOrientation = Root.Rotation;
    }

    protected override void OnDraw(Camera camera)
    {
        if (SubdivisionWater.Instance is not { } water)
            return;
        var place = Root.Position;
        if (m_useWaterNormal)
        {
            var under = water.NormalAndHeight(place.X, place.Z);
            Root.Position = place with { Y = under.W + m_waterOffset };
            // The tilt starts from the stored rotation, not the present one, so that tilts don't
            // add up from draw to draw.
            Root.Rotation = SceneExtensions.TurnUpTo(Vector3.Normalize(new Vector3(under.X, under.Y, under.Z))) * m_originalOrientation;
        }
        else
        {
            Root.Position = place with { Y = water.Height(place.X, place.Z) + m_waterOffset };
        }
    }
}
