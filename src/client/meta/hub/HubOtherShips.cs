using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Engine;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Hub;

/// <summary>Places the ships of other players in the harbour, and lets them arrive and leave. That of the other player in the fleet is placed beside the player's own.</summary>
public sealed class HubOtherShips : Behaviour
{
    [Bound] private SceneObject m_ship = null!;
    [Bound] private SceneObject? m_cameraRoot;
    [Bound] private Transform m_shipInArea = null!;
    [Bound] private Transform m_shipOutArea = null!;

    protected override void OnEnable()
    {
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnBoatRemoved, OnBoatRemoved);
    }

    private void OnBoatAdded(Boat boat)
    {
        if (boat is PlayerBoat)
            return;
        if (FleetController.Instance?.FleetPeer is { } mate && boat.Player.ID == mate.id)
            PlaceMate(boat);
        // Ships that were there before the harbour was shown are at their places already.
        var entry = InstanceController.Instance is { ShowMapReceived: true } ? Near(m_shipInArea) : boat.Transform.Position;
        boat.Object.AddComponent<HubBoatAnimator>().Init(boat, entry, Near(m_shipOutArea));
    }

    /// <summary>Places the ship of the other player in the fleet. The server's position is relative to the camera: to the side, and away from it.</summary>
    private void PlaceMate(Boat boat)
    {
        var (side, away) = (boat.Transform.Position.X, boat.Transform.Position.Z);
        var eye = m_cameraRoot?.Transform.Forward ?? Vector3.UnitZ;
        var depth = Vector3.Normalize(eye with { Y = 0 });
        boat.Transform.Position = m_ship.Transform.Position + Vector3.Cross(Vector3.UnitY, depth) * side + depth * away;
        boat.Transform.Rotation = m_ship.Transform.Rotation;
        MateSign.Ship = boat;
        boat.AtEnd(() => MateSign.Ship = MateSign.Ship == boat ? null : MateSign.Ship);
    }

    private static void OnBoatRemoved(Boat boat)
    {
        if (boat is PlayerBoat)
            return;
        boat.KeepMeshOnRemove = true;
        boat.Get<HubBoatAnimator>()?.Remove();
    }

    /// <summary>A random point within a distance of 1.</summary>
    private static Vector3 Near(Transform place)
    {
        var (angle, radius) = (Chance.Dice.NextSingle() * MathF.Tau, MathF.Sqrt(Chance.Dice.NextSingle()));
        return place.Position + new Vector3(MathF.Cos(angle) * radius, 0, MathF.Sin(angle) * radius);
    }
}
