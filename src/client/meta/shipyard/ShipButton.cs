/*
 * Shows a ship's picture, name, level and upgrade badge, for an owned ship or for a bare row. Both
 * Create methods end in Prepare, which stores row, ship and area, and Renew runs it again with
 * these when levels or resources change. A click on an owned ship goes to ShipsArea, which answers
 * through SetSelected.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>A button for a ship in the shipyard's list.</summary>
public sealed class ShipButton : BaseItemIcon
{
    [Bound] private SceneObject? m_selected;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Image? m_stateIcon;
    [Bound] private Image m_image = null!;
    [Bound] private TextLocalizer? m_shipLevel;
    private ShipsArea? m_area;

    /// <summary>
    /// The cast relies on Prepare, which passes a ShipRow to SetRow.
    /// </summary>
    public ShipRow ShipData => (ShipRow)BaseItemData;

    public static ShipButton Create(InventoryShip ship, ShipsArea? area)
    {
        var button = FromTemplate<ShipButton>();
        button.Prepare(ship.ShipData, ship, area);
        return button;
    }

    /// <summary>For the developers' list of all ships: a click gives the player a ship that they don't have.</summary>
    public static ShipButton Create(ShipRow row, InventoryShip? ship)
    {
        var button = FromTemplate<ShipButton>();
        button.Prepare(row, ship, null);
        button.Require<Button>().Interactable = ship == null;
        return button;
    }

    private void Prepare(ShipRow row, InventoryShip? ship, ShipsArea? area)
    {
        SetRow(row);
        (Item, m_area) = (ship, area);
        m_name.SetTextAndArguments(row.Name);
        m_image.Sprite = ShipIcon.LargeIcon(row);
        // A ship that the player doesn't own is greyed and half transparent.
        m_image.Colour = ship != null ? Colour.White : new Colour(0.8f, 0.8f, 0.8f, 0.5f);
        if (m_shipLevel != null)
        {
            m_shipLevel.Object.Active = ship != null;
            m_shipLevel.SetArguments(ship?.Level);
        }
        if (m_stateIcon != null)
            m_stateIcon.Object.Active = ship != null && InventoryController.IsNewlyUpgradable(ship);
    }

    protected override void OnEnable()
    {
        // There is no row yet if the button is enabled before Prepare has run.
        if (BaseItemData != null)
            Renew();
    }

    protected override void OnCreate()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(Captain.OnCaptainLevelChanged, Renew);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
    }

    private void Renew()
    {
        if (this.IsAlive())
            Prepare(ShipData, (InventoryShip?)Item, m_area);
    }

    private void ResourceChanged(ResourceType.Type type)
    {
        // The buying currency is enough by itself; the upgrade currency counts only for an owned
        // ship below its highest level.
        if (type == ShipData.BuyCurrency || Item is InventoryShip { IsMaxLevel: false } ship && type == ship.UpgradePrice.Type)
            Renew();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        // Compares the place, not the object, so an update may bring a new object for the same
        // ship. Without an item the context is null, which equals no number, so the method
        // returns.
        if (!this.IsAlive() || item is not InventoryShip ship || item.Context != Item?.Context || item.Index != Item.Index)
            return;
        Prepare(ship.ShipData, ship, m_area);
        // Forced, because SelectShip would otherwise ignore a ship that is already selected and
        // FittingShip wouldn't get the updated one.
        if (ship.Context == InventoryController.Instance?.ActiveShip)
            m_area?.SelectShip(ship.Context, true);
    }

    public void OnClicked()
    {
        if (Item != null)
        {
            m_area?.SelectShip(Item.Context, false);
            return;
        }
        // Disabled before sending, so that a second click doesn't repeat the request.
        Require<Button>().Interactable = false;
        RealtimeConnection.Send(new DebugCheatShip { item_id = TypeID });
    }

    public void SetSelected(bool selected) => m_highlight.Active = selected;

    public void SetAsActiveShip(bool active)
    {
        if (m_selected != null)
            m_selected.Active = active;
    }
}
