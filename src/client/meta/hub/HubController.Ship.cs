using Zorth.Battle;

namespace Zorth.Meta;

public sealed partial class HubController
{
    private void FollowOwnShip(bool follow)
    {
        if (follow)
        {
            InventoryController.OnNewInventory.AddListener(UpdateWeapon);
            InventoryController.OnItemMoved.AddListener(ItemMoved);
            InventoryController.OnActiveShipChange.AddListener(ActiveShipChanged);
            InstanceController.OnActiveBoatChanged.AddListener(ActiveBoatChanged);
            BattleMenuEntryEvent.ActiveShipHeals = () => ActiveShip?.ShipData.Group.Contains("HEALING_SHIP") == true;
            return;
        }
        InventoryController.OnNewInventory.RemoveListener(UpdateWeapon);
        InventoryController.OnItemMoved.RemoveListener(ItemMoved);
        InventoryController.OnActiveShipChange.RemoveListener(ActiveShipChanged);
        InstanceController.OnActiveBoatChanged.RemoveListener(ActiveBoatChanged);
    }

    private static InventoryShip? ActiveShip => InventoryController.Instance is { } inventory ? inventory.GetShip(inventory.ActiveShip) : null;

    private void ItemMoved(int oldContext, int oldIndex, InventoryItemBase item) => UpdateWeapon();

    private void ActiveShipChanged(int index) => UpdateWeapon();

    private void ActiveBoatChanged(Boat? boat) => UpdateWeapon();

    /// <summary>Shows the first weapon that is fitted to the own ship.</summary>
    private void UpdateWeapon()
    {
        if (m_playerBoat == null || InventoryController.Instance is not { } inventory)
            return;
        if (FittingShip.GetFirstWeapon(inventory.ActiveShip) is { } weapon)
            m_playerBoat.ChangeWeapon(weapon.ID);
        else
            m_playerBoat.RemoveWeapon();
    }
}
