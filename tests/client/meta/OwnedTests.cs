/*
 * Checks balances, prices, levels, the inventory, perks and paints against the built-in tables.
 * The constructor loads these anew for each test and only then creates the inventory, so a test
 * may change rows or swap whole tables without touching the next one. Things arrive as they would
 * from the server, in an Inventory message that is mostly built by Own. Crew and captain are
 * static and are reset in Dispose.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Client.Tests;

/// <summary>What the player owns, and what follows from it.</summary>
public sealed class OwnedTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    private readonly InventoryController m_inventory;

    public OwnedTests()
    {
        StaticData.Load(name => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null);
        m_inventory = SceneObject.Create("Inventory").AddComponent<InventoryController>();
        // Enum values with several names are listed once per name, hence Distinct.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 1000, 1000);
    }

    public void Dispose()
    {
        CrewController.Clear();
        (Captain.Level, Captain.XP) = (1, 0);
        m_loop.Dispose();
    }

    /// <summary>
    /// The name must exist in the loaded tables; an unknown one fails right here.
    /// </summary>
    private static uint IdOf(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    /// <summary>
    /// Transient ids count from 1 in the order of the arguments, so the first thing is Items[1].
    /// The 40 slots matter for the price of more room.
    /// </summary>
    private void Own(params (string Type, int Context, int Index)[] things)
    {
        var message = new Inventory { slots = 40 };
        foreach (var (i, thing) in things.Index())
            message.items.Add(new Item { transient_id = (uint)i + 1, type = IdOf(thing.Type), xp = 0, context = thing.Context, index = thing.Index });
        m_inventory.Receive(message);
    }

    [Theory]
    [InlineData(90, true, 120)]
    [InlineData(100, true, 100)]
    [InlineData(130, true, 130)]
    [InlineData(90, false, 100)]
    [InlineData(130, false, 130)]
    [InlineData(20, false, 50)]
    public void ABalanceGrowsUpToItsCap(int balance, bool allowOverflow, int result)
    {
        // With a cap of 100 and 30 to add, overflow lets 90 grow to 120, but a balance already at
        // the cap gains nothing. Without overflow 90 stops at 100. A balance of 130 is not cut
        // down in either case.
        StaticData.Resources.Single(row => row.ResourceID == ResourceType.Type.SC_ITEM).Cap = 100;
        ZorthResources.Set(ResourceType.Type.SC_ITEM, balance);
        ZorthResources.Add(ResourceType.Type.SC_ITEM, 30, true, allowOverflow);
        Assert.Equal(result, ZorthResources.Get(ResourceType.Type.SC_ITEM));
    }

    [Fact]
    public void ThingsAndTimeHaveTheirPriceInPearls()
    {
        var gold = StaticData.Resources.Single(row => row.ResourceID == ResourceType.Type.SC_ITEM);
        // Prices round up: 10 / 3 becomes 4, and 10 less a quarter is 7.5 and becomes 8. A ratio
        // of 0 converts one to one and does not divide by zero.
        foreach (var (ratio, discount, price) in new[] { (3f, 0f, 4), (0, 0, 10), (1, 0.25f, 8) })
        {
            gold.ConversionRatio = ratio;
            Assert.Equal(price, HardCurrency.ConvertToHC(discount, new Price(ResourceType.Type.SC_ITEM, 10)));
        }
        // Between two rows the price runs in a straight line, so 2 hours cost 15. Past the last
        // row its slope goes on: 20 + 2 × 5 = 30 for 5 hours.
        StaticData.TimeToHC = new("Hours,HC\n0,0\n1,10\n3,20\n");
        foreach (var (hours, pearls) in new[] { (0f, 0), (0.5f, 5), (1, 10), (2, 15), (3, 20), (5, 30) })
            Assert.Equal(pearls, HardCurrency.TimeToHC(hours * 3600, 1));
    }

    [Fact]
    public void LevelsFollowTheCurve()
    {
        var curve = StaticData.XPCurves.Single(row => row.CurveID == BaseItemRow.GetRow<ItemRow>("DECK_GUN_R1_E1")!.CurveID);
        // An item's curve holds totals, and reaching one exactly is enough for the level. With 150
        // points it is 50 into level 2, which spans 300 - 100 = 200.
        curve.Values = [0, 100, 300];
        foreach (var (xp, level) in new[] { (0, 1), (99, 1), (100, 2), (299, 2), (300, 3), (9000, 3) })
            Assert.Equal(level, new InventoryItem(IdOf("DECK_GUN_R1_E1"), xp).Level);
        var item = new InventoryItem(IdOf("DECK_GUN_R1_E1"), 150);
        Assert.Equal((50, 200, 3), (item.LevelXP, item.LevelXPMax, item.MaxLevel));

        // The captain's numbers are steps from level to level, so level 3 lies at 100 + 200 = 300.
        // Here the sum must be exceeded: 300 is still level 2 and 301 is level 3.
        StaticData.Captain = new("LevelID,XPReq\n1,0\n2,100\n3,200\n");
        foreach (var (xp, level) in new (uint, uint)[] { (0, 1), (100, 1), (101, 2), (300, 2), (301, 3), (9999, 3) })
            Assert.Equal(level, CrewController.CaptainLevel(xp));
    }

    [Fact]
    public void ARecordWithoutAPlaceLeavesTheThingNowhere()
    {
        Own(("DECK_GUN_R1_E1", 0, 1));
        var update = new UpdateInventory();
        // The record names neither type nor place. The type is kept from before and the points are
        // replaced, but the old place is not kept.
        update.items.Add(new Item { transient_id = 1, xp = 9 });
        m_inventory.OnUpdateInventory(update);
        var gun = (InventoryItem)m_inventory.Items[1];
        Assert.Equal((IdOf("DECK_GUN_R1_E1"), 9, InventoryItemBase.Nowhere, -1), (gun.TypeID, gun.TotalXP, gun.Context, gun.Index));
    }

    [Fact]
    public void ASwapTellsWhereEachCameFrom()
    {
        Own(("DECK_GUN_R1_E1", 1, 2), ("SWIVEL_GUN_R1_E1", -1, 7));
        var (gun, swivel) = (m_inventory.Items[1], m_inventory.Items[2]);
        var told = new List<(int, int, InventoryItemBase)>();
        void Hear(int context, int index, InventoryItemBase item) => told.Add((context, index, item));
        InventoryController.OnItemMoved.AddListener(Hear);
        (gun.Context, gun.Index, swivel.Context, swivel.Index) = (-1, 7, 1, 2);
        // Both items already have their new places when SwapItems is called. The place one came
        // from is thus the place the other has now, and that is what listeners are told.
        m_inventory.SwapItems(gun, swivel);
        InventoryController.OnItemMoved.RemoveListener(Hear);
        Assert.Equal([(1, 2, gun), (-1, 7, swivel)], told);
    }

    [Fact]
    public void MoreRoomCostsMoreByTheRow()
    {
        Own();
        StaticData.Config.Single(row => row.Key == "DEFAULT_INVENTORY_SLOTS").U32Val = 30;
        StaticData.Config.Single(row => row.Key == "INVENTORY_ROW_SIZE").U32Val = 5;
        StaticData.InventoryUpgradePrices = new("Cost\n1\n2\n4\n8\n");
        // 40 slots are two rows of 5 above the 30 at the start, so the next row costs the third
        // price, 4. Two rows cost 4 + 8 = 12, and a third repeats the last price: 4 + 8 + 8 = 20.
        // A part of a row is paid as a whole one.
        foreach (var (increase, rows, cost) in new[] { (3, 1, 4), (6, 2, 12), (15, 3, 20) })
        {
            Assert.Equal(rows, m_inventory.ComputeInventoryExpansionCost(increase, out var slots, out var price, false));
            Assert.Equal((rows * 5, cost), (slots, price));
        }
    }

    [Fact]
    public void EachMaterialOfAnEvolutionIsAnItemOfItsOwn()
    {
        BaseItemRow.GetRow<ItemRow>("DECK_GUN_R1_E1")!.LevelCostID = "";
        StaticData.Evolution = new("EvolutionID,SourceID,Materials,TargetID,TargetLevel\n1,DECK_GUN_R1_E1,SWIVEL_GUN_R1_E1;PLATES_R1_E1,DECK_GUN_R1_E2,1\n");
        // A second swivel gun can't stand in for the missing plates: the number of materials is
        // right, but one kind is lacking.
        foreach (var (others, can) in new (string[], bool)[] { (["SWIVEL_GUN_R1_E1", "PLATES_R1_E1"], true), (["SWIVEL_GUN_R1_E1", "SWIVEL_GUN_R1_E1"], false), (["PLATES_R1_E1"], false) })
        {
            Own([("DECK_GUN_R1_E1", 0, 0), .. others.Select((other, i) => (other, -1, i))]);
            Assert.Equal(can, ((InventoryItem)m_inventory.Items[1]).CanBeLeveledOrEvolved(false));
        }
    }

    /// <summary>Stats: (base + additions) × (1 + shares); a perk that asks for its own buffed value ends all the same.</summary>
    [Fact]
    public void PerksAddUp()
    {
        // Traced: (10 + 1 + 2) × (1 + 0.1 + 0.2) = 13 × 1.3 = 16.9.
        Assert.Equal(16.9f, new ItemSystem.Stat(10, 1, 0.1f, 2, 0.2f).FinalValue, 3);
        Own(("DECK_GUN_R1_E1", 0, 0));
        var perk = StaticData.PerkItems[0];
        // The perk's row is changed in place so that it raises the very attribute whose buffed
        // value it reads.
        var bonus = CrewPerksRow.Get(ItemPerksRow.Get(perk.ID).Perks[0]);
        (bonus.Attribute, bonus.AttributeOperation, bonus.SkillGroup) = (Attribute.BASE_VALUE, PerksAttributeOperation.Operation.ADDITIVE_BASE_BUFFED, "");
        var gun = (InventoryItem)m_inventory.Items[1];
        gun.Perks.Add(perk.ID);
        Assert.Equal(gun.Value * 3, ItemSystem.ComputeStat(gun, Attribute.BASE_VALUE), 1);
    }

    [Fact]
    public void WithNobodyInTrainingNothingIsHurried()
    {
        CrewController.Clear();
        CrewController.HurryTraining();
        Assert.False(CrewController.ReduceTrainingTimeAfterAdWatch());
        // The untouched balance shows that hurrying without a trainee costs nothing.
        Assert.Equal(1000, ZorthResources.Get(ResourceType.Type.HC));
    }

    [Fact]
    public void OnlyOnePaintIsWorn()
    {
        // A ship type without an id answers 0, and an unknown id answers null.
        Assert.Equal((1u, 10u, 0u, null),
            (ShipSkinsUtils.GetShipId("SHIP_DEFENDER"), ShipSkinsUtils.GetShipId("SHIP_TRICKSTER"), ShipSkinsUtils.GetShipId("SHIP_ROWING"), ShipSkinsUtils.GetShipType(999)));
        var paints = StaticData.ShipSkins.Where(row => row.ShipType == "SHIP_DEFENDER").Take(2).ToList();
        var message = new Inventory { slots = 40 };
        // The paint in use is marked by a power_score of 1, here the second one.
        message.items.AddRange(paints.Select((row, i) => new Item { transient_id = (uint)i + 1, type = row.ID, xp = 1, context = InventoryItemBase.Skins, index = i, power_score = (uint)i }));
        m_inventory.Receive(message);
        Assert.Equal(paints[1].ID, ShipSkinsUtils.GetAppliedSkinFromInventory("SHIP_DEFENDER")?.ID);
        Assert.Equal(2, ShipSkinsUtils.GetAllSkinsFromInventoryForShip("SHIP_DEFENDER").Count);
        // Now both paints carry the mark. No single one can be told as worn, so the answer is null
        // and not the first match.
        message.items[0].power_score = 1;
        m_inventory.Receive(message);
        Assert.Null(ShipSkinsUtils.GetAppliedSkinFromInventory("SHIP_DEFENDER"));
    }

    /// <summary>Only more than what the box promises is luck, also where it promises any item.</summary>
    [Theory]
    [InlineData("BOX_COMMON", "DECK_GUN_R1_E1", false, 0)]
    [InlineData("BOX_COMMON", "DECK_GUN_R3_E1", true, 2)]
    [InlineData("BOX_RARE", "DECK_GUN_R3_E1", false, 0)]
    [InlineData("BOX_FIRST", "SWIVEL_GUN_R2_E1", false, 0)]
    public void ABoxIsLuckyIfItGivesMoreThanItPromises(string box, string thing, bool isLucky, int grade)
    {
        var luck = new LuckyTest(LuckyTest.GetPromises(box));
        var row = BaseItemRow.GetRow<BaseItemRow>(thing)!;
        // IsLucky also sets Grade, so it has to be called first; the tuple is evaluated from left
        // to right. The grade stays 0 without luck.
        Assert.Equal((isLucky, grade), (luck.IsLucky(row, row.Rarity), luck.Grade));
    }
}
