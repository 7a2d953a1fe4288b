/*
 * Shows one of two signs for Ship in each late update: m_way while PointTo returns true, otherwise
 * m_over above the hull, and neither without a living prey.
 */
using System.Numerics;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>Marks the ship that the player has to sink. While the ship is out of view, an arrow points to it.</summary>
[UpdateOrder(UpdateOrders.TutorialSigns)]
public sealed class PreySign : Behaviour
{
    private const float OverName = 150;

    [Bound] private SceneObject m_over = null!;
    [Bound] private SceneObject m_way = null!;
    [Bound] private SceneObject m_arrow = null!;

    public AIPathFollower? Ship { get; set; }

    protected override void OnLateUpdate()
    {
        if (PlayerIndicators.Instance is not { } signs || InstanceController.Instance?.CurrentPlayerBoat is not { } own || Ship?.Player?.ActiveBoat is not { Dead: false } prey)
        {
            // Only the signs are hidden, not this object, so they can return in a later frame.
            m_over.Active = m_way.Active = false;
            return;
        }
        var place = TutorialMoveTarget.HullPosition(prey);
        m_way.Active = signs.PointTo(place, own, m_way.Transform, m_arrow.Transform, 1);
        m_over.Active = !m_way.Active;
        // The ship's height is added in the world, before projection; OverName is added after it,
        // so that gap stays 150 at any distance.
        m_over.Transform.LocalPosition = signs.TransformWorldToHUD(place with { Y = place.Y + prey.Height }) with { Z = 0 } + new Vector3(0, OverName, 0);
    }
}
