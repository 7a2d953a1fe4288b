using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The harbour's door to the shipyard: the ship that sails next, and a sign when something can be made better.</summary>
public sealed class ShipyardButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notification = null!;
    [Bound] private Image m_activeShipIcon = null!;
    [Bound] private TextLocalizer m_activeShipName = null!;
    [Bound] private SceneObject m_view = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        Captain.OnCaptainLevelChanged.AddListener(Refresh);
        InventoryController.OnAdd.AddListener(ItemChanged);
        InventoryController.OnRemove.AddListener(ItemChanged);
        InventoryController.OnItemUpdate.AddListener(ItemChanged);
        InventoryController.OnNewInventory.AddListener(Refresh);
        InventoryController.OnActiveShipChange.AddListener(ShipChanged);
        ZorthResources.OnChanged.AddListener(ResourceChanged);
        RealtimeConnection.AddListener<ActiveShipChanged>(OnActiveShipChanged);
        MatchMakingView.OpenShipyard = Open;
        Refresh();
    }

    protected override void OnDisable()
    {
        Captain.OnCaptainLevelChanged.RemoveListener(Refresh);
        InventoryController.OnAdd.RemoveListener(ItemChanged);
        InventoryController.OnRemove.RemoveListener(ItemChanged);
        InventoryController.OnItemUpdate.RemoveListener(ItemChanged);
        InventoryController.OnNewInventory.RemoveListener(Refresh);
        InventoryController.OnActiveShipChange.RemoveListener(ShipChanged);
        ZorthResources.OnChanged.RemoveListener(ResourceChanged);
        RealtimeConnection.RemoveListenersForTarget(this);
    }

    /// <summary>Opens the shipyard, from here or from a dialog that leads there.</summary>
    public void Open() => m_view.Active = true;

    private void OnActiveShipChanged(ActiveShipChanged msg) => Refresh();

    private void ShipChanged(int index) => Refresh();

    private void ResourceChanged(ResourceType.Type type) => Refresh();

    private void ItemChanged(InventoryItemBase item)
    {
        if (item.Index == InventoryItemBase.ShipItself)
            Refresh();
    }

    public void Refresh()
    {
        if (m_refresh != null)
            StopRoutine(m_refresh);
        m_refresh = StartRoutine(RefreshWhenShown());
    }

    private System.Collections.IEnumerator RefreshWhenShown()
    {
        // A shipyard that closes just now remembers first what has been seen there.
        yield return null;
        yield return Wait.Until(() => InstanceController.Instance is { ShowMapReceived: true });
        m_refresh = null;
        if (InventoryController.Instance is not { } inventory || inventory.GetShip(inventory.ActiveShip) is not { } ship)
            yield break;
        m_notification.Active = inventory.CanSomeItemBeLeveledOrEvolved();
        m_activeShipIcon.Sprite = ShipIcon.LargeIcon(ship.ShipData);
        m_activeShipName.SetTextAndArguments(ship.ShipData.Name);
    }
}
