/*
 * Shows a button for each ship row marked InShipyard, paired with the player's own ship if there
 * is one. The list is built on enabling and again whenever a ship is added or updated in the
 * inventory. DeveloperMode.ShiptreeUIOpen follows whether the panel is enabled.
 */
using Zorth.Client.Items;
using Zorth.Client.Meta.Shipyard;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.DevTools;

/// <summary>Lists all ships of the shipyard. A click on one that the player lacks gives it to them.</summary>
public sealed class ShiptreeUI : Behaviour
{
    [Bound] private SceneObject m_root = null!;

    protected override void OnEnable()
    {
        DeveloperMode.ShiptreeUIOpen = true;
        this.Listen(InventoryController.OnAdd, Changed);
        this.Listen(InventoryController.OnItemUpdate, Changed);
        Build();
    }

    protected override void OnDisable() => DeveloperMode.ShiptreeUIOpen = false;

    private void Changed(InventoryItemBase item)
    {
        // Other things don't affect the buttons, so they cause no rebuild.
        if (item is InventoryShip)
            Build();
    }

    private void Build()
    {
        m_root.DestroyChildren();
        var own = InventoryController.Instance?.Items.Values.OfType<InventoryShip>().ToList() ?? [];
        // Find gives null for a ship that the player lacks.
        foreach (var row in StaticData.Ships.Where(row => row.InShipyard))
            ShipButton.Create(row, own.Find(ship => ship.TypeID == row.ID)).Object.SetParent(m_root);
    }

    public void Close() => Object.Active = false;
}
