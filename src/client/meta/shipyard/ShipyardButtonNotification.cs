/*
 * Keeps the harbour's shipyard button current by leading many events into Refresh, which restarts
 * a single routine. The routine waits until the map is shown, then sets the active ship's picture
 * and name, and finally the badge. Opening the shipyard only activates its view.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>The harbour's button to the shipyard. Shows the active ship, and a badge if an item can be upgraded.</summary>
public sealed class ShipyardButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notification = null!;
    [Bound] private Image m_activeShipIcon = null!;
    [Bound] private TextLocalizer m_activeShipName = null!;
    [Bound] private SceneObject m_view = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        this.Listen(InventoryController.OnAdd, ItemChanged);
        this.Listen(InventoryController.OnRemove, ItemChanged);
        this.Listen(InventoryController.OnItemUpdate, ItemChanged);
        this.Listen(InventoryController.OnNewInventory, Refresh);
        this.Listen(InventoryController.OnActiveShipChange, ShipChanged);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
        this.Listen<ActiveShipChanged>(OnActiveShipChanged);
        // The events report later changes only, so the present state is fetched once here.
        Refresh();
    }

    [Door("shipyard")]
    private static void OpenShipyard() => Scenes.FindOne<ShipyardButtonNotification>(true)?.Open();

    public void Open() => m_view.Active = true;

    private void OnActiveShipChanged(ActiveShipChanged msg) => Refresh();

    private void ShipChanged(int index) => Refresh();

    private void ResourceChanged(ResourceType.Type type) => Refresh();

    private void ItemChanged(InventoryItemBase item)
    {
        // Reacts to ships themselves, not to items with another index.
        if (item.Index == InventoryItemBase.ShipItself)
            Refresh();
    }

    public void Refresh()
    {
        // Replaces a routine that may still be waiting, so a burst of events ends in one update
        // and no older routine writes afterwards.
        if (m_refresh != null)
            StopRoutine(m_refresh);
        m_refresh = StartRoutine(RefreshWhenShown());
    }

    private System.Collections.IEnumerator RefreshWhenShown()
    {
        // If the shipyard is just closing, it first marks its items as seen.
        yield return null;
        yield return Wait.Until(() => Account.Current.IsMapShown);
        // Read after the waits, so the ship is the one active by then. Without one the button
        // keeps its look.
        if (InventoryController.Instance is not { } inventory || inventory.GetShip(inventory.ActiveShip) is not { } ship)
            yield break;
        m_activeShipIcon.Sprite = ShipIcon.LargeIcon(ship.ShipData);
        m_activeShipName.SetTextAndArguments(ship.ShipData.Name);
        if (Account.Current.IsInTutorial)
        {
            // The badge stays hidden during the tutorial while the routine waits for its end.
            m_notification.Active = false;
            yield return Wait.Until(() => !Account.Current.IsInTutorial);
        }
        // Evaluated after that wait, so it reflects the items as they are then.
        m_notification.Active = inventory.CanSomeItemBeLeveledOrEvolved();
    }
}
