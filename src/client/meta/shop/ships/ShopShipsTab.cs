/*
 * Describes the ship selected in the carousel and leads to its purchase. The base class calls
 * Refresh when the selection, the balance or the inventory changes, and Refresh reads the ship
 * from Ships each time instead of keeping a copy. BuyClicked opens a BuyShipDialog, and when a
 * ship is added to the inventory, Added hands it to BuyShipDialog.Arrived.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Meta.Shops;

/// <summary>The shop's page that sells ships, with their strengths, slots and prices.</summary>
public sealed class ShopShipsTab : ShipBerthPage
{
    /// <summary>
    /// A figure of 5 fills a gauge, and 3 gives 0.6.
    /// </summary>
    private const float MaxValue = 5;

    [Bound] private Gauge m_firePower = null!;
    [Bound] private Gauge m_health = null!;
    [Bound] private Gauge m_speed = null!;
    [Bound] private Gauge m_agility = null!;
    [Bound] private Gauge m_utility = null!;
    [Bound] private Gauge m_healing = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private Slots m_slots = null!;
    [Bound] private PiecesBar m_resourceBar = null!;
    [Bound] private SceneObject m_buyButton = null!;
    [Bound] private PriceLabel m_buyButtonPriceLabel = null!;
    [Bound] private SceneObject m_ownedGroup = null!;
    [Bound] private SceneObject m_buyButtonNotification = null!;

    protected override void Refresh()
    {
        // No ship is selected at first. The carousel's Chosen event leads here again once there is
        // one.
        if (Ships.Ship is not { } ship)
            return;
        m_firePower.Value = Share(ship.ShopFirePower);
        m_health.Value = Share(ship.ShopHealth);
        m_speed.Value = Share(ship.ShopSpeed);
        m_agility.Value = Share(ship.ShopAgility);
        m_utility.Value = Share(ship.ShopUtility);
        m_healing.Value = Share(ship.ShopHealing);
        m_description.SetTextAndArguments(ship.Description);
        // Refresh also runs when only the balance has changed, so the slots are prepared again
        // just for a different ship.
        if (m_slots.ShipData != ship)
            m_slots.Prepare(null, ship, null);
        var isOwned = ShopController.Owns(ship.ID);
        m_ownedGroup.Active = isOwned;
        m_buyButton.Active = !isOwned;
        m_buyButtonPriceLabel.Prepare(ShopController.PriceOf(ship), overrideColor: true);
        m_buyButtonNotification.Active = ShopController.CanHave(ship);
        // Null hides the bar, as pieces no longer matter for an owned ship.
        m_resourceBar.Prepare(isOwned ? null : ship);
    }

    /// <summary>
    /// A missing figure counts as 0 and leaves the gauge empty.
    /// </summary>
    private static float Share(uint? figure) => (figure ?? 0) / MaxValue;

    protected override void Added(InventoryItemBase thing)
    {
        base.Added(thing);
        if (thing is InventoryShip ship)
            BuyShipDialog.Arrived(ship);
    }

    public void BuyClicked()
    {
        if (Ships.Ship is { } ship)
            BuyShipDialog.Create(ship).Show();
    }
}
