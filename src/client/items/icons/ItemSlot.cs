/*
 * Binds one place of the inventory, given by a context and an index, to the icon of the thing that
 * is there. Prepare looks the thing up by that address and PlaceItem installs its icon; afterwards
 * the InventoryController's events keep the slot in step, their handlers comparing the reported
 * item with the address. A dropped icon goes from OnDrop to Drop, which asks IsDropAllowed,
 * rearranges the icons at once and only then calls the controller. OnChanged reports new contents,
 * and on a ship it makes the owning Slots recompute the free points.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A slot for a thing: on a ship, in the inventory's grid, or for what has no room there. Things can be dragged here; the change is shown at once.</summary>
public sealed class ItemSlot : Behaviour, IDrop
{
    /// <summary>
    /// The Yes values tell Drop how to carry the drop out. Of the refusals, plain No has no case
    /// there, so nothing happens and no dialog opens.
    /// </summary>
    public enum AllowDropStatus
    {
        YesMove,
        YesSwap,
        /// <summary>
        /// The slot already has this same thing, but under another icon than the dropped one.
        /// </summary>
        YesReinstate,
        No,
        NoOutOfPoints,
        NoMissingTalent,
        NoIncompatibleSlot,
        NoChargeBackReflectiveMix,
    }

    public readonly ZorthEvent<ItemSlot> OnChanged = new();

    /// <summary>Raised when the thing of an overflow slot has gone elsewhere, so that the slot isn't needed any more.</summary>
    public readonly ZorthEvent<ItemSlot> OnOverflowLeft = new();

    [Bound] private SceneObject m_place = null!;
    [Bound] private ControlGroup m_body = null!;
    [Bound] private SceneObject? m_highlight;
    [Bound] private SinFader? m_sinFader;
    [Bound] private List<SlotColours> m_colourGroups = [];
    [Bound] private ToolTip? m_toolTip;
    [Bound] private bool m_isReserveSlot;
    /// <summary>
    /// The drags that lit the highlight; it goes out when the last of them has ended.
    /// </summary>
    private readonly HashSet<Draggable> m_dragged = [];
    /// <summary>
    /// Forms the slot's address together with m_index: an item belongs here if its own Context and
    /// Index equal both.
    /// </summary>
    private int m_context = InventoryItemBase.Nowhere;
    private int m_index = -1;
    /// <summary>
    /// Null for a slot that isn't part of a ship's Slots; IsDropAllowed then skips the check of
    /// slot points.
    /// </summary>
    private Slots? m_slots;

    /// <summary>The table row of a ship's slot; null in the inventory's grid.</summary>
    public ShipSlotsRow? Slot { get; private set; }

    public BaseItemIcon? Item { get; private set; }

    public int Context => m_context;

    /// <summary>
    /// Setting it changes only the address: the icon, its item and the object's name stay as they
    /// are until Prepare is called.
    /// </summary>
    public int Index { get => m_index; set => m_index = value; }

    private static SceneObject Template => Content.Load<SceneObject>("ItemSlot") ?? throw new FileNotFoundException("ItemSlot");

    /// <summary>Creates a slot of a ship.</summary>
    public static ItemSlot Create(ShipSlotsRow row, SceneObject? parent, List<ShipSlotPointsRow>? points)
    {
        var slot = Make(parent);
        slot.Slot = row;
        if (slot.m_toolTip != null)
            slot.m_toolTip.TextID = row.ToolTip;
        // Both lists follow the order of row.Types. A type without an entry in points gets null
        // and so an empty label; two entries for one type would make SingleOrDefault throw.
        slot.ShowKinds([.. row.Types.Select(SlotTypeRow.Get)], [.. row.Types.Select(type => points?.SingleOrDefault(p => p.Type == type)?.Points)]);
        return slot;
    }

    /// <summary>Creates a slot of one type that is only shown, such as in a message.</summary>
    public static ItemSlot Create(SlotTypeRow type, SceneObject? parent, int? points = null)
    {
        var slot = Make(parent);
        slot.ShowKinds([type], [points]);
        slot.m_colourGroups[0].ShowSign(type.Type);
        return slot;
    }

    /// <summary>Shows the icon of the slot's type, for a slot into which nothing can be put.</summary>
    public void ShowSign()
    {
        if (Slot is { Types: [var only] })
            m_colourGroups[0].ShowSign(only);
    }

    private static ItemSlot Make(SceneObject? parent) => (parent == null ? Template.CopyDetached() : Template.Copy(parent)).Require<ItemSlot>();

    private void ShowKinds(SlotTypeRow?[] types, int?[] points)
    {
        // Group i serves i + 1 types: with two types only group 1 is active, and its backgrounds 0
        // and 1 take types[0] and types[1]. Inactive groups aren't filled.
        for (var i = 0; i < m_colourGroups.Count; i++)
        {
            var group = m_colourGroups[i];
            group.Object.Active = i == types.Length - 1;
            for (var k = 0; k < group.Backgrounds.Count && group.Object.Active; k++)
            {
                group.Backgrounds[k].Colour = types[k]?.Colour ?? Colour.White;
                group.Points[k].Text = points[k]?.ToString() ?? "";
            }
        }
    }

    protected override void OnCreate()
    {
        this.Listen(InventoryController.OnAdd, ItemAdded);
        this.Listen(InventoryController.OnRemove, ItemRemoved);
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(ZorthResources.OnChanged, ResourceChanged);
    }

    protected override void OnStart()
    {
        if (m_isReserveSlot)
            m_toolTip?.SetArguments((uint)StaticData.GetConfigInt("DEFAULT_INVENTORY_RESERVE_SLOTS"));
    }

    protected override void OnEnable()
    {
        this.Listen(Draggable.OnDragBegin, DragBegan);
        this.Listen(Draggable.OnDragEnd, DragEnded);
        this.Listen(InventoryController.OnSeen, Seen);
        // OnSeen is listened to only from here on, so the arrow is worked out afresh in case
        // something changed before.
        EvaluateItemUpgradeability();
    }

    private void Seen(InventoryItemBase item)
    {
        if (Item?.Item == item)
            EvaluateItemUpgradeability();
    }

    /// <summary>
    /// Without the test for Nowhere, a slot that is only shown could claim an item that is nowhere
    /// and happens to have the same index.
    /// </summary>
    private bool IsHere(InventoryItemBase item) => this.IsAlive() && m_context != InventoryItemBase.Nowhere && item.Context == m_context && item.Index == m_index;

    private void ItemAdded(InventoryItemBase item)
    {
        if (IsHere(item))
            Prepare();
    }

    private void ItemRemoved(InventoryItemBase item)
    {
        if (!IsHere(item) || Item?.Item != item)
            return;
        // The icon has to go first, since CheckOverflow fills the slot only while Item is null.
        RemoveIcon();
        NotifyAll();
        CheckOverflow();
        if (m_context == InventoryItemBase.Overflow)
            OnOverflowLeft.Invoke(this);
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (!this.IsAlive())
            return;
        // An item that moves within the grid from index 4 to 7 takes this branch in slot 4 and the
        // next one in slot 7; if the address is unchanged, the icon is merely refreshed.
        if (Item?.Item == item && !IsHere(item))
        {
            // The server has put it elsewhere.
            RemoveIcon();
            NotifyAll();
        }
        else if (IsHere(item) && Item?.Item != item)
        {
            Prepare();
        }
        else if (IsHere(item))
        {
            Item!.Refresh();
            NotifyAll();
        }
        EvaluateItemUpgradeability();
    }

    private void ResourceChanged(ResourceType.Type type) => EvaluateItemUpgradeability();

    private void RemoveIcon()
    {
        if (Item == null)
            return;
        // An icon that has meanwhile moved to another slot names that one in Slot; it must
        // survive, so only the reference here is dropped.
        if (Item.IsAlive() && Item.Slot == this)
            Item.Object.DestroyNow();
        Item = null;
    }

    /// <summary>
    /// A row that isn't an ItemRow, or has no category, costs 0 under an empty category.
    /// </summary>
    private static (string Kind, int Cost) CostOf(BaseItemIcon icon) => icon.BaseItemData is ItemRow { SlotCategory: { } kind } row ? (kind, row.SlotCost) : ("", 0);

    /// <summary>How many slot points of a category the thing in this slot takes.</summary>
    public int PointsOf(string category) => Item != null && CostOf(Item) is var (kind, cost) && kind == category ? cost : 0;

    public void Prepare() => Prepare(m_context, m_index, m_slots);

    public void Prepare(int context, int index, Slots? slots)
    {
        RemoveIcon();
        (m_context, m_index, m_slots) = (context, index, slots);
        ReassignName();
        // Without an address there is nothing to look up: the slot stays empty and OnChanged isn't
        // raised.
        if (context == InventoryItemBase.Nowhere)
            return;
        // If there is no controller or no item at this address, the slot stays empty but still
        // notifies its listeners below.
        var thing = InventoryController.Instance?.Items.Values.FirstOrDefault(item => item.Context == context && item.Index == index);
        if (thing != null && BaseItemIcon.Create(thing) is { } icon)
            PlaceItem(icon, true);
        foreach (var ground in m_colourGroups.SelectMany(group => group.Backgrounds))
            ground.Enabled = context != InventoryItemBase.Overflow;
        if (m_sinFader != null)
            m_sinFader.Enabled = context == InventoryItemBase.Overflow;
        NotifyAll();
    }

    /// <summary>Names the object after its index: tutorials find slots by name.</summary>
    public void ReassignName() => Object.Name = $"{(m_isReserveSlot ? "Reserve" : "")}Slot ({m_index})";

    /// <summary>Puts an icon into this slot.</summary>
    /// <param name="clearOldSlot">Whether the icon's old slot becomes empty; not if another icon has taken its place there.</param>
    public void PlaceItem(BaseItemIcon icon, bool clearOldSlot)
    {
        icon.FillInto(m_place);
        icon.OpenInfoFromClick(ItemInfoDialog.Mode.Sell);
        icon.EnableDragging(true, m_context == InventoryItemBase.Grid ? 0.25f : 0, 1);
        icon.Get<Draggable>()?.DestroyAncestor();
        // The item gets its new address at once, so that IsHere already holds for this slot when
        // events arrive. A caller that needs the old address must read it beforehand.
        if (icon.Item is { } item)
            (item.Context, item.Index) = (m_context, m_index);
        // The old slot must let go before the links are set below. If it is this very slot, Item
        // is cleared and then set again.
        var old = icon.Slot;
        if (clearOldSlot && old != null)
        {
            old.Item = null;
            if (old.m_context == InventoryItemBase.Overflow)
                old.OnOverflowLeft.Invoke(old);
        }
        icon.Slot = this;
        Item = icon;
        EvaluateItemUpgradeability();
    }

    public void NotifyAll() => OnChanged.Invoke(this);

    public void EvaluateItemUpgradeability()
    {
        if (!this.IsAlive())
            return;
        if (Item is ItemIcon { Item: InventoryItem item } icon)
            icon.ShowUpgradeArrow(InventoryController.IsNewlyUpgradable(item));
        else if (Item is PieceIcon { Item: InventoryPiece piece } pieces)
            pieces.ShowUpgradeArrow(InventoryController.IsNewlyUpgradable(piece));
    }

    /// <summary>If this slot of the grid is free, moves the next thing that waits for room into it.</summary>
    public void CheckOverflow()
    {
        // Only the first waiting thing is considered: if it is a box and this is a reserve slot,
        // nothing moves.
        if (m_context != InventoryItemBase.Grid || Item != null || InventoryController.Instance is not { } inventory
            || inventory.FirstOverflowItem() is not { } waiting || m_isReserveSlot && waiting is InventoryBox)
            return;
        // Raised while the thing still has its overflow address, so that the overflow slot
        // recognises it and lets it go. Once the address is changed, OnAdd makes this slot find it
        // through Prepare.
        InventoryController.OnRemove.Invoke(waiting);
        (waiting.Context, waiting.Index) = (m_context, m_index);
        InventoryController.OnAdd.Invoke(waiting);
        inventory.MoveItem(waiting, m_context, m_index);
    }

    /// <summary>Shows the free points of the slot's types. An empty slot without free points is greyed out.</summary>
    public void UpdateSlotPoints()
    {
        if (m_slots == null || Slot == null || !this.IsAlive())
            return;
        // The numbers follow the order of Types and go to the group for that many types; for no
        // types, ElementAtOrDefault(-1) gives null and no label is written.
        var free = Slot.Types.Select(m_slots.GetFreePoints).ToList();
        if (m_colourGroups.ElementAtOrDefault(free.Count - 1) is { } group)
        {
            for (var i = 0; i < free.Count; i++)
                group.Points[i].Text = free[i].ToString();
        }
        // The sum decides for a slot of several types: empty with 0 and 2 free points it stays
        // usable, with 0 and 0 it doesn't.
        UIUtils.SetInteractable(m_body, Item != null || free.Sum() > 0);
    }

    /// <summary>Tells whether an icon can be put into a slot, and otherwise why not.</summary>
    /// <param name="testOther">Whether the slot's own thing, if there is one, must fit into the icon's old slot in exchange.</param>
    public static AllowDropStatus IsDropAllowed(ItemSlot? slot, BaseItemIcon? icon, bool testOther)
    {
        // An overflow slot accepts nothing. This also rules out exchanging a waiting thing for one
        // in another slot, because the reverse test ends here.
        if (slot == null || icon?.Item is not { } item || slot.m_context == InventoryItemBase.Overflow)
            return AllowDropStatus.No;
        if (!item.CanBeFittedTo(slot.Slot))
            return AllowDropStatus.NoIncompatibleSlot;
        if (slot.Slot != null && icon is ItemIcon moving && WouldViolateChargeBackReflectiveMix(moving, slot))
            return AllowDropStatus.NoChargeBackReflectiveMix;
        if (item is InventoryItem && slot.m_slots != null)
        {
            var (kind, cost) = CostOf(icon);
            // Within one ship the thing's cost is already counted, so nothing more is required.
            // Otherwise a present thing of the same category gives its points back: with 1 point
            // free, a thing of cost 3 may replace one of cost 2, since 1 + 2 covers 3.
            var required = icon.Slot?.m_context == slot.m_context ? 0 : cost;
            var credit = slot.Item is ItemIcon other && CostOf(other) is var (otherKind, otherCost) && otherKind == kind ? otherCost : 0;
            if (slot.m_slots.GetFreePoints(kind) + credit < required)
                return AllowDropStatus.NoOutOfPoints;
        }
        if (slot.m_isReserveSlot && item is InventoryBox)
            return AllowDropStatus.No;
        if (slot.Item == null)
            return AllowDropStatus.YesMove;
        // Equal TemporaryIDs mean the same thing: dropped on its own slot it changes nothing,
        // while a different icon of it may take the place.
        if (slot.Item.Item?.TemporaryID == item.TemporaryID)
            return icon.Slot == slot ? AllowDropStatus.No : AllowDropStatus.YesReinstate;
        // The reverse test passes false, so the recursion ends after one step. If the other thing
        // doesn't fit into the old slot, that refusal becomes the result.
        return testOther ? IsDropAllowed(icon.Slot, slot.Item, false) : AllowDropStatus.YesSwap;
    }

    /// <summary>Whether a ship would have both a reflecting and a charge-back shield, which exclude each other, if the item were put into this slot.</summary>
    public static bool WouldViolateChargeBackReflectiveMix(ItemIcon? moving, ItemSlot? target)
    {
        if (moving?.Item is not InventoryItem item || InventoryController.Instance is not { } inventory || target is not { Slot: not null, m_context: >= 0 })
            return false;
        var isChargeBack = InventoryItem.IsChargeBackShieldPassive(item.ItemData);
        if (!isChargeBack && !InventoryItem.IsReflectiveShieldPassive(item.ItemData))
            return false;
        // The moving item and the one it would replace are left out, since neither would remain as
        // a second shield beside it.
        return inventory.Items.Values.OfType<InventoryItem>().Any(other =>
            other.Context == target.m_context && other.Index >= 0 && other != item && other != target.Item?.Item
            && (isChargeBack ? InventoryItem.IsReflectiveShieldPassive(other.ItemData) : InventoryItem.IsChargeBackShieldPassive(other.ItemData)));
    }

    public void OnDrop(PointerEvent e)
    {
        if (Draggable.GetDragged<BaseItemIcon>(e) is { } icon)
            Drop(icon);
    }

    /// <summary>Moves a dropped icon here, exchanges it with the one in this slot, or shows why it can't stay.</summary>
    public void Drop(BaseItemIcon icon)
    {
        var old = icon.Slot;
        switch (IsDropAllowed(this, icon, true))
        {
            case AllowDropStatus.YesMove when icon.Item is { } item:
                if (item.Context == m_context && item.Index == m_index)
                    return;
                // Read before PlaceItem overwrites the item's address, because the controller is
                // told where the thing came from.
                var (oldContext, oldIndex) = (item.Context, item.Index);
                PlaceItem(icon, true);
                old?.NotifyAll();
                NotifyAll();
                InventoryController.Instance?.MoveItem(item, oldContext, oldIndex);
                // The old slot is empty now, so if it belongs to the grid, a waiting thing can
                // move up.
                old?.CheckOverflow();
                PlaySound(old);
                break;
            case AllowDropStatus.YesSwap when Item is { } other && old != null:
                // The order matters: this call clears Item here and gives the old slot its new
                // icon. The dropped icon then follows with false, as true would empty the old slot
                // again.
                old.PlaceItem(other, true);
                PlaceItem(icon, false);
                // Both slots are filled before either notifies, so that listeners adding up slot
                // points see the finished exchange.
                old.NotifyAll();
                NotifyAll();
                InventoryController.Instance?.SwapItems(other.Item!, icon.Item!);
                PlaySound(old);
                break;
            case AllowDropStatus.YesReinstate:
                // The slot already holds this thing, so the controller isn't asked to move
                // anything.
                PlaceItem(icon, true);
                break;
            case AllowDropStatus.NoOutOfPoints:
                var (kind, cost) = CostOf(icon);
                // A slot outside a ship has no Slots; if the reverse test of an exchange failed,
                // the points are those of the old slot's ship.
                ShipyardErrorDialog.Create().PrepareSlotPointsFull(kind, cost, (m_slots ?? old?.m_slots)?.GetFreePoints(kind) ?? 0, icon).Show();
                break;
            case AllowDropStatus.NoIncompatibleSlot:
                ShipyardErrorDialog.Refuse(icon, (dialog, category) => dialog.PrepareSlotIncompatible(category, icon));
                break;
            case AllowDropStatus.NoChargeBackReflectiveMix:
                ShipyardErrorDialog.Create().PrepareChargeBackReflectiveExclusive(icon).Show();
                break;
        }
    }

    private void PlaySound(ItemSlot? old)
    {
        var settings = AudioSettings.Instance;
        // Only a move from a ship's slot to one outside a ship counts as removal; any other uses
        // the add event.
        AudioPlayerWrapper.PostEvent(Slot == null && old?.Slot != null ? settings?.RemoveItemFromShipEvent : settings?.AddItemToShipEvent);
    }

    private void DragBegan(Draggable drag)
    {
        // Lit only for a free slot that would accept the thing, not for a possible exchange.
        if (m_highlight == null || IsDropAllowed(this, drag.Get<BaseItemIcon>(), true) != AllowDropStatus.YesMove)
            return;
        m_dragged.Add(drag);
        m_highlight.Active = true;
    }

    private void DragEnded(Draggable drag)
    {
        // Remove is false for a drag that didn't light this slot. One that did proves that
        // m_highlight isn't null.
        if (m_dragged.Remove(drag) && m_dragged.Count == 0)
            m_highlight!.Active = false;
    }
}
