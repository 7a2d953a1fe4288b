using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A button that switches to the ship before or after the watched one.</summary>
public sealed class ChangeObserver : Behaviour
{
    [Bound] private ObservedShips.Direction m_direction;

    public void Tapped()
    {
        ObservedShips.Change(m_direction, ObservedShips.AllowsEnemies);
        CombatHUD.Instance?.StopAllRoutines();
    }
}
