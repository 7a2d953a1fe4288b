/*
 * Rebuilds a flat ribbon each frame from the points that Aiming has computed, and hides it when
 * there is no path or the shot is being cancelled. TargetAreaVisualisation builds on it and calls
 * DoUpdate from its own late update before it places its mark.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the shot's path as a ribbon, coloured by whether it would hit.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public class ArcTrajectory : AimingVisualization
{
    [Bound] private Colour m_canHit = new(0, 1, 0, 0.5f);
    [Bound] private Colour m_cantHit = new(1, 0, 0, 0.5f);
    [Bound] private Colour m_arcMoving = new(1, 1, 0, 0.5f);
    [Bound] private float m_arcHalfWidth = 0.03f;
    private FlatMesh m_mesh = null!;
    private bool m_moving;

    protected override void OnCreate() => m_mesh = new FlatMesh(Object);

    protected override void OnDestroy() => m_mesh.Dispose();

    public void SetMoving(bool moving) => m_moving = moving;

    protected override void OnLateUpdate() => DoUpdate();

    protected void DoUpdate()
    {
        // A ribbon needs at least one segment, hence two points.
        if (Aiming.Instance is not { Trajectory: { Count: >= 2 } way } aiming || IsCancelling)
        {
            m_mesh.Shown = false;
            return;
        }
        m_mesh.Shown = true;
        // A possible hit wins over m_moving, which only replaces the colour for a miss.
        var paint = (aiming.TrajectoryCanHit ? m_canHit : m_moving ? m_arcMoving : m_cantHit).Premultiplied;
        m_mesh.Reserve(way.Count * 2, (way.Count - 1) * 6);
        // Taken from the first segment and used for the whole path. A path that starts straight up
        // gives zero, and so an invisible ribbon.
        var side = VectorMath.NormalizeOrZero(Vector3.Cross(Vector3.UnitY, way[1] - way[0])) * m_arcHalfWidth;
        for (var i = 0; i < way.Count; i++)
        {
            m_mesh.Positions[2 * i] = way[i] - side;
            m_mesh.Positions[2 * i + 1] = way[i] + side;
            m_mesh.Colours[2 * i] = m_mesh.Colours[2 * i + 1] = paint;
        }
        m_mesh.Upload(m_mesh.WriteRibbonTriangles(way.Count));
    }
}
