using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Creates the wake of a ship in battle. The wake is an object of its own, since it stays on the water behind the ship.</summary>
public sealed class ShipWakeController : Behaviour
{
    [Bound] private SceneObject m_prefab = null!;
    private SceneObject? m_wake;

    protected override void OnCreate()
    {
        if (PlayedMap.CurrentMap == null || PlayedMap.IsHub)
        {
            Destroy();
            return;
        }
        m_wake = m_prefab.CopyDetached();
        m_wake.Require<ShipWake>().Boat = Require<Boat>();
        Scenes.Add(m_wake);
    }

    protected override void OnEnable() => m_wake?.Active = true;

    protected override void OnDisable()
    {
        if (m_wake.IsAlive())
            m_wake.Active = false;
    }

    protected override void OnDestroy()
    {
        if (m_wake.IsAlive())
            m_wake.Destroy();
    }
}
