using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>An effect of a shot that rocks the ship that fired it.</summary>
public sealed class ShipRecoil : Component
{
    [Bound] private float m_velocityMultiplier = 1;

    /// <param name="impulse">The shot's velocity.</param>
    public void Prepare(Boat boat, Vector3 point, Vector3 impulse)
    {
        boat.CurrentTurret?.Kick();
        if (boat.MeshRoot is not { } hull || hull.GetInChildren<BoatTilting>() is not { } tilting)
            return;
        var pivot = hull.GetInChildren<BoatPivots>(true)?.Low ?? hull.Transform;
        var push = pivot.DirectionToLocal(-impulse);
        var at = pivot.ToLocal(point);
        // A ship without much mass rocks all the more, but not without end.
        var strength = m_velocityMultiplier / MathF.Max(boat.ShipRow.Mass, 0.1f);
        tilting.AddForwardImpulse((push.Z * at.Y - push.Y * at.Z) * strength);
        tilting.AddSidewaysImpulse((push.Y * at.X - push.X * at.Y) * strength);
    }
}
