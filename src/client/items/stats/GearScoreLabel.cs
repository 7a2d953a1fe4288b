/*
 * Writes a gear score into a label and refreshes it when the inventory reports a changed score or
 * another active ship. The event handlers drop their arguments and lead to the same Prepare, which
 * reads the score afresh.
 */
using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Shows the gear score of a ship with all that is fitted to it; that of the active ship if none is set.</summary>
public sealed class GearScoreLabel : Behaviour
{
    [Bound] private Label m_label = null!;
    private InventoryShip? m_ship;

    public void Prepare(InventoryShip? ship)
    {
        m_ship = ship;
        Prepare();
    }

    public void Prepare()
    {
        // Without an inventory the old text stays. A null m_ship falls back to the active ship at
        // each call, so the label follows a change of ship.
        if (InventoryController.Instance is { } inventory)
            m_label.Text = StringUtils.ToStringWithThousandSeparators(inventory.GetGearScore(m_ship?.Context ?? inventory.ActiveShip));
    }

    private void Changed(int ship, int before, int after, InventoryController.GearScoreChangeReason reason) => Prepare();

    private void ActiveShipChanged(int ship) => Prepare();

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnGearScoreChanged, Changed);
        this.Listen(InventoryController.OnActiveShipChange, ActiveShipChanged);
        StartRoutine(PrepareWhenShown());
    }

    private System.Collections.IEnumerator PrepareWhenShown()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        Prepare();
    }
}
