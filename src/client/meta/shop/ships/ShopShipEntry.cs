/*
 * Draws one ship of the carousel, with badges and with a size and glow that follow its distance
 * from the middle. Prepare sets the ship and the click action, events for resources and inventory
 * refresh the badges, and ShipCarousel calls SetSelected from its OnUpdate.
 */
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A ship in the shop's list of ships. It gets larger near the middle.</summary>
public sealed class ShopShipEntry : Behaviour
{
    /// <summary>
    /// Is added to a scale of 1: the ship in the middle is drawn at 1.3, and one half a place away
    /// at 1.15.
    /// </summary>
    private const float Growth = 0.3f;

    [Bound] private ControlGroup m_glow = null!;
    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private SceneObject m_newIcon = null!;
    [Bound] private SceneObject m_claimableIcon = null!;
    private ShipRow m_shipRow = null!;
    private Action? m_onClicked;

    public void Prepare(ShipRow row, Action onClicked)
    {
        (m_shipRow, m_onClicked) = (row, onClicked);
        m_shipIcon.Prepare(row.ID, null);
        RefreshBadges();
    }

    protected override void OnEnable()
    {
        this.Listen(ZorthResources.OnChanged, BalanceChanged);
        this.Listen(InventoryController.OnAdd, ThingAdded);
        RefreshBadges();
    }

    private void BalanceChanged(ResourceType.Type type) => RefreshBadges();

    private void ThingAdded(InventoryItemBase thing) => RefreshBadges();

    private void RefreshBadges()
    {
        // OnEnable may run before Prepare has set the ship.
        if (m_shipRow == null)
            return;
        m_claimableIcon.Active = ShopController.CanHave(m_shipRow);
        // The claimable badge has priority, so the two are never shown together. A ship that is
        // owned no longer counts as new.
        m_newIcon.Active = !m_claimableIcon.Active && m_shipRow.ShopIsNew == true && !ShopController.Owns(m_shipRow.ID);
    }

    /// <param name="nearness">1 in the middle, 0 from a distance of one place on.</param>
    public void SetSelected(float nearness)
    {
        m_shipIcon.Transform.LocalScale = new Vector3(1 + Growth * Math.Clamp(nearness, 0, 1));
        m_glow.Opacity = nearness;
    }

    public void OnClicked() => m_onClicked?.Invoke();
}
