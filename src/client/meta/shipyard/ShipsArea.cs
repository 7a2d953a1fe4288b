using System.Collections;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>The list of the player's ships in the shipyard. One of them is selected, and one is active: that goes into battle.</summary>
public sealed class ShipsArea : SingletonBehaviour<ShipsArea>
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private FittingShip m_currentShip = null!;
    private Dictionary<int, ShipButton> m_icons = [];
    private int? m_selectedIndex;

    protected override void OnStart()
    {
        this.Listen(InventoryController.OnAdd, ShipsChanged);
        this.Listen(InventoryController.OnRemove, ShipsChanged);
        this.Listen(InventoryController.OnNewInventory, Rebuild);
        this.Listen(InventoryController.OnActiveShipChange, ActiveShipChanged);
    }

    /// <summary>Also prepares the list if the player has closed the shipyard before that was done.</summary>
    protected override void OnEnable()
    {
        if (m_currentShip.CurrentShip == null)
            StartRoutine(PrepareNext());
    }

    /// <summary>Prepares the list over two frames, since opening the shipyard takes long enough.</summary>
    private IEnumerator PrepareNext()
    {
        yield return null;
        MakeButtons(null);
        yield return null;
        ShowChosen();
    }

    private void ShipsChanged(InventoryItemBase item)
    {
        if (item is InventoryShip)
            Prepare(null);
    }

    private void Rebuild() => Prepare(null);

    /// <summary>Called when another ship is active, also if the server has refused the player's choice.</summary>
    private void ActiveShipChanged(int index)
    {
        foreach (var (place, button) in m_icons)
            button.SetAsActiveShip(place == index);
        SelectShip(index, false);
        m_currentShip.ShowIfActive();
    }

    public void Prepare(int? selectedIndex)
    {
        MakeButtons(selectedIndex);
        ShowChosen();
    }

    private void MakeButtons(int? selectedIndex)
    {
        m_icons = [];
        foreach (var child in m_root.Children.ToArray())
            child.DestroyNow();
        if (InventoryController.Instance is not { } inventory)
            return;
        m_selectedIndex = selectedIndex ?? m_selectedIndex;
        var ships = inventory.Items.Values.OfType<InventoryShip>().Where(ship => ship.Index == InventoryItemBase.ShipItself);
        foreach (var ship in ships.OrderBy(ship => ship.ShipData.ShopIndex is { } place ? place : -1L))
        {
            var button = ShipButton.Create(ship, this);
            button.Object.SetParent(m_root);
            m_icons[ship.Context] = button;
        }
    }

    private void ShowChosen()
    {
        if (InventoryController.Instance is not { } inventory || m_icons.Count == 0)
            return;
        m_icons.GetValueOrDefault(inventory.ActiveShip)?.SetAsActiveShip(true);
        // The selected ship may no longer exist.
        var shown = m_selectedIndex is { } index && m_icons.ContainsKey(index) ? index : inventory.ActiveShip;
        SelectShip(shown, true);
    }

    public void SelectShip(int index, bool force)
    {
        if (!force && index == m_selectedIndex || !m_icons.TryGetValue(index, out var button) || InventoryController.Instance?.GetShip(index) is not { } ship)
            return;
        if (m_selectedIndex is { } before)
            m_icons.GetValueOrDefault(before)?.SetSelected(false);
        button.SetSelected(true);
        m_selectedIndex = index;
        m_currentShip.Prepare(ship);
    }

    public void SetActiveShip(int index, bool force)
    {
        if (InventoryController.Instance is not { } inventory || !force && index == inventory.ActiveShip)
            return;
        inventory.ChooseShip(index);
    }
}
