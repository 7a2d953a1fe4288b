using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Drops that fly from the bow of a ship that makes way.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class BowSpray : Behaviour
{
    private const float Slowest = 0.7f, Fast = 2, MostDrops = 22;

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
        m_drops?.Rate = speed < Slowest ? 0 : MostDrops * MathF.Min(1.3f, (speed - Slowest) / (Fast - Slowest));
    }
}
