/*
 * Start registers one handler for each developer message, and those handlers change the account's
 * state directly or through the inventory and the wallet. Crew and captain experience are written
 * here, after which the feature that owns them is called to send the client the outcome. Both
 * kinds of travel request end in TravelTo, which picks the kind of map and moves the session
 * there. Apart from these requests, Step sends ship positions during a match.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;
using Zorth.Scenario;

namespace Zorth.Practice;

/// <summary>Answers the developer tools: gives items, balances and levels, and travels to other maps. Only servers started for developers get these messages.</summary>
[HubOrder(HubStep.Cheats)]
public sealed class Cheats : Feature
{
    /// <summary>The number of battles after which matches aren't made easier for a newcomer any more.</summary>
    private const uint ExperiencedBattles = 10;

    /// <summary>The most items that one request gives, since more would only fill the store room.</summary>
    private const int MaxItemsAtOnce = 60;

    /// <summary>Frames between two messages with the ships' positions.</summary>
    private const int PositionInterval = 5;

    private PlayerInventory Inventory => Get<PlayerInventory>();

    private ProfileState Profile => Account.Get<ProfileState>();

    protected internal override void Start()
    {
        // The minimum is taken before the cast, so a request for 500 pieces repeats the id 60
        // times.
        On<DebugCheatItem>(message => Give([.. Enumerable.Repeat(message.item_id, (int)Math.Min(message.num, MaxItemsAtOnce))], message.xpSpecified ? message.xp : 0));
        On<DebugCheatItems>(GiveAll);
        On<DebugCheatShip>(message => Give([message.item_id], xp: 0));
        On<DebugCheatResource>(SetAndSendBalance);
        // Items in any other context stay with the player.
        On<DebugClearInventory>(_ => Inventory.Remove([.. Inventory.State.Items.Where(item => item.Context is PlayerInventory.StoreRoom or PlayerInventory.Overflow)]));
        On<DebugCheatPlayerData>(LoadSnapshot);
        // Counts up from level 1 until a level has no row, and takes the last one found: 0 if even
        // level 1 has none, and never above 100.
        On<DebugMaxCrew>(_ => SetCrewLevels(id => Enumerable.Range(1, 100).TakeWhile(level => CrewTrainingCosts.LevelRow(id, level) != null).LastOrDefault()));
        On<DebugResetCrew>(_ => SetCrewLevels(_ => 0));
        On<DebugSetBaseXP>(message =>
        {
            // Adding 0 makes CaptainLevels compare the new total with the levels already paid. If
            // level 5 was paid and the total now means level 8, the rewards of 6, 7 and 8 are due;
            // a lower total doesn't take back the paid levels.
            Profile.Xp = message.base_xp;
            Get<CaptainLevels>().AddXp(0);
        });
        // The maximum keeps a higher count as it is.
        On<DebugSkipBotBattles>(_ => Profile.CasualMatches = Math.Max(Profile.CasualMatches, ExperiencedBattles));
        On<DebugWipeAccount>(_ =>
        {
            Server.StartNewGame();
            // The features go on until the client has started anew, and need a ship until then.
            Inventory.ReplaceAll([], slots: 0);
            Send(new DebugWipeAccount());
        });
        On<MapTravel>(message => TravelTo(StaticData.Maps.FirstOrDefault(row => row.ID == message.map_id)));
        // The id of a map of another type finds no row here, and TravelTo ignores null.
        On<ScenarioTravel>(message => TravelTo(StaticData.Maps.FirstOrDefault(row => row.ID == message.scenario_id && row.Type == MapType.Type.SCENARIO)));
    }

    private void Give(IReadOnlyCollection<uint> types, uint xp)
    {
        // Ids without a row are dropped, so one unknown id doesn't spoil the rest of the request.
        var known = types.Where(type => BaseItemRow.GetRow<BaseItemRow>(type) != null).ToList();
        if (known.Count == 0)
            return;
        var given = Inventory.Give(known);
        // Only types with an ItemRow take experience; other things are given without it.
        var itemsWithXp = given.Where(item => xp > 0 && BaseItemRow.GetRow<ItemRow>(item.Type) != null).ToList();
        foreach (var item in itemsWithXp)
            item.Xp = xp;
        if (itemsWithXp.Count > 0)
            Inventory.SendChanged(itemsWithXp);
    }

    /// <summary>
    /// Filters by evolution only for items, but by rarity for boxes and perks too.
    /// </summary>
    private void GiveAll(DebugCheatItems message)
    {
        // An empty list means no filter.
        bool IsChosen(List<uint> chosen, int value) => chosen.Count == 0 || chosen.Contains((uint)value);
        var rows = new List<BaseItemRow>();
        if (message.items)
            rows.AddRange(StaticData.Items.Where(row => IsChosen(message.evo, row.Evolution)));
        if (message.boxes)
            rows.AddRange(StaticData.ItemBoxes);
        if (message.perks)
            rows.AddRange(StaticData.PerkItems);
        // The limit counts all kinds together in the order added: 50 matching items and 20 boxes
        // give 50 items and 10 boxes.
        Give([.. rows.Where(row => IsChosen(message.rarity, row.Rarity)).Select(row => row.ID).Take(MaxItemsAtOnce)], message.xpSpecified ? message.xp : 0);
    }

    private void SetAndSendBalance(DebugCheatResource message)
    {
        SetBalance(message);
        Get<Wallet>().SendBalances();
    }

    /// <summary>
    /// Sends nothing, so a snapshot can set several balances in a row.
    /// </summary>
    private void SetBalance(DebugCheatResource message)
    {
        var type = (ResourceType.Type)message.resource;
        // The wallet adds a difference, so the target is converted: for a target of 500, a balance
        // of 200 gets 300 and one of 800 gets -300.
        if (Enum.IsDefined(type))
            Get<Wallet>().Add(type, (int)Math.Min(message.balance, int.MaxValue) - Get<Wallet>()[type]);
    }

    private void SetCrewLevels(Func<uint, int> level)
    {
        var crew = Account.Get<CrewState>();
        // Must be cleared before EnterHub, which would otherwise finish a training that is due and
        // add a level to those set here.
        crew.Training = null;
        // Level 0 is stored as a missing entry, which CrewMembers reads as 0.
        crew.Levels = StaticData.Crew.Where(row => !row.Obsolete).ToDictionary(row => row.ID, row => level(row.ID)).Where(pair => pair.Value > 0).ToDictionary();
        Get<CrewMembers>().EnterHub();
    }

    /// <summary>Converts an item of a snapshot, which holds the number of pieces where other items have their experience.</summary>
    private static StoredItem ToStoredItem(Item item)
    {
        var (xp, stack) = BaseItemRow.GetRow<ItemPieceRow>(item.type) != null && !item.stack_sizeSpecified ? (0, item.xp) : (item.xp, item.stack_size);
        return new StoredItem { Type = item.type, Context = item.context, Index = item.index, Xp = xp, Stack = stack, Perks = [.. item.perks] };
    }

    /// <summary>Replaces the player's items and balances with those of a snapshot, and enters the harbour again.</summary>
    private void LoadSnapshot(DebugCheatPlayerData data)
    {
        // A snapshot that isn't marked as complete leaves the items alone, but its balances still
        // count.
        if (data.inventory is { everything: true } inventory)
            Inventory.ReplaceAll(inventory.items.Select(ToStoredItem), inventory.inventory_size);
        foreach (var balance in data.resources)
            SetBalance(balance);
        Session.MoveToMap(new HubMap(Server));
    }

    private void TravelTo(MapRow? row)
    {
        // A null row matches no case, so the player stays where they are.
        switch (row?.Type)
        {
            case MapType.Type.HUB:
                Session.MoveToMap(new HubMap(Server));
                break;
            case MapType.Type.TUTORIAL:
                Enter(new FirstBattle(Session));
                break;
            case MapType.Type.ARENA or MapType.Type.SCENARIO when MapFiles.Load(row.FileName) is { } file:
                // The order is the preference: the first mode that the map file supports wins, and
                // casual is used if none does. The rules are all built before that check, so a map
                // without rings still asks for one control point.
                ArenaRules[] modes = [BattleRules.Casual, BattleRules.PointControl(Math.Max(1, file.Rings.Length)), BattleRules.CaptureTheFlag, BattleRules.Deathmatch, BattleRules.FreeForAll];
                Enter(new BattleMap(Session, row, Array.Find(modes, rules => file.Modes.Contains(BattleRules.ModeOf(rules))) ?? modes[0]));
                break;
        }
    }

    private void Enter(MapInstance map)
    {
        Session.MoveToMap(map);
        Server.Add(map);
    }

    protected internal override void Step()
    {
        // Sends on frames 0, 5, 10 and so on.
        if (!Server.Options.ForDevelopers || Session.Map is not MatchMap map || map.Frame % PositionInterval != 0)
            return;
        foreach (var fighter in map.Match.Fighters.Where(fighter => fighter is { IsAfloat: true, Ship: not null }))
        {
            var state = fighter.Ship!.State;
            Send(new DebugShipPosition
            {
                user_id = fighter.Id,
                frame = map.Frame,
                position = new Vector3 { x = state.Position.X, y = state.Position.Y, z = state.Position.Z },
                orientation = state.Orientation,
            }, Channel.Semantic.Physics);
        }
    }
}
