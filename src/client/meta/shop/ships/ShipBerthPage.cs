using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Meta.Shops;

/// <summary>Base of the shop's pages that show a ship in the harbour instead of a set.</summary>
public abstract class ShipBerthPage : DialogTab
{
    [Bound] private ShipCarousel m_ships = null!;

    protected ShipCarousel Ships => m_ships;

    protected override void OnCreate() => m_ships.Chosen += () =>
    {
        // Other pages use the same list of ships.
        if (IsOn)
            Refresh();
    };

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(ZorthResources.OnChanged, BalanceChanged);
        this.Listen(InventoryController.OnAdd, Added);
        if (Scenes.FindOne<ShopStage>(true) is { } stage)
            stage.Object.Active = false;
        m_ships.Object.Active = true;
        Refresh();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_ships.Object.Active = false;
        // Shows the shop's sets again, unless the whole shop is being closed.
        if (ShopUI.Instance is { IsOn: true } && Scenes.FindOne<ShopStage>(true) is { } stage)
            stage.Object.Active = true;
    }

    private void BalanceChanged(Data.ResourceType.Type type) => Refresh();

    protected virtual void Added(InventoryItemBase thing) => Refresh();

    protected abstract void Refresh();
}
