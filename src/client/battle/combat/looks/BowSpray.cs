/*
 * Turns the ship's predicted speed into the emission rate of a drop effect each frame. OnStart
 * spawns that effect near the hull's front end, or disables the component when there is no ship or
 * coarse hull.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Lets drops fly from a ship's bow: the faster the ship, the more.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class BowSpray : Behaviour
{
    private const float MinSpeed = 0.7f, FullSpeed = 2, MaxDrops = 22;

    private Boat? m_boat;
    private Particles? m_drops;

    protected override void OnStart()
    {
        m_boat = GetInParents<Boat>();
        if (m_boat == null || Get<ModelRenderer>()?.Coarse is not { } hull)
        {
            Enabled = false;
            return;
        }
        m_drops = Effects.Spawn("BowSpray", new Vector3(0, 0.05f, hull.Max.Z * 0.86f), null, Object)?.GetInChildren<Particles>();
    }

    protected override void OnUpdate()
    {
        var speed = m_boat!.Predicted.Velocity.Length();
        // Speed 0.7 gives a rate of 0, speed 2 gives 22, and from about 2.39 on the factor 1.3
        // caps it at 28.6.
        m_drops?.Rate = speed < MinSpeed ? 0 : MaxDrops * MathF.Min(1.3f, (speed - MinSpeed) / (FullSpeed - MinSpeed));
    }
}
