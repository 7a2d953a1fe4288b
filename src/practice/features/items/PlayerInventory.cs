using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Keeps the player's ships and items: other features add and remove them here, and it sends the client each change.
/// A refused request is answered with the items as they are, since the client shows a change before it asks.
/// </summary>
[HubOrder(HubStep.PlayerInventory)]
public sealed class PlayerInventory : Feature
{
    // Values of StoredItem.Context.
    public const int StoreRoom = InventoryItemBase.Grid;
    public const int Overflow = InventoryItemBase.Overflow;
    public const int Skins = InventoryItemBase.Skins;

    // The StoredItem.Index of a ship itself; the items on it have the numbers of their slots.
    public const int ShipIndex = InventoryItemBase.ShipItself;

    /// <summary>The items on a new captain's ship, by slot. The second gun comes with the first tutorial.</summary>
    private static readonly (int Slot, string Item)[] s_starterItems = [(0, "DECK_GUN_R1_E1"), (2, "PATCH_KIT_R1_E1")];

    public InventoryState State => Account.Get<InventoryState>();

    /// <summary>The ship that the player has chosen for the next battle.</summary>
    public StoredItem ActiveShip => State.Items.First(item => item.Context == State.ActiveShip && item.Index == ShipIndex);

    /// <summary>The items on <see cref="ActiveShip"/>, ordered by slot.</summary>
    public List<StoredItem> FittedItems => [.. State.ItemsIn(State.ActiveShip).Where(item => item.Index >= 0).OrderBy(item => item.Index)];

    protected internal override void Start()
    {
        Repair();
        On<MoveItem>(message => Move(message));
        On<SwapItems>(message => Swap(message));
        On<BuyInventorySlots>(_ => BuyGridRow());
        On<ActiveShip>(message => ChooseShip(message.index));
    }

    protected internal override void EnterHub()
    {
        var message = new Inventory { slots = State.Slots };
        message.items.AddRange(State.Items.Select(item => item.ToMessage()));
        Send(message);
        Send(new ActiveShip { index = State.ActiveShip });
    }

    /// <summary>
    /// Makes a loaded inventory valid, since it may come from a damaged file or from a game with other tables: sets unknown items aside,
    /// gives new ids and places to those that clash, and adds a ship if there is none.
    /// </summary>
    private void Repair()
    {
        var items = State.Items;
        SetUnknownItemsAside();
        State.LastId = Math.Max(State.LastId, items.Select(item => item.Id).DefaultIfEmpty().Max());
        var ids = new HashSet<uint> { 0 };
        var places = new HashSet<(int Context, int Index)>();
        bool IsShip(StoredItem item) => BaseItemRow.GetType(item.Type) == BaseItemRow.ItemCategory.Ship;
        foreach (var item in items.OrderByDescending(IsShip).ToList())
        {
            if (!ids.Add(item.Id))
                item.Id = ++State.LastId;
            var isOnShip = item.Context >= 0 && (IsShip(item) ? item.Index == ShipIndex : item.Index >= 0 && places.Contains((item.Context, ShipIndex)));
            if ((isOnShip || item.Context < 0 && !IsShip(item)) && places.Add((item.Context, item.Index)))
                continue;
            (item.Context, item.Index) = IsShip(item) ? (places.Select(place => place.Context + 1).DefaultIfEmpty().Max(), ShipIndex) : (FindFreePlace(out var place), place);
            places.Add((item.Context, item.Index));
        }
        foreach (var perk in items.SelectMany(RemoveMisplacedPerks).ToList())
            AddItem(perk, FindFreePlace(out var place), place);
        if (!places.Contains((State.ActiveShip, ShipIndex)))
        {
            if (items.Find(IsShip) is { } ship)
                State.ActiveShip = ship.Context;
            else
                GiveStarterShip();
        }
        Account.Get<ProfileState>().Ship = BaseItemRow.GetRow<ShipRow>(ActiveShip.Type)!.IDText;
    }

    /// <summary>Moves items and perks that no table has to a list of their own, and takes back those that a table has again.</summary>
    private void SetUnknownItemsAside()
    {
        static bool IsKnown(StoredItem item) => BaseItemRow.GetRow<BaseItemRow>(item.Type) != null;
        var unknown = State.Items.FindAll(item => !IsKnown(item));
        State.Items.RemoveAll(unknown.Contains);
        foreach (var item in State.Items)
        {
            unknown.AddRange(item.Perks.Where(perk => BaseItemRow.GetRow<BaseItemRow>(perk) == null).Select(perk => new StoredItem { Type = perk }));
            item.Perks.RemoveAll(perk => BaseItemRow.GetRow<BaseItemRow>(perk) == null);
        }
        State.Items.AddRange(State.Unknown.Where(IsKnown));
        State.Unknown.RemoveAll(IsKnown);
        State.Unknown.AddRange(unknown);
    }

    /// <summary>Removes the perks that an item has no place for, or that do nothing there, and returns them: the caller gives them back to the player.</summary>
    internal static List<uint> RemoveMisplacedPerks(StoredItem item)
    {
        var removed = item.Perks;
        item.Perks = BaseItemRow.GetRow<ItemRow>(item.Type)?.SelectFittingPerks(removed) ?? [];
        foreach (var perk in item.Perks)
            removed.Remove(perk);
        return removed.FindAll(perk => BaseItemRow.GetRow<PerkItemRow>(perk) != null);
    }

    /// <summary>Adds a new captain's first ship and its items.</summary>
    private void GiveStarterShip()
    {
        State.Slots = (uint)GridRows.FirstSlots;
        var ship = BaseItemRow.GetRow<ShipRow>(Account.Get<ProfileState>().Ship) ?? BaseItemRow.GetRow<ShipRow>(new ProfileState().Ship)!;
        State.ActiveShip = 0;
        AddItem(ship.ID, 0, ShipIndex);
        foreach (var (slot, item) in s_starterItems)
            AddItem(IdOf(item), 0, slot);
    }

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)?.ID ?? throw new InvalidDataException($"No table has the item {name}");

    private StoredItem AddItem(uint type, int context, int index, uint xp = 0, uint stack = 0)
    {
        var item = new StoredItem { Id = ++State.LastId, Type = type, Xp = xp, Context = context, Index = index, Stack = stack };
        State.Items.Add(item);
        return item;
    }

    /// <summary>Replaces the whole inventory, and finds places for the items that have none. Sends nothing to the client.</summary>
    internal void ReplaceAll(IEnumerable<StoredItem> items, uint slots)
    {
        State.Items.Clear();
        State.Items.AddRange(items);
        State.Slots = Math.Max(slots, (uint)GridRows.FirstSlots);
        Repair();
    }

    /// <summary>The player's level, ships, items, crew and balances, from which the world chooses rewards, offers and quests.</summary>
    public PlayerProgress Progress => new(
        (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp),
        [.. State.Items.Select(item => BaseItemRow.GetRow<ShipRow>(item.Type)).OfType<ShipRow>()],
        [.. State.Items.Where(item => item.Context >= 0).Select(item => BaseItemRow.GetRow<ItemRow>(item.Type)).OfType<ItemRow>()],
        [.. State.Items.Where(item => item.Context is StoreRoom or Overflow).Select(item => BaseItemRow.GetRow<ItemRow>(item.Type)).OfType<ItemRow>()],
        Account.Get<CrewState>().Levels,
        State.Items.Where(item => item.Context >= 0).Select(item => item.ToItem()).OfType<InventoryItem>().Where(item => item.ItemData.ObsoleteItem != true).Sum(item => item.MaxLevel - item.Level),
        type => Get<Wallet>()[type]);

    /// <summary>
    /// Returns the items that a bundle gives this player. A skin that the player has, or that is for a ship the player lacks, is replaced by another, if possible
    /// for one of the player's ships. It is left out if the player has all.
    /// </summary>
    public List<BaseItemRow> ItemsOf(BundleRow bundle)
    {
        var (ships, ownedTypes) = (Progress.Ships.Select(ship => ship.IDText).ToHashSet(), State.Items.Select(item => item.Type).ToHashSet());
        return [.. bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)!)
            .Select(row => row is not ShipSkinsRow given ? row
                : StaticData.ShipSkins.Where(skin => !ownedTypes.Contains(skin.ID)).OrderByDescending(skin => ships.Contains(skin.ShipType)).ThenByDescending(skin => skin == given)
                    .ThenByDescending(skin => skin.Rarity).FirstOrDefault())
            .OfType<BaseItemRow>()];
    }

    /// <summary>
    /// Adds an item of each type, sends them to the client and returns them. A piece joins its stack, which is returned in its stead; ships and skins have
    /// places of their own, all else gets the first free one.
    /// </summary>
    public List<StoredItem> Give(IEnumerable<uint> types)
    {
        Server.SaveSoon();
        var (given, added, changedStacks) = (new List<StoredItem>(), new List<StoredItem>(), new HashSet<StoredItem>());
        foreach (var type in types)
        {
            if (BaseItemRow.GetRow<ItemPieceRow>(type) is { } piece && State.Items.Find(item => item.Type == type && item.Stack < piece.StackSize) is { } stack)
            {
                stack.Stack++;
                given.Add(stack);
                if (!added.Contains(stack))
                    changedStacks.Add(stack);
                continue;
            }
            var item = BaseItemRow.GetType(type) switch
            {
                BaseItemRow.ItemCategory.Ship => AddItem(type, State.Items.Where(t => t.Index == ShipIndex && t.Context >= 0).Max(t => t.Context) + 1, ShipIndex),
                // The Xp of a skin is its ship's number.
                BaseItemRow.ItemCategory.Skin => AddItem(type, Skins, State.ItemsIn(Skins).Select(t => t.Index + 1).DefaultIfEmpty().Max(),
                    ShipNumbers.Of(BaseItemRow.GetRow<ShipSkinsRow>(type)!.ShipType)),
                var category => AddItem(type, FindFreePlace(out var place), place, stack: category == BaseItemRow.ItemCategory.Piece ? 1u : 0),
            };
            given.Add(item);
            added.Add(item);
        }
        if (changedStacks.Count > 0)
            SendChanged(changedStacks);
        if (added.Count > 0)
            SendNew(added);
        // A quest to buy a ship is done however the player got it.
        foreach (var item in given.Where(item => BaseItemRow.GetType(item.Type) is BaseItemRow.ItemCategory.Ship or BaseItemRow.ItemCategory.Skin))
            Report(QuestTrigger.Trigger.BUY_ITEM, 1, BaseItemRow.GetRow<BaseItemRow>(item.Type)!.IDText);
        foreach (var ship in added.Select(item => BaseItemRow.GetRow<ShipRow>(item.Type)).OfType<ShipRow>())
            Get<Refunds>().RefundPieces(ship);
        return given;
    }

    /// <summary>Gives items and resources, and adds their ids and amounts to the lists of the message that shows them.</summary>
    public void GiveLoot(Loot loot, List<uint> ids, List<Resource> resources)
    {
        ids.AddRange(Give(loot.ItemIds).Select(item => item.Id));
        foreach (var (type, value) in loot.Resources)
        {
            Get<Wallet>().Add(type, value);
            resources.Add(new Resource { type = type, amount = (uint)value });
        }
        Get<Wallet>().SendBalances();
    }

    public StoredItem Give(uint type) => Give([type])[0];

    /// <summary>Gives a resource or an item. The caller sends the balances after the last reward.</summary>
    /// <param name="isClaimed">Whether the player claimed it: then they only get as much of a resource as their store has room for; else all of it.</param>
    public void Give(Reward reward, bool isClaimed = true)
    {
        if (reward.item_idSpecified)
            Give(reward.item_id);
        else if (reward.resource is { } resource)
            Give(resource.type, (int)resource.amount, isClaimed);
    }

    private void Give(ResourceType.Type type, int amount, bool isClaimed)
    {
        if (isClaimed)
            Get<Wallet>().AddReward(type, amount);
        else
            Get<Wallet>().Add(type, amount);
    }

    /// <summary>Gives all resources and items of a bundle. The caller sends the balances.</summary>
    /// <param name="isClaimed">Whether the player claimed it: then they only get as much of a resource as their store has room for; else all of it.</param>
    public void Give(BundleRow bundle, bool isClaimed = true)
    {
        foreach (var (type, amount) in bundle.Resources)
            Give(type, amount, isClaimed);
        var items = bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)?.ID).OfType<uint>().ToList();
        if (items.Count > 0)
            Give(items);
    }

    /// <summary>Puts the usual items of its type on a new ship, in the slots that are free.</summary>
    public void FitUsualItems(StoredItem ship)
    {
        var row = BaseItemRow.GetRow<ShipRow>(ship.Type)!;
        var fitted = new List<StoredItem>();
        foreach (var item in Fittings.MakeDefault(row, 1).Items)
        {
            var stored = new StoredItem { Type = item.TypeID };
            var slot = ShipSlotsRow.GetSlotsForShip(row.IDText)
                .Find(slot => !State.Items.Exists(t => t.Context == ship.Context && t.Index == slot.Index) && CanPlace((stored, ship.Context, slot.Index)));
            if (slot != null)
                fitted.Add(AddItem(item.TypeID, ship.Context, slot.Index));
        }
        SendNew(fitted);
    }

    /// <summary>Finds the first free place, in the store room or else in the overflow, and returns which of the two it is.</summary>
    private int FindFreePlace(out int place)
    {
        var taken = State.ItemsIn(StoreRoom).Select(item => item.Index).ToHashSet();
        for (place = 0; place < State.Slots; place++)
        {
            if (!taken.Contains(place))
                return StoreRoom;
        }
        place = State.ItemsIn(Overflow).Select(item => item.Index + 1).DefaultIfEmpty().Max();
        return Overflow;
    }

    /// <summary>Removes items, also from the client's inventory. Items from the overflow then fill the free places of the store room.</summary>
    public void Remove(params IReadOnlyCollection<StoredItem> items)
    {
        var message = new RemoveInventory();
        message.items.AddRange(items.Select(item => item.ToMessage()));
        State.Items.RemoveAll(items.Contains);
        Send(message);
        FillStoreRoomFromOverflow();
    }

    /// <summary>Sends items that the client doesn't have: new ones, or those that it removed before its request was refused.</summary>
    public void SendNew(params IReadOnlyCollection<StoredItem> items)
    {
        var message = new AddInventory();
        message.items.AddRange(items.Select(item => item.ToMessage()));
        Send(message);
    }

    /// <summary>Sends the present state of items that the client has already.</summary>
    public void SendChanged(params IReadOnlyCollection<StoredItem> items)
    {
        var message = new UpdateInventory();
        message.items.AddRange(items.Select(item => item.ToMessage()));
        Send(message);
    }

    private void FillStoreRoomFromOverflow()
    {
        var moved = new List<StoredItem>();
        foreach (var item in State.ItemsIn(Overflow).OrderBy(item => item.Index))
        {
            if (FindFreePlace(out var place) != StoreRoom)
                break;
            (item.Context, item.Index) = (StoreRoom, place);
            moved.Add(item);
        }
        if (moved.Count > 0)
            SendChanged(moved);
    }

    private void Move(MoveItem message)
    {
        if (State.Find(message.transient_id) is not { } item)
            return;
        var isFree = !State.Items.Exists(t => t.Context == message.context && t.Index == message.index);
        if (isFree && IsMovable(item) && CanPlace((item, message.context, message.index)))
        {
            if (message.context >= 0 && item.Context < 0)
                Report(QuestTrigger.Trigger.EQUIP_ITEM, 1, BaseItemRow.GetRow<BaseItemRow>(item.Type)!.IDText);
            (item.Context, item.Index) = (message.context, message.index);
        }
        SendChanged(item);
        FillStoreRoomFromOverflow();
    }

    private void Swap(SwapItems message)
    {
        List<StoredItem> items = [.. new[] { State.Find(message.transient_id_a), State.Find(message.transient_id_b) }.OfType<StoredItem>().Distinct()];
        if (items is [var a, var b] && IsMovable(a) && IsMovable(b) && CanPlace((a, b.Context, b.Index), (b, a.Context, a.Index)))
            (a.Context, a.Index, b.Context, b.Index) = (b.Context, b.Index, a.Context, a.Index);
        // Also if only one of the two exists: the client has moved it already, and needs its real place.
        SendChanged(items);
    }

    private static bool IsMovable(StoredItem item) => item.Context != Skins && !(item.Context >= 0 && item.Index == ShipIndex);

    /// <summary>Whether items can be moved to these places: inside the store room, or into slots of their kind, if the ship has enough slot points.</summary>
    private bool CanPlace(params (StoredItem Item, int Context, int Index)[] places)
    {
        foreach (var (stored, context, index) in places)
        {
            if (context is StoreRoom or Overflow)
            {
                // Only items that are in the overflow already can be moved within it.
                if (index < 0 || context == StoreRoom && index >= State.Slots || context == Overflow && !places.Any(p => p.Item.Context == Overflow))
                    return false;
                continue;
            }
            if (context < 0 || State.Items.Find(t => t.Context == context && t.Index == ShipIndex) is not { } ship)
                return false;
            var shipId = BaseItemRow.GetRow<ShipRow>(ship.Type)!.IDText;
            if (BaseItemRow.GetRow<ItemRow>(stored.Type) is not { SlotCategory: { } category } item
                || ShipSlotsRow.GetSlotsForShip(shipId).Find(slot => slot.Index == index)?.Accepts(item) != true)
                return false;
            var others = State.ItemsIn(context).Where(t => t.Index >= 0 && !places.Any(p => p.Item == t)).Concat(places.Where(p => p.Context == context).Select(p => p.Item));
            var cost = others.Select(t => BaseItemRow.GetRow<ItemRow>(t.Type)).Where(row => row?.SlotCategory == category).Sum(row => row!.SlotCost);
            if (cost > ShipSlotPointsRow.GetSlotPointsForShip(shipId, category))
                return false;
        }
        return true;
    }

    /// <summary>Moves a fitted item to the store room if it takes more slot points than the ship has, as it may after its type has changed.</summary>
    internal void UnfitIfOverSlotPoints(StoredItem item)
    {
        if (item.Context >= 0 && !CanPlace((item, item.Context, item.Index)))
            (item.Context, item.Index) = (FindFreePlace(out var place), place);
    }

    /// <summary>Sells the player another row of places in the store room.</summary>
    private void BuyGridRow()
    {
        var boughtRows = ((int)State.Slots - GridRows.FirstSlots) / GridRows.SlotsPerRow;
        if (Get<Wallet>().Pay(ResourceType.Type.HC, GridRows.Price(boughtRows)))
        {
            State.Slots += (uint)GridRows.SlotsPerRow;
            Send(new BuyInventorySlotsResult { slots = State.Slots });
        }
        else
        {
            // The client has added the row already, and a result can't take it back: this message sets the size.
            Send(new InventorySizeChanged { new_size = State.Slots });
        }
        FillStoreRoomFromOverflow();
    }

    private void ChooseShip(int index)
    {
        // In a battle the message chooses the ship to continue with, and the battle handles it.
        if (Session.Map is MatchMap)
            return;
        if (State.Items.Find(item => item.Context == index && item.Index == ShipIndex) is not { } ship || index < 0)
        {
            Send(new ActiveShip { index = State.ActiveShip });
            return;
        }
        State.ActiveShip = index;
        Account.Get<ProfileState>().Ship = BaseItemRow.GetRow<ShipRow>(ship.Type)!.IDText;
        Send(new ActiveShipChanged { player = Account.Get<ProfileState>().UserId, ship_item_id = ship.Type });
    }
}
