using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Gives a ship in battle its wake, which stays on the water where the ship was.</summary>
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
