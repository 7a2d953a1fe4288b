/*
 * Feeds the left and right wheel animators a speed from the ship's canonical motion in each frame.
 * It needs both of them; with one missing, it does nothing while the ship is alive. Once the ship
 * is gone, the animators are switched off, and nothing here switches them on again.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sim;

/// <summary>Turns a ship's paddle wheels, each as fast as its side moves through the water.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class ShipAnimation : Behaviour
{
    [Bound] private Animator? m_animator;
    [Bound] private Animator? m_leftAnimator;
    [Bound] private Animator? m_rightAnimator;
    [Bound] private float m_speedMultiplier = 5;
    private Boat? m_boat;

    protected override void OnCreate()
    {
        if (PlayedMap.MapData == null || PlayedMap.IsHub)
            Destroy();
    }

    protected override void OnStart() => m_boat = GetInParents<Boat>();

    protected override void OnUpdate()
    {
        if (!m_boat.IsAlive())
        {
            foreach (var animator in (Animator?[])[m_animator, m_leftAnimator, m_rightAnimator])
                animator?.Enabled = false;
            return;
        }
        if (m_leftAnimator == null || m_rightAnimator == null)
            return;
        var state = m_boat!.Canonical;
        var ahead = Vector3.Dot(state.MovementVector, state.Velocity) * m_speedMultiplier;
        // Turning raises one side and lowers the other: with 5 ahead and an angular velocity of
        // 0.5, the speeds are 5.5 and 4.5. A ship that turns on the spot gets opposite speeds.
        m_leftAnimator.SetFloat("SpeedLeft", ahead + state.AngularVelocity);
        m_rightAnimator.SetFloat("SpeedRight", ahead - state.AngularVelocity);
    }
}
