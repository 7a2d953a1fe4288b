using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the hit points of the player's ship at the bottom of the screen.</summary>
public sealed class PlayerHealthbar : Behaviour
{
    [Bound] private Healthbar m_playerHealthbar = null!;

    /// <summary>The colour of damage by the storm, so that it doesn't look like a hit.</summary>
    [Bound] private Colour m_stormColour = Colour.Parse("#CDB4FF");
    private Boat? m_boat;

    protected override void OnEnable() => this.Listen(InstanceController.OnHealthChange, OnHealthChange);

    protected override void OnUpdate()
    {
        if (InstanceController.Instance?.CurrentPlayerBoat is not { HP: { } hp } boat)
            return;
        // The change to a new ship isn't animated, since it is no repair.
        var isSame = boat == m_boat;
        m_boat = boat;
        m_playerHealthbar.SetValue(hp, isSame);
        m_playerHealthbar.SetMaxValue((int)boat.Player.HP, isSame);
    }

    private void OnHealthChange(InstanceController.HealthChangeParams change)
    {
        if (change is { targetIsSelf: true, amount: < 0 })
            m_playerHealthbar.LossColour = SafeArea.IsStormDamage(change) ? m_stormColour : null;
        if (!change.isReflect || !change.sourceIsSelf && !change.targetIsSelf)
            return;
        var amount = Math.Abs(change.amount);
        if (!change.sourceIsSelf)
        {
            m_playerHealthbar.SuppressChangeOnce();
            amount = -amount;
        }
        m_playerHealthbar.ShowReflectChange(amount, change.crit, change.isChargeBackReflect);
    }
}
