using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows the slots of a ship, and the free slot points of each type.</summary>
public sealed class Slots : Behaviour
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private bool m_showsKinds = true;
    private readonly List<ItemSlot> m_slots = [];
    private readonly List<SlotKind> m_kinds = [];
    private InventoryShip? m_ship;
    private ShipRow? m_data;
    private Action<ItemSlot>? m_onSlotUpdate;

    public IReadOnlyList<ItemSlot> ItemSlots => m_slots;

    public ShipRow? ShipData => m_data;

    public InventoryShip? Ship => m_ship;

    /// <summary>The slot points of a category that are still free. Computed at each call, since a thing in a slot can change into another.</summary>
    public int GetFreePoints(string category) =>
        (m_data == null ? 0 : ShipSlotPointsRow.GetSlotPointsForShip(m_data.IDText, category)) - m_slots.Sum(slot => slot.PointsOf(category));

    /// <param name="ship">The player's ship; null to show only the slots that a type of ship has.</param>
    public void Prepare(InventoryShip? ship, ShipRow data, Action<ItemSlot>? onSlotUpdate)
    {
        (m_ship, m_data, m_onSlotUpdate) = (ship, data, onSlotUpdate);
        foreach (var child in m_root.Children.ToArray())
            child.DestroyNow();
        m_slots.Clear();
        m_kinds.Clear();
        var rows = ShipSlotsRow.GetSlotsForShip(data.IDText);
        foreach (var row in rows)
        {
            var slot = ItemSlot.Create(row, m_root, null);
            m_slots.Add(slot);
            if (ship == null)
                slot.ShowSign();
            slot.Prepare(ship?.Context ?? InventoryItemBase.Nowhere, row.Index, this);
            if (onSlotUpdate != null)
                slot.OnChanged.AddListener(onSlotUpdate);
            slot.OnChanged.AddListener(UpdateSlotPoints);
        }
        // Slots of one type stand side by side, under one header.
        for (var i = 0; m_showsKinds && i < rows.Count; i++)
        {
            var kind = rows[i].Types[0];
            if (i > 0 && rows[i - 1].Types[0] == kind)
                continue;
            var count = rows.Skip(i).TakeWhile(row => row.Types[0] == kind).Count();
            if (SlotKind.Create(m_slots[i].Object, count, kind, ShipSlotPointsRow.GetSlotPointsForShip(data.IDText, kind), m_root.Get<GridLayout>()?.Spacing.X ?? 0) is { } head)
                m_kinds.Add(head);
        }
        RefreshPoints();
        m_root.GetOrAdd<ControlGroup>().Interactable = ship != null;
    }

    public void UpdateSlotPoints(ItemSlot ignored) => RefreshPoints();

    private void RefreshPoints()
    {
        foreach (var slot in m_slots)
            slot.UpdateSlotPoints();
        foreach (var kind in m_kinds)
            kind.ShowFree(GetFreePoints(kind.Category));
    }

    private void BindAll()
    {
        foreach (var slot in m_slots.ToArray())
            slot.Prepare();
    }

    protected override void OnEnable()
    {
        if (m_ship != null || m_data != null)
            BindAll();
    }

    protected override void OnStart() => StartRoutine(BindWhenShown());

    private System.Collections.IEnumerator BindWhenShown()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown && m_ship != null && m_data != null);
        BindAll();
    }
}
