using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Moves its object with the ship's drawn hull. For colliders, which must stay when the hull is replaced and so can't be its children.</summary>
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
