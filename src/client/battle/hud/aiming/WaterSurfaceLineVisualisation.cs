/*
 * Builds a strip of fixed length once and then moves it every frame. OnStart writes colours and
 * triangles, which do not change later, so OnLateUpdate uploads only positions. Skill and
 * PlayerBoat must be set before OnStart, which reads both.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a line on the water from the ship towards the aim. It has another colour up to the distance at which the shot is armed.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class WaterSurfaceLineVisualisation : AimingVisualization
{
    private const float AimingLineLength = 10;
    private const float AimingLineWidth = 0.2f;
    /// <summary>
    /// The index of the last pair of vertices: 10 / 0.2 - 1 = 49, so there are 50 pairs.
    /// </summary>
    private const int Last = (int)(AimingLineLength / AimingLineWidth) - 1;
    private const float Lift = 0.05f;

    [Bound] private Colour m_armed = new(0, 1, 0);
    [Bound] private Colour m_unarmed = new(1, 0, 0);
    private FlatMesh m_mesh = null!;

    protected override void OnStart()
    {
        m_mesh = new FlatMesh(Object);
        m_mesh.Reserve((Last + 1) * 2, Last * 6);
        // As a share of the line: an arming distance of 4 gives 0.4, so pairs 0 to 19 are unarmed.
        // Without a distance the whole line is armed.
        var unarmed = (Skill.Static.ArmingDistance ?? 0) / AimingLineLength;
        for (var i = 0; i <= Last; i++)
        {
            var share = i / (float)Last;
            var colour = share < unarmed ? m_unarmed : m_armed;
            // The cube keeps most of the line strong and fades it near the end: 0.875 of the alpha
            // halfway, 0 at the last pair.
            m_mesh.Colours[2 * i] = m_mesh.Colours[2 * i + 1] = colour.WithAlpha(colour.A * (1 - share * share * share)).Premultiplied;
        }
        Place();
        m_mesh.Upload(m_mesh.WriteRibbonTriangles(Last + 1));
    }

    protected override void OnDestroy() => m_mesh?.Dispose();

    protected override void OnLateUpdate()
    {
        m_mesh.Shown = !IsCancelling;
        Place();
        m_mesh.UploadPositions();
    }

    private void Place()
    {
        var ship = VectorMath.Flat(PlayerBoat.Transform.Position);
        // Without Aiming the target is the ship itself, so the direction is zero and the line
        // shrinks to a point.
        var line = VectorMath.NormalizeOrZero(VectorMath.Flat(Aiming.Instance?.ReticlePosition ?? ship) - ship) * AimingLineLength;
        var side = VectorMath.NormalizeOrZero(new Vector3(line.Z, 0, -line.X)) * (AimingLineWidth / 2);
        for (var i = 0; i <= Last; i++)
        {
            var middle = ship + line * (i / (float)Last);
            m_mesh.Positions[2 * i] = OnWater(middle - side);
            m_mesh.Positions[2 * i + 1] = OnWater(middle + side);
        }
    }

    private static Vector3 OnWater(Vector3 place) => place with { Y = (SubdivisionWater.Instance?.Height(place.X, place.Z) ?? 0) + Lift };
}
