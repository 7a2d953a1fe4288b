using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The client's copy of all things that the player owns. Changes are shown at once and sent to the server, whose messages correct them.</summary>
[UpdateOrder(UpdateOrders.Inventory)]
public sealed partial class InventoryController : SingletonBehaviour<InventoryController>
{
    public enum GearScoreChangeReason
    {
        Initial,
        Add,
        Remove,
        Update,
        Move,
        ShipChange,
    }

    private const int LastShip = 65534;

    public static readonly ZorthEvent OnNewInventory = new();
    public static readonly ZorthEvent<InventoryItemBase> OnAdd = new();
    public static readonly ZorthEvent<InventoryItemBase> OnRemove = new();
    public static readonly ZorthEvent<InventoryItemBase> OnItemUpdate = new();

    /// <summary>Raised with a thing's old context, its old index, and the thing.</summary>
    public static readonly ZorthEvent<int, int, InventoryItemBase> OnItemMoved = new();
    public static readonly ZorthEvent<int> OnActiveShipChange = new();
    public static readonly ZorthEvent<uint> OnSizeChange = new();

    /// <summary>Raised with the ship's index, its score before and after, and the reason.</summary>
    public static readonly ZorthEvent<int, int, int, GearScoreChangeReason> OnGearScoreChanged = new();

    private readonly Dictionary<int, int> m_gearScore = [];
    private readonly HashSet<int> m_gearScoreChanges = [];
    private int m_activeShip;

    /// <summary>All things that the player owns, by their transient ids.</summary>
    public Dictionary<uint, InventoryItemBase> Items { get; } = [];

    /// <summary>The number of slots in the inventory's grid.</summary>
    public uint Size { get; private set; }

    public int ActiveShip
    {
        get => m_activeShip;
        set
        {
            m_activeShip = value;
            OnActiveShipChange.Invoke(value);
            EvaluateGearScore(value, GearScoreChangeReason.ShipChange);
        }
    }

    private static int Reserve => StaticData.GetConfigInt("DEFAULT_INVENTORY_RESERVE_SLOTS");

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<Inventory>(Receive);
        this.Listen<AddInventory>(OnAddInventory);
        this.Listen<RemoveInventory>(OnRemoveInventory);
        this.Listen<UpdateInventory>(OnUpdateInventory);
        this.Listen<ActiveShip>(msg => ActiveShip = msg.index);
        this.Listen<BuyInventorySlotsResult>(msg => Resize(Math.Max(Size, msg.slots)));
        this.Listen<InventorySizeChanged>(msg => Resize(msg.new_size));
        this.Listen<Gacha.BoxOpened>(OnBoxOpened);
        this.Listen<OpenResult>(OnOpenResult);
        this.Listen<EquipSkinResult>(OnEquipSkinResult);
        this.Listen<CombineStackResult>(OnCombined.Invoke);
        this.Listen<SalvageItemResult>(OnSalvaged.Invoke);
    }

    /// <summary>Makes a ship the active one, which sails in the next battle, and tells the server.</summary>
    public void ChooseShip(int index)
    {
        if (index == ActiveShip)
            return;
        ActiveShip = index;
        RealtimeConnection.Send(new ActiveShip { index = index });
    }

    private void Resize(uint size)
    {
        if (size == Size)
            return;
        Size = size;
        OnSizeChange.Invoke(size);
    }

    public void Receive(Inventory msg)
    {
        Size = msg.slots;
        Items.Clear();
        foreach (var record in msg.items)
        {
            if (InventoryItemBase.Create(record) is not { } thing)
                continue;
            Items[record.transient_id] = thing;
            if (thing is InventoryBox box && (box.BoxData.MustOpen || Account.Current.Map == MapType.Type.TUTORIAL))
                Enqueue(new BoxQueueEntry(box, ItemBoxRow: null, TransientID: null));
        }
        OnNewInventory.Invoke();
    }

    /// <summary>Whether a change concerns the reserve slots at the end of the grid, or things that wait for a free slot.</summary>
    private bool TouchesReserve(InventoryItemBase thing, Item record) =>
        thing.Context == InventoryItemBase.Overflow || record.index >= Size - Reserve && record.index <= Size;

    private void NoteGearScoreChange(InventoryItemBase thing)
    {
        if (thing.Context is >= 0 and <= LastShip)
            m_gearScoreChanges.Add(thing.Context);
    }

    private void NotifyChanges(bool isReserveTouched, GearScoreChangeReason reason)
    {
        if (isReserveTouched)
            OnSizeChange.Invoke(Size);
        foreach (var ship in m_gearScoreChanges.ToArray())
            EvaluateGearScore(ship, reason);
        m_gearScoreChanges.Clear();
    }

    private void OnAddInventory(AddInventory msg)
    {
        var isReserveTouched = false;
        foreach (var record in msg.items)
        {
            if (InventoryItemBase.Create(record) is not { } thing)
                continue;
            Items[record.transient_id] = thing;
            OnAdd.Invoke(thing);
            isReserveTouched |= TouchesReserve(thing, record);
            NoteGearScoreChange(thing);
            if (thing is InventoryBox box)
                Enqueue(new BoxQueueEntry(box, ItemBoxRow: null, TransientID: null));
        }
        NotifyChanges(isReserveTouched, GearScoreChangeReason.Add);
    }

    public void OnRemoveInventory(RemoveInventory msg)
    {
        var isReserveTouched = false;
        foreach (var record in msg.items)
        {
            if (!Items.Remove(record.transient_id, out var thing))
                continue;
            OnRemove.Invoke(thing);
            isReserveTouched |= TouchesReserve(thing, record);
            NoteGearScoreChange(thing);
        }
        NotifyChanges(isReserveTouched, GearScoreChangeReason.Remove);
    }

    public void OnUpdateInventory(UpdateInventory msg)
    {
        var updated = new List<InventoryItemBase>();
        foreach (var record in msg.items)
        {
            if (Items.TryGetValue(record.transient_id, out var thing))
            {
                thing.Refresh(record);
                updated.Add(thing);
            }
            else
            {
                Log.Warning($"The server updated thing {record.transient_id}, which isn't here");
            }
        }
        // Raised only after all are updated: while two things change places, a handler would find both in the same one.
        foreach (var thing in updated)
        {
            OnItemUpdate.Invoke(thing);
            NoteGearScoreChange(thing);
        }
        NotifyChanges(false, GearScoreChangeReason.Update);
    }

    /// <summary>Tells the server and all listeners that a thing was moved. Its own context and index must be the new ones already.</summary>
    public void MoveItem(InventoryItemBase item, int oldContext, int oldIndex)
    {
        RealtimeConnection.Send(new MoveItem { transient_id = item.TemporaryID, context = item.Context, index = item.Index });
        OnItemMoved.Invoke(oldContext, oldIndex, item);
        if (item.Context != oldContext)
            EvaluateGearScores(oldContext, item.Context);
    }

    /// <summary>Tells the server and all listeners that two things have changed places. Their contexts and indices must be the new ones already.</summary>
    public void SwapItems(InventoryItemBase item1, InventoryItemBase item2)
    {
        RealtimeConnection.Send(new SwapItems { transient_id_a = item1.TemporaryID, transient_id_b = item2.TemporaryID });
        OnItemMoved.Invoke(item2.Context, item2.Index, item1);
        OnItemMoved.Invoke(item1.Context, item1.Index, item2);
        if (item1.Context != item2.Context)
            EvaluateGearScores(item1.Context, item2.Context);
    }

    private void EvaluateGearScores(params ReadOnlySpan<int> ships)
    {
        foreach (var ship in ships)
        {
            if (ship is >= 0 and <= LastShip)
                EvaluateGearScore(ship, GearScoreChangeReason.Move);
        }
    }

    /// <summary>Computes the gear score of a ship with all that is fitted to it, and raises <see cref="OnGearScoreChanged"/> if it has changed.</summary>
    public int EvaluateGearScore(int index, GearScoreChangeReason reason)
    {
        var sum = Items.Values.Where(thing => thing.Context == index).Sum(thing => thing.Power);
        if (m_gearScore.TryAdd(index, sum) || reason == GearScoreChangeReason.Initial)
            return sum;
        var before = m_gearScore[index];
        if (before != sum)
        {
            m_gearScore[index] = sum;
            OnGearScoreChanged.Invoke(index, before, sum, reason);
        }
        return sum;
    }

    public int GetGearScore(int index) => m_gearScore.TryGetValue(index, out var score) ? score : EvaluateGearScore(index, GearScoreChangeReason.Initial);

    public bool ContainsItem(uint itemTypeId) => Items.Values.Any(i => i.TypeID == itemTypeId);

    public bool ContainsItemInInventory(uint itemTypeId, int context) => Items.Values.Any(i => i.TypeID == itemTypeId && i.Context == context);

    public List<InventoryItemBase> GetItemsOfType(uint itemTypeId) => [.. Items.Values.Where(i => i.TypeID == itemTypeId)];

    public InventoryItemBase? GetItemByIndex(int index) => Items.Values.FirstOrDefault(i => i.Index == index);

    public List<InventoryItemBase> ItemsInContext(int context) => [.. Items.Values.Where(i => i.Context == context)];

    public int ItemsCountInInventory() => Items.Values.Count(i => i.Context == InventoryItemBase.Grid);

    public InventoryItemBase? FirstOverflowItem() => Items.Values.Where(i => i.Context == InventoryItemBase.Overflow).MinBy(i => i.Index);

    public List<InventoryPerk> GetCompatbilePerks(IReadOnlyCollection<string> fittingGroups) =>
        [.. Items.Values.OfType<InventoryPerk>().Where(p => p.PerkData.FittingGroup is { } group && fittingGroups.Contains(group))];

    public bool HasAllShips() => StaticData.Ships.All(row => !row.InShipyard || ContainsItem(row.ID));

    /// <summary>The ship with an index; null if the player has none there.</summary>
    public InventoryShip? GetShip(int index) => Items.Values.OfType<InventoryShip>().FirstOrDefault(s => s.Context == index && s.Index == InventoryItemBase.ShipItself);

    /// <summary>The weapon in the first slot of a ship that has one.</summary>
    public ItemRow? GetFirstWeapon(int context) => Items.Values.OfType<InventoryItem>()
        .Where(item => item.Context == context && item.Index != InventoryItemBase.ShipItself && item.IsAimed).MinBy(item => item.Index)?.ItemData;

    public bool HasWeapons() => Items.Values.OfType<InventoryItem>().Any(i => i.Context == ActiveShip && i.IsWeapon);

    public void UpdateAll()
    {
        foreach (var thing in Items.Values.ToList())
            OnItemUpdate.Invoke(thing);
    }
}
