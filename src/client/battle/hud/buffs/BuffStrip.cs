using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the buffs of the player's ship beside its health: helpful ones on one side, harmful ones on the other.</summary>
public sealed class BuffStrip : SingletonBehaviour<BuffStrip>
{
    [Bound] private SceneObject m_buffIcons = null!;
    [Bound] private SceneObject m_debuffIcons = null!;

    internal GameObjectPool? BuffIconPool, IndicatorBuffIconPool;

    public SceneObject BuffIcons => m_buffIcons;

    protected override void OnStart() => this.Listen(BuffSystem.OnAdd, AddBuffIcon);

    private void AddBuffIcon(Buff buff, Boat target, EffectPerksRow row)
    {
        if (target != InstanceController.Instance?.CurrentPlayerBoat || BuffIcon.Create(row, false) is not { } icon)
            return;
        buff.AddIcon(icon);
        icon.PutInto(row.IsBuff ? m_buffIcons : m_debuffIcons, !row.IsBuff);
    }

    protected override void OnLateUpdate() => ChargeBackShieldDisplay.CombatTick();
}
