using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>Shows a line with flags between the ships of both players in a fleet, when they are side by side.</summary>
public sealed class SignalLine : Behaviour
{
    /// <summary>The length of the model, and the largest distance of the ships at which the line is shown.</summary>
    private const float Length = 2, MaxDistance = 2.8f;

    [Bound] private SceneObject m_ship = null!;
    [Bound] private SceneObject m_line = null!;
    private (Boat? Boat, ModelRenderer? Hull, SceneObject? Node) m_own, m_mate;

    protected override void OnLateUpdate()
    {
        var way = MateSign.Ship is { } mate && mate.IsAlive() && m_ship.ActiveInScene && m_ship.GetInChildren<PlayerBoat>() is { } own
            ? (From: Top(own, ref m_own), To: Top(mate, ref m_mate)) : default;
        var distance = Vector3.Distance(way.From, way.To);
        m_line.Active = distance is > 0.1f and < MaxDistance;
        if (!m_line.Active)
            return;
        var along = (way.To - way.From) / distance;
        var across = Vector3.Normalize(Vector3.Cross(along, Vector3.UnitY));
        var up = Vector3.Cross(across, along);
        var turn = new Matrix4x4(along.X, along.Y, along.Z, 0, up.X, up.Y, up.Z, 0, across.X, across.Y, across.Z, 0, 0, 0, 0, 1);
        m_line.Transform.Position = way.From;
        m_line.Transform.Rotation = Quaternion.CreateFromRotationMatrix(turn);
        m_line.Transform.LocalScale = new Vector3(distance / Length, 1, 1);
    }

    /// <summary>The point of a ship to which the line is tied: the funnel, the flag, or else the top of the model.</summary>
    private static Vector3 Top(Boat boat, ref (Boat? Boat, ModelRenderer? Hull, SceneObject? Node) cache)
    {
        // With another ship or skin the model is new.
        if (cache.Boat != boat || !cache.Hull.IsAlive())
        {
            var hull = boat.Object.GetInChildren<ModelRenderer>();
            cache = (boat, hull, hull?.Object.Find("Funnel") ?? hull?.Object.Find("Flag"));
        }
        if (cache.Node != null)
            return cache.Node.Transform.Position;
        return cache.Hull?.WorldBounds is { } bounds ? new Vector3(bounds.Centre.X, float.Lerp(bounds.Min.Y, bounds.Max.Y, 0.93f), bounds.Centre.Z) : boat.Transform.Position;
    }
}
