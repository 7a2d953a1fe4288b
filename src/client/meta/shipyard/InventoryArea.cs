using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>The inventory in the shipyard: a slot for each place that the player owns, with the reserve in a list of its own, and one for each item that has no place.</summary>
public sealed class InventoryArea : SingletonBehaviour<InventoryArea>, IDrop
{
    /// <summary>How many slots are created per frame after the inventory was first opened.</summary>
    private const int SlotsPerFrame = 10;

    [Bound] private SceneObject m_slotPrefab = null!;
    [Bound] private SceneObject m_reserveSlotPrefab = null!;
    [Bound] private SceneObject m_grid = null!;
    [Bound] private SceneObject m_reserveGrid = null!;
    [Bound] private Label m_buyButtonText = null!;
    [Bound] private SceneObject? m_hint;
    [Bound] private SceneObject m_materials = null!;

    /// <summary>Buttons that filter the items. The first one is for all, the others have the names of slot categories.</summary>
    [Bound] private List<Toggle> m_kinds = [];
    private readonly List<ItemSlot> m_slots = [];
    private readonly List<ItemSlot> m_overflowSlots = [];
    private readonly List<Draggable> m_dimmed = [];
    private bool m_sizeHasChanged;

    /// <summary>The number of slots without the reserve: how many exist, and how many there will be. The first time they are created over several frames.</summary>
    private int m_created, m_planned;
    private bool m_isFirstFrame;

    public IReadOnlyList<ItemSlot> ItemSlots => m_slots;

    private static InventoryController? Inventory => InventoryController.Instance;

    private static int Reserve => StaticData.GetConfigInt("DEFAULT_INVENTORY_RESERVE_SLOTS");

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var kind in m_kinds.Skip(1))
            kind.Object.GetInChildren<Label>(true)?.Colour = SlotTypeRow.Get(kind.Object.Name)?.ColourNameColour ?? Colour.White;
    }

    protected override void OnStart()
    {
        OnSizeChange(Inventory?.Size ?? 0);
        this.Listen(InventoryController.OnSizeChange, OnSizeChange);
        this.Listen(InventoryController.OnNewInventory, BindAll);
    }

    /// <summary>Marks the items that can be upgraded now as seen, so that the harbour shows no badge for them.</summary>
    protected override void OnDisable() => Inventory?.MarkUpgradableItems();

    protected override void OnEnable()
    {
        if (m_sizeHasChanged)
        {
            m_sizeHasChanged = false;
            OnSizeChange(Inventory?.Size ?? 0);
        }
        this.Listen(Draggable.OnDragBegin, DragBegan);
        this.Listen(Draggable.OnDragEnd, DragEnded);
        UpdateBuyButtonCount();
    }

    private void BindAll()
    {
        OnSizeChange(Inventory?.Size ?? 0);
        foreach (var slot in m_slots.ToArray())
            slot.Prepare();
    }

    private ItemSlot CreateSlot(SceneObject template, SceneObject grid, int position, int context, int index)
    {
        var slot = template.Copy(grid).Require<ItemSlot>();
        slot.Object.SiblingIndex = position;
        slot.Prepare(context, index, null);
        slot.OnChanged.AddListener(OnSlotChanged);
        slot.OnOverflowLeft.AddListener(DestroySlot);
        ShowIfSelected(slot);
        return slot;
    }

    public void KindChosen(bool isOn)
    {
        if (!isOn)
            return;
        Make(int.MaxValue);
        m_slots.ForEach(ShowIfSelected);
        m_overflowSlots.ForEach(ShowIfSelected);
    }

    /// <summary>Shows a slot if its item has the selected category. The reserve is always shown.</summary>
    private void ShowIfSelected(ItemSlot slot)
    {
        if (slot.Object.Parent != m_grid)
            return;
        var kind = m_kinds.FindIndex(kind => kind.Value);
        slot.Object.Active = kind <= 0 || slot.Item is { } icon && KindOf(icon) == m_kinds[kind].Object.Name;
    }

    private static string? KindOf(BaseItemIcon icon) => icon switch
    {
        ItemIcon item => item.ItemData.SlotCategory,
        PieceIcon pieces => PieceIcon.WholeOf(pieces.PieceData)?.SlotCategory,
        _ => null,
    };

    public void OnSizeChange(uint size)
    {
        if (!IsOn)
        {
            m_sizeHasChanged = true;
            return;
        }
        if (Inventory is not { } inventory)
            return;
        // The server has refused the purchase of slots, which were shown already.
        if (size < m_slots.Count)
        {
            foreach (var slot in m_slots)
                slot.Object.Destroy();
            m_slots.Clear();
        }
        if (m_slots.Count == 0)
        {
            CreateReserve((int)size);
            return;
        }
        Make(int.MaxValue);
        var (old, reserve) = (m_slots.Count, Reserve);
        // New slots come before the reserve.
        for (var index = old; index < size; index++)
            m_slots.Add(CreateSlot(m_slotPrefab, m_grid, index - reserve, InventoryItemBase.Grid, index));
        var added = m_slots[old..];
        if (added.Count > 0)
            KeepReserveLast(inventory, old, reserve);
        ShowOverflow(inventory, reserve);
        foreach (var slot in added)
            slot.CheckOverflow();
        UpdateBuyButtonCount();
    }

    /// <summary>Creates the slots of the reserve at once, and plans the others.</summary>
    private void CreateReserve(int size)
    {
        (m_created, m_planned) = (0, Math.Max(0, size - Reserve));
        for (var index = m_planned; index < size; index++)
            m_slots.Add(CreateSlot(m_reserveSlotPrefab, m_reserveGrid, int.MaxValue, InventoryItemBase.Grid, index));
        m_isFirstFrame = m_planned > 0;
        if (m_planned == 0)
            Complete();
    }

    /// <summary>Creates planned slots, but not more than <paramref name="maxCount"/>.</summary>
    private void Make(int maxCount)
    {
        if (m_created == m_planned)
            return;
        for (; m_created < m_planned && maxCount > 0; m_created++, maxCount--)
            m_slots.Insert(m_created, CreateSlot(m_slotPrefab, m_grid, m_created, InventoryItemBase.Grid, m_created));
        if (m_created == m_planned)
            Complete();
    }

    private void Complete()
    {
        if (Inventory is not { } inventory)
            return;
        ShowOverflow(inventory, Reserve);
        foreach (var slot in m_slots.ToArray())
            slot.CheckOverflow();
        UpdateBuyButtonCount();
    }

    protected override void OnUpdate()
    {
        if (!m_isFirstFrame)
            Make(SlotsPerFrame);
        m_isFirstFrame = false;
    }

    /// <summary>Moves the items of the reserve to the new last places, so that its slots show them again.</summary>
    private void KeepReserveLast(InventoryController inventory, int old, int reserve)
    {
        var shift = m_slots.Count - old;
        // From the last one, so that each place is free when it is needed.
        for (var index = old - 1; index >= Math.Max(0, old - reserve); index--)
        {
            if (ItemAt(inventory, index) is not { } item)
                continue;
            var other = ItemAt(inventory, index + shift);
            item.Index = index + shift;
            if (other != null)
            {
                other.Index = index;
                inventory.SwapItems(other, item);
            }
            else
            {
                inventory.MoveItem(item, InventoryItemBase.Grid, index);
            }
        }
        var main = m_slots.Where(slot => slot.Object.Parent == m_grid).OrderBy(slot => slot.Object.SiblingIndex).ToList();
        m_slots.RemoveAll(main.Contains);
        m_slots.InsertRange(0, main);
        for (var i = 0; i < m_slots.Count; i++)
            m_slots[i].Prepare(InventoryItemBase.Grid, i, null);
    }

    private static InventoryItemBase? ItemAt(InventoryController inventory, int index) =>
        inventory.Items.Values.FirstOrDefault(item => item.Context == InventoryItemBase.Grid && item.Index == index);

    private void ShowOverflow(InventoryController inventory, int reserve)
    {
        var waiting = inventory.ItemsInContext(InventoryItemBase.Overflow);
        while (m_overflowSlots.Count > waiting.Count)
            DestroySlot(m_overflowSlots[^1]);
        for (var i = 0; i < waiting.Count; i++)
        {
            if (i < m_overflowSlots.Count)
                m_overflowSlots[i].Prepare(InventoryItemBase.Overflow, waiting[i].Index, null);
            else
                m_overflowSlots.Add(CreateSlot(m_slotPrefab, m_grid, i + m_slots.Count - reserve, InventoryItemBase.Overflow, waiting[i].Index));
        }
    }

    public void OnSlotChanged(ItemSlot slot)
    {
        ShowIfSelected(slot);
        UpdateBuyButtonCount();
    }

    public void UpdateBuyButtonCount()
    {
        if (Inventory is not { } inventory)
            return;
        var (count, waiting) = (inventory.ItemsCountInInventory(), inventory.ItemsInContext(InventoryItemBase.Overflow).Count);
        if (m_hint != null)
            m_hint.Active = count + waiting == 0;
        m_buyButtonText.Text = waiting == 0 ? $"{count}/{inventory.Size}" : $"<color=red>{count + waiting}</color>/{inventory.Size}";
    }

    /// <summary>Removes the slot of an item that had no place, and has one now.</summary>
    public void DestroySlot(ItemSlot slot)
    {
        slot.OnChanged.RemoveListener(OnSlotChanged);
        m_overflowSlots.Remove(slot);
        slot.Object.Destroy();
        UpdateBuyButtonCount();
    }

    public void OnDrop(PointerEvent e)
    {
        if (Draggable.GetDragged<BaseItemIcon>(e) is not { Item: { } item } icon)
            return;
        if (item.Context != InventoryItemBase.Grid)
        {
            DropToFirstEmptySlot(icon);
        }
        else if (icon.Slot == null)
        {
            icon.Get<Draggable>()?.ResumeAncestor();
            icon.Object.Destroy();
        }
    }

    public void DropToFirstEmptySlot(BaseItemIcon icon)
    {
        Make(int.MaxValue);
        m_slots.Find(slot => slot.Item == null)?.Drop(icon);
    }

    public void ToggleMaterials() => m_materials.Active = !m_materials.Active;

    public void BuySlots() => Inventory?.BuyInventory();

    /// <summary>While an item is dragged from a slot of the ship, dims all items that can't replace it there.</summary>
    private void DragBegan(Draggable drag)
    {
        if (drag.Get<BaseItemIcon>() is not { Slot.Slot: { } place })
            return;
        foreach (var icon in m_slots.Select(slot => slot.Item).OfType<BaseItemIcon>())
        {
            if (icon.Item?.CanBeFittedTo(place) == true || icon.Get<Draggable>() is not { } other)
                continue;
            other.AddAlpha();
            m_dimmed.Add(other);
        }
    }

    private void DragEnded(Draggable drag)
    {
        foreach (var other in m_dimmed.Where(other => other.IsAlive()))
            other.RemoveAlpha();
        m_dimmed.Clear();
    }
}
