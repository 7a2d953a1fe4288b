using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Keeps an effect at the position of a ship.</summary>
[UpdateOrder(UpdateOrders.ShipFollowers)]
public sealed class ShipFollower : Behaviour
{
    public Boat? Boat { get; set; }

    protected override void OnUpdate()
    {
        if (Boat.IsAlive() && Boat!.MeshRoot is { } hull)
            Transform.Position = hull.Transform.Position;
    }
}
