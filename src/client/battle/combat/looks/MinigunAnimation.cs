using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Barrels that turn on with each shot.</summary>
public sealed class MinigunAnimation : Behaviour
{
    [Bound] private List<SceneObject> m_barrels = [];
    [Bound] private float RevolutionsPerShot = 0.25f;
    private Skill? m_skill;
    private float m_remaining;

    public void OnActivate(Skill skill)
    {
        m_skill = skill;
        m_remaining++;
    }

    protected override void OnUpdate()
    {
        if (m_remaining <= 0 || m_skill == null)
            return;
        var step = Math.Min(m_remaining, GameTime.Delta / m_skill.Static.ShotCooldown ?? m_remaining);
        m_remaining -= step;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, step * RevolutionsPerShot * MathF.Tau);
        foreach (var barrel in m_barrels)
            barrel.Transform.LocalRotation *= turn;
    }
}
