/*
 * Counts shots in OnActivate and works them off in OnUpdate as barrel rotation, spread over one
 * cooldown per shot.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Turns a weapon's barrels by a step for each shot.</summary>
public sealed class MinigunAnimation : Behaviour
{
    [Bound] private List<SceneObject> m_barrels = [];
    [Bound] private float m_revolutionsPerShot = 0.25f;
    private float? m_shotCooldown;
    private float m_remaining;

    /// <param name="shotCooldown">Seconds between two shots.</param>
    public void OnActivate(float? shotCooldown)
    {
        m_shotCooldown = shotCooldown;
        m_remaining++;
    }

    protected override void OnUpdate()
    {
        if (m_remaining <= 0)
            return;
        // With a cooldown of 0.1 s, a frame of 0.02 s works off 0.2 of a shot, which is 18 degrees
        // at a quarter turn per shot. A null cooldown makes the quotient null, so all that remains
        // turns at once.
        var step = Math.Min(m_remaining, GameTime.Delta / m_shotCooldown ?? m_remaining);
        m_remaining -= step;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, step * m_revolutionsPerShot * MathF.Tau);
        foreach (var barrel in m_barrels)
            barrel.Transform.LocalRotation *= turn;
    }
}
