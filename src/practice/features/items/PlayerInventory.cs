using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Keeps the player's ships and things. Other features give and take here, and the client hears of it.
/// Refusing a request means sending the truth again.
/// </summary>
[HubOrder(HubStep.Inventory)]
public sealed class PlayerInventory : Feature
{
    public const int Grid = InventoryItemBase.Grid;
    public const int Overflow = InventoryItemBase.Overflow;
    public const int Skins = InventoryItemBase.Skins;
    public const int ShipItself = InventoryItemBase.ShipItself;

    /// <summary>By slot. The second gun comes with the first lesson.</summary>
    private static readonly (int Slot, string Item)[] s_starterItems = [(0, "DECK_GUN_R1_E1"), (2, "PATCH_KIT_R1_E1")];

    public InventoryState State => Account.Get<InventoryState>();

    /// <summary>The ship that sails next.</summary>
    public StoredItem ActiveShip => State.Items.First(thing => thing.Context == State.ActiveShip && thing.Index == ShipItself);

    /// <summary>What is fitted to the ship that sails next, by slot.</summary>
    public List<StoredItem> FittedItems => [.. State.ItemsIn(State.ActiveShip).Where(thing => thing.Index >= 0).OrderBy(thing => thing.Index)];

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
        message.items.AddRange(State.Items.Select(thing => thing.ToMessage()));
        Send(message);
        Send(new ActiveShip { index = State.ActiveShip });
    }

    /// <summary>
    /// An account may come from a damaged file, or from a game with other tables: what isn't a thing here is put by, the rest gets numbers and
    /// places of its own. Nobody is without a ship.
    /// </summary>
    private void Repair()
    {
        var things = State.Items;
        SetUnknownItemsAside();
        State.LastId = Math.Max(State.LastId, things.Select(thing => thing.Id).DefaultIfEmpty().Max());
        var ids = new HashSet<uint> { 0 };
        var places = new HashSet<(int, int)>();
        bool IsShip(StoredItem thing) => BaseItemRow.GetType(thing.Type) == BaseItemRow.ItemCategory.Ship;
        foreach (var thing in things.OrderByDescending(IsShip).ToList())
        {
            if (!ids.Add(thing.Id))
                thing.Id = ++State.LastId;
            var isAboard = thing.Context >= 0 && (IsShip(thing) ? thing.Index == ShipItself : thing.Index >= 0 && places.Contains((thing.Context, ShipItself)));
            if ((isAboard || thing.Context < 0 && !IsShip(thing)) && places.Add((thing.Context, thing.Index)))
                continue;
            (thing.Context, thing.Index) = IsShip(thing) ? (places.Select(p => p.Item1 + 1).DefaultIfEmpty().Max(), ShipItself) : (FindFreePlace(out var place), place);
            places.Add((thing.Context, thing.Index));
        }
        foreach (var perk in things.SelectMany(RemoveMisplacedPerks).ToList())
            AddItem(perk, FindFreePlace(out var place), place);
        if (!places.Contains((State.ActiveShip, ShipItself)))
        {
            if (things.Find(IsShip) is { } ship)
                State.ActiveShip = ship.Context;
            else
                GiveStarterShip();
        }
        Account.Get<ProfileState>().Ship = BaseItemRow.GetRow<ShipRow>(ActiveShip.Type)!.IDText;
    }

    private void SetUnknownItemsAside()
    {
        static bool IsKnown(StoredItem thing) => BaseItemRow.GetRow<BaseItemRow>(thing.Type) != null;
        var unknown = State.Items.FindAll(thing => !IsKnown(thing));
        State.Items.RemoveAll(unknown.Contains);
        foreach (var thing in State.Items)
        {
            unknown.AddRange(thing.Perks.Where(perk => BaseItemRow.GetRow<BaseItemRow>(perk) == null).Select(perk => new StoredItem { Type = perk }));
            thing.Perks.RemoveAll(perk => BaseItemRow.GetRow<BaseItemRow>(perk) == null);
        }
        State.Items.AddRange(State.Unknown.Where(IsKnown));
        State.Unknown.RemoveAll(IsKnown);
        State.Unknown.AddRange(unknown);
    }

    /// <summary>Takes off an item the perks that it has no place for, or that do nothing there. Whoever asks puts them where the player finds them.</summary>
    internal static List<uint> RemoveMisplacedPerks(StoredItem thing)
    {
        var loose = thing.Perks;
        thing.Perks = BaseItemRow.GetRow<ItemRow>(thing.Type)?.PerksThatStay(loose) ?? [];
        foreach (var perk in thing.Perks)
            loose.Remove(perk);
        return loose.FindAll(perk => BaseItemRow.GetRow<PerkItemRow>(perk) != null);
    }

    /// <summary>What a new captain finds aboard.</summary>
    private void GiveStarterShip()
    {
        State.Slots = (uint)GridRows.FirstSlots;
        var ship = BaseItemRow.GetRow<ShipRow>(Account.Get<ProfileState>().Ship) ?? BaseItemRow.GetRow<ShipRow>(new ProfileState().Ship)!;
        State.ActiveShip = 0;
        AddItem(ship.ID, 0, ShipItself);
        foreach (var (slot, item) in s_starterItems)
            AddItem(IdOf(item), 0, slot);
    }

    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)?.ID ?? throw new InvalidDataException($"No table has the item {name}");

    private StoredItem AddItem(uint type, int context, int index, uint xp = 0, uint stack = 0)
    {
        var thing = new StoredItem { Id = ++State.LastId, Type = type, Xp = xp, Context = context, Index = index, Stack = stack };
        State.Items.Add(thing);
        return thing;
    }

    /// <summary>Everything goes and other things come; what has no place gets one.</summary>
    internal void ReplaceAll(IEnumerable<StoredItem> things, uint slots)
    {
        State.Items.Clear();
        State.Items.AddRange(things);
        State.Slots = Math.Max(slots, (uint)GridRows.FirstSlots);
        Repair();
    }

    /// <summary>What the player has, for the world's rules.</summary>
    public PlayerProgress Progress => new(
        (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp),
        [.. State.Items.Select(thing => BaseItemRow.GetRow<ShipRow>(thing.Type)).OfType<ShipRow>()],
        [.. State.Items.Where(thing => thing.Context >= 0).Select(thing => BaseItemRow.GetRow<ItemRow>(thing.Type)).OfType<ItemRow>()],
        [.. State.Items.Where(thing => thing.Context is Grid or Overflow).Select(thing => BaseItemRow.GetRow<ItemRow>(thing.Type)).OfType<ItemRow>()],
        Account.Get<CrewState>().Levels,
        type => Get<Wallet>()[type]);

    /// <summary>The things of a bundle. In place of a paint that the player has comes one that is missing, rather for a ship of the player's.</summary>
    public List<BaseItemRow> ItemsOf(BundleRow bundle)
    {
        var (ships, has) = (Progress.Ships.Select(ship => ship.IDText).ToHashSet(), State.Items.Select(thing => thing.Type).ToHashSet());
        return [.. bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)!)
            .Select(row => row is not ShipSkinsRow || !has.Contains(row.ID) ? row
                : StaticData.ShipSkins.Where(paint => !has.Contains(paint.ID)).OrderByDescending(paint => ships.Contains(paint.ShipType)).ThenByDescending(paint => paint.Rarity).FirstOrDefault())
            .OfType<BaseItemRow>()];
    }

    /// <summary>Gives new things: ships get a berth of their own, skins their wardrobe, pieces join their stack, all else gets the first free place.</summary>
    public List<StoredItem> Give(IEnumerable<uint> types)
    {
        Server.SaveSoon();
        var (given, added, grown) = (new List<StoredItem>(), new List<StoredItem>(), new HashSet<StoredItem>());
        foreach (var type in types)
        {
            if (BaseItemRow.GetRow<ItemPieceRow>(type) is { } piece && State.Items.Find(thing => thing.Type == type && thing.Stack < piece.StackSize) is { } stack)
            {
                stack.Stack++;
                given.Add(stack);
                if (!added.Contains(stack))
                    grown.Add(stack);
                continue;
            }
            var thing = BaseItemRow.GetType(type) switch
            {
                BaseItemRow.ItemCategory.Ship => AddItem(type, State.Items.Where(t => t.Index == ShipItself && t.Context >= 0).Max(t => t.Context) + 1, ShipItself),
                // Also a paint that isn't worn names its ship.
                BaseItemRow.ItemCategory.Skin => AddItem(type, Skins, State.ItemsIn(Skins).Select(t => t.Index + 1).DefaultIfEmpty().Max(),
                    ShipNumbers.Of(BaseItemRow.GetRow<ShipSkinsRow>(type)!.ShipType)),
                var category => AddItem(type, FindFreePlace(out var place), place, stack: category == BaseItemRow.ItemCategory.Piece ? 1u : 0),
            };
            given.Add(thing);
            added.Add(thing);
        }
        if (grown.Count > 0)
            SendChanged(grown);
        if (added.Count > 0)
            SendNew(added);
        // However it came: who has the ship needn't buy it any more.
        foreach (var thing in given.Where(thing => BaseItemRow.GetType(thing.Type) is BaseItemRow.ItemCategory.Ship or BaseItemRow.ItemCategory.Skin))
            Report(QuestTrigger.Trigger.BUY_ITEM, 1, BaseItemRow.GetRow<BaseItemRow>(thing.Type)!.IDText);
        foreach (var ship in added.Select(thing => BaseItemRow.GetRow<ShipRow>(thing.Type)).OfType<ShipRow>())
            Get<Refunds>().RefundPieces(ship);
        return given;
    }

    /// <summary>Gives what was won, and tells the ids and amounts for the message that shows it.</summary>
    public void GiveLoot(Loot loot, List<uint> ids, List<Resource> resources)
    {
        ids.AddRange(Give(loot.Things).Select(thing => thing.Id));
        foreach (var (type, value) in loot.Resources)
        {
            Get<Wallet>().Add(type, value);
            resources.Add(new Resource { type = type, amount = (uint)value });
        }
        Get<Wallet>().SendBalances();
    }

    public StoredItem Give(uint type) => Give([type])[0];

    /// <summary>Pays out a resource or a thing. The balances are sent by whoever pays the last one.</summary>
    /// <param name="isClaimed">The player asked for it; else it comes whole even into a full store.</param>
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
            Get<Wallet>().Earn(type, amount);
        else
            Get<Wallet>().Add(type, amount);
    }

    /// <summary>Pays all of a bundle out.</summary>
    /// <param name="isClaimed">The player asked for it; else it comes whole even into a full store.</param>
    public void Give(BundleRow bundle, bool isClaimed = true)
    {
        foreach (var (type, amount) in bundle.Resources)
            Give(type, amount, isClaimed);
        var things = bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)?.ID).OfType<uint>().ToList();
        if (things.Count > 0)
            Give(things);
    }

    /// <summary>Fits a new ship with the usual items of its type.</summary>
    public void FitUsualItems(StoredItem ship)
    {
        var row = BaseItemRow.GetRow<ShipRow>(ship.Type)!;
        var fitted = new List<StoredItem>();
        foreach (var item in Fittings.Usual(row, 1).Items)
        {
            var thing = new StoredItem { Type = item.TypeID };
            var slot = ShipSlotsRow.GetSlotsForShip(row.IDText)
                .Find(slot => !State.Items.Exists(t => t.Context == ship.Context && t.Index == slot.Index) && CanPlace((thing, ship.Context, slot.Index)));
            if (slot != null)
                fitted.Add(AddItem(item.TypeID, ship.Context, slot.Index));
        }
        SendNew(fitted);
    }

    /// <summary>The context and the first free place in it.</summary>
    private int FindFreePlace(out int place)
    {
        var taken = State.ItemsIn(Grid).Select(thing => thing.Index).ToHashSet();
        for (place = 0; place < State.Slots; place++)
        {
            if (!taken.Contains(place))
                return Grid;
        }
        place = State.ItemsIn(Overflow).Select(thing => thing.Index + 1).DefaultIfEmpty().Max();
        return Overflow;
    }

    /// <summary>Takes things away; what lies beyond the grid moves up.</summary>
    public void Remove(params IReadOnlyCollection<StoredItem> things)
    {
        var message = new RemoveInventory();
        message.items.AddRange(things.Select(thing => thing.ToMessage()));
        State.Items.RemoveAll(things.Contains);
        Send(message);
        FillGridFromOverflow();
    }

    /// <summary>Tells of new things, or of those that the client has taken away already, but shouldn't have.</summary>
    public void SendNew(params IReadOnlyCollection<StoredItem> things)
    {
        var message = new AddInventory();
        message.items.AddRange(things.Select(thing => thing.ToMessage()));
        Send(message);
    }

    public void SendChanged(params IReadOnlyCollection<StoredItem> things)
    {
        var message = new UpdateInventory();
        message.items.AddRange(things.Select(thing => thing.ToMessage()));
        Send(message);
    }

    private void FillGridFromOverflow()
    {
        var moved = new List<StoredItem>();
        foreach (var thing in State.ItemsIn(Overflow).OrderBy(thing => thing.Index))
        {
            if (FindFreePlace(out var place) != Grid)
                break;
            (thing.Context, thing.Index) = (Grid, place);
            moved.Add(thing);
        }
        if (moved.Count > 0)
            SendChanged(moved);
    }

    private void Move(MoveItem message)
    {
        if (State.Find(message.transient_id) is not { } thing)
            return;
        var isFree = !State.Items.Exists(t => t.Context == message.context && t.Index == message.index);
        if (isFree && IsMovable(thing) && CanPlace((thing, message.context, message.index)))
        {
            if (message.context >= 0 && thing.Context < 0)
                Report(QuestTrigger.Trigger.EQUIP_ITEM, 1, BaseItemRow.GetRow<BaseItemRow>(thing.Type)!.IDText);
            (thing.Context, thing.Index) = (message.context, message.index);
        }
        SendChanged(thing);
        FillGridFromOverflow();
    }

    private void Swap(SwapItems message)
    {
        List<StoredItem> things = [.. new[] { State.Find(message.transient_id_a), State.Find(message.transient_id_b) }.OfType<StoredItem>().Distinct()];
        if (things is [var a, var b] && IsMovable(a) && IsMovable(b) && CanPlace((a, b.Context, b.Index), (b, a.Context, a.Index)))
            (a.Context, a.Index, b.Context, b.Index) = (b.Context, b.Index, a.Context, a.Index);
        // Also one alone: the client has moved it to the place of the other, which is gone.
        SendChanged(things);
    }

    private static bool IsMovable(StoredItem thing) => thing.Context != Skins && !(thing.Context >= 0 && thing.Index == ShipItself);

    /// <summary>Whether the things may lie in their new places: inside the grid, or in slots of their kind, for which the ship has the points.</summary>
    private bool CanPlace(params (StoredItem Thing, int Context, int Index)[] places)
    {
        foreach (var (thing, context, index) in places)
        {
            if (context is Grid or Overflow)
            {
                // Nothing is put beyond the grid but what lies there.
                if (index < 0 || context == Grid && index >= State.Slots || context == Overflow && !places.Any(p => p.Thing.Context == Overflow))
                    return false;
                continue;
            }
            if (context < 0 || State.Items.Find(t => t.Context == context && t.Index == ShipItself) is not { } ship)
                return false;
            var shipId = BaseItemRow.GetRow<ShipRow>(ship.Type)!.IDText;
            if (BaseItemRow.GetRow<ItemRow>(thing.Type) is not { SlotCategory: { } category } item
                || ShipSlotsRow.GetSlotsForShip(shipId).Find(slot => slot.Index == index)?.Accepts(item) != true)
                return false;
            var others = State.ItemsIn(context).Where(t => t.Index >= 0 && !places.Any(p => p.Thing == t)).Concat(places.Where(p => p.Context == context).Select(p => p.Thing));
            var cost = others.Select(t => BaseItemRow.GetRow<ItemRow>(t.Type)).Where(row => row?.SlotCategory == category).Sum(row => row!.SlotCost);
            if (cost > ShipSlotPointsRow.GetSlotPointsForShip(shipId, category))
                return false;
        }
        return true;
    }

    /// <summary>A fitted thing that has become another may take more points than the ship has: then it goes to the store room.</summary>
    internal void UnfitIfOverSlotPoints(StoredItem thing)
    {
        if (thing.Context >= 0 && !CanPlace((thing, thing.Context, thing.Index)))
            (thing.Context, thing.Index) = (FindFreePlace(out var place), place);
    }

    private void BuyGridRow()
    {
        var bought = ((int)State.Slots - GridRows.FirstSlots) / GridRows.Length;
        if (Get<Wallet>().Pay(ResourceType.Type.HC, GridRows.Price(bought)))
        {
            State.Slots += (uint)GridRows.Length;
            Send(new BuyInventorySlotsResult { slots = State.Slots });
        }
        else
        {
            // A result only ever adds slots: the client, which has counted the row already, needs the plain size.
            Send(new InventorySizeChanged { new_size = State.Slots });
        }
        FillGridFromOverflow();
    }

    private void ChooseShip(int index)
    {
        // There it means the ship of the next launch.
        if (Session.Map is MatchMap)
            return;
        if (State.Items.Find(thing => thing.Context == index && thing.Index == ShipItself) is not { } ship || index < 0)
        {
            Send(new ActiveShip { index = State.ActiveShip });
            return;
        }
        State.ActiveShip = index;
        Account.Get<ProfileState>().Ship = BaseItemRow.GetRow<ShipRow>(ship.Type)!.IDText;
        Send(new ActiveShipChanged { player = Account.Get<ProfileState>().UserId, ship_item_id = ship.Type });
    }
}
