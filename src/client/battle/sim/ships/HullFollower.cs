using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Rides the waves with a ship's hull, whichever that is at the time. For what belongs to the ship itself: boxes to hit and to tap.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class HullFollower : Behaviour
{
    public Boat? Boat { get; set; }

    protected override void OnLateUpdate()
    {
        if (Boat?.MeshRoot is not { } hull)
            return;
        Transform.LocalPosition = hull.Transform.LocalPosition;
        Transform.LocalRotation = hull.Transform.LocalRotation;
    }
}
