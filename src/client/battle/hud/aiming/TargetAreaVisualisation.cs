using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the shot's path, and a round mark on the water where it ends.</summary>
public abstract class TargetAreaVisualisation : ArcTrajectory
{
    private Decal? m_targetAreaDecal;

    /// <summary>The radius of the mark.</summary>
    protected abstract float Reach { get; }

    /// <summary>The colour of the mark for what the shot would hit; transparent for no mark.</summary>
    protected abstract Colour ColourFor(Projectile.CollisionType type);

    private Decal TargetArea
    {
        get
        {
            if (m_targetAreaDecal == null)
            {
                var area = new SceneObject("TargetArea");
                m_targetAreaDecal = area.AddComponent<Decal>(d => d.SetRadius(Reach));
                area.SetParent(Object);
            }
            return m_targetAreaDecal;
        }
    }

    protected override void OnLateUpdate()
    {
        DoUpdate();
        if (Aiming.Instance is not { Trajectory: { Count: > 0 } way } aiming)
            return;
        var colour = ColourFor(aiming.TrajectoryCollisionType);
        TargetArea.Object.Active = !IsCancelling && colour.A > 0;
        TargetArea.Transform.Position = way[^1];
        TargetArea.SetColour(colour);
    }
}
