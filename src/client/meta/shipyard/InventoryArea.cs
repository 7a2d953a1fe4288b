using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>The store room: a slot for every place that the player owns, the last ones apart, and one for each thing that has no room.</summary>
public sealed class InventoryArea : SingletonBehaviour<InventoryArea>, IDrop
{
    /// <summary>So many slots are made with each frame after the one in which the store room is first opened.</summary>
    private const int SlotsPerFrame = 10;

    [Bound] private SceneObject m_slotPrefab = null!;
    [Bound] private SceneObject m_reserveSlotPrefab = null!;
    [Bound] private SceneObject m_grid = null!;
    [Bound] private SceneObject m_reserveGrid = null!;
    [Bound] private Label m_buyButtonText = null!;
    [Bound] private SceneObject? m_hint;
    [Bound] private SceneObject m_materials = null!;

    /// <summary>The first one is for everything, the others are named after a kind of slot.</summary>
    [Bound] private List<Toggle> m_kinds = [];
    private readonly List<ItemSlot> m_slots = [];
    private readonly List<ItemSlot> m_overflowSlots = [];
    private readonly List<Draggable> m_dimmed = [];
    private bool m_sizeHasChanged;

    /// <summary>Slots before the reserve: so many are there, so many will be. The first opening makes them over several frames.</summary>
    private int m_made, m_planned;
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

    /// <summary>What could be made better while the player looked needs no sign in the harbour.</summary>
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

    private ItemSlot MakeSlot(SceneObject template, SceneObject grid, int position, int context, int index)
    {
        var slot = template.Copy(grid).Require<ItemSlot>();
        slot.Object.SiblingIndex = position;
        slot.Prepare(context, index, null);
        slot.OnChanged.AddListener(OnSlotChanged);
        slot.OnOverflowLeft.AddListener(DestroySlot);
        ShowIfChosen(slot);
        return slot;
    }

    public void KindChosen(bool isOn)
    {
        if (!isOn)
            return;
        Make(int.MaxValue);
        m_slots.ForEach(ShowIfChosen);
        m_overflowSlots.ForEach(ShowIfChosen);
    }

    /// <summary>Only things of the chosen kind are shown; the reserve always is.</summary>
    private void ShowIfChosen(ItemSlot slot)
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
        // A row that was shown already isn't bought after all.
        if (size < m_slots.Count)
        {
            foreach (var slot in m_slots)
                slot.Object.Destroy();
            m_slots.Clear();
        }
        if (m_slots.Count == 0)
        {
            MakeFirst((int)size);
            return;
        }
        Make(int.MaxValue);
        var (old, reserve) = (m_slots.Count, Reserve);
        // Later ones come before the reserve.
        for (var index = old; index < size; index++)
            m_slots.Add(MakeSlot(m_slotPrefab, m_grid, index - reserve, InventoryItemBase.Grid, index));
        var added = m_slots[old..];
        if (added.Count > 0)
            KeepReserveLast(inventory, old, reserve);
        ShowOverflow(inventory, reserve);
        foreach (var slot in added)
            slot.CheckOverflow();
        UpdateBuyButtonCount();
    }

    /// <summary>The last slots stand apart and are there at once.</summary>
    private void MakeFirst(int size)
    {
        (m_made, m_planned) = (0, Math.Max(0, size - Reserve));
        for (var index = m_planned; index < size; index++)
            m_slots.Add(MakeSlot(m_reserveSlotPrefab, m_reserveGrid, int.MaxValue, InventoryItemBase.Grid, index));
        m_isFirstFrame = m_planned > 0;
        if (m_planned == 0)
            Complete();
    }

    private void Make(int most)
    {
        if (m_made == m_planned)
            return;
        for (; m_made < m_planned && most > 0; m_made++, most--)
            m_slots.Insert(m_made, MakeSlot(m_slotPrefab, m_grid, m_made, InventoryItemBase.Grid, m_made));
        if (m_made == m_planned)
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

    /// <summary>What lay in the reserve goes to the new highest places, and its slots show these.</summary>
    private void KeepReserveLast(InventoryController inventory, int old, int reserve)
    {
        var shift = m_slots.Count - old;
        // From the last down, so that a place is free before the next thing needs it.
        for (var index = old - 1; index >= Math.Max(0, old - reserve); index--)
        {
            if (At(inventory, index) is not { } item)
                continue;
            var other = At(inventory, index + shift);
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

    private static InventoryItemBase? At(InventoryController inventory, int index) =>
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
                m_overflowSlots.Add(MakeSlot(m_slotPrefab, m_grid, i + m_slots.Count - reserve, InventoryItemBase.Overflow, waiting[i].Index));
        }
    }

    public void OnSlotChanged(ItemSlot slot)
    {
        ShowIfChosen(slot);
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

    /// <summary>An overflow slot whose thing has found a place.</summary>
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

    /// <summary>While a thing of the ship is dragged, those that can't take its place there are dim.</summary>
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
