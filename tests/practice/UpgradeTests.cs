/*
 * Tests the ways of improving things: levels for items and ships, evolution, boxes, crew training,
 * captain levels and the pay after a battle. Each test starts a player of its own, puts experience
 * or resources straight into the account where it needs them, then sends a request or calls the
 * game's code and reads the stored state. A refused request is answered too, so the tests can wait
 * for the answer and then check that nothing has changed.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>What makes ships, items, crew members and captains better.</summary>
public sealed class UpgradeTests
{
    [Fact]
    public void LevelsCostTheirPriceAndNothingElse()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        var gun = inventory.FittedItems[0];
        var row = BaseItemRow.GetRow<ItemRow>(gun.Type)!;
        // Single holds only while the first level is paid in one currency; the later assertions
        // reckon with that price alone.
        var price = LevelCostRow.GetLevelCost(row.LevelCostID, 1)!.Prices.Single();
        wallet.Add(price.Type, 500);
        wallet.Add(ResourceType.Type.HC, 100);
        var before = wallet[price.Type];
        Assert.True(player.Ask<UpdateInventory>(new LevelUpItem { transient_id = gun.Id }).items.Single().xp > 0);
        Assert.Equal(before - price.Value, wallet[price.Type]);

        // The next ship level needs a captain of level 2.
        Assert.Equal(0u, player.Ask<UpdateInventory>(new LevelUpItem { transient_id = inventory.ActiveShip.Id }).items.Single().xp);
        // The refusal before was answered with the ship still at 0; with more experience the same
        // request goes through.
        player.Session.Account.Get<ProfileState>().Xp = 1000;
        Assert.Equal(1u, player.Ask<UpdateInventory>(new LevelUpItem { transient_id = inventory.ActiveShip.Id }).items.Single().xp);

        // What is missing is bought for pearls, as the client has offered; without pearls nothing goes.
        wallet.Add(price.Type, -wallet[price.Type]);
        // gun is the stored item itself, so its Xp is noted before the next request changes it.
        var (pearls, level) = (wallet[ResourceType.Type.HC], gun.Xp);
        Assert.True(player.Ask<UpdateInventory>(new LevelUpItem { transient_id = gun.Id }).items.Single().xp > level);
        // With none of the currency left, the whole price of the second step is converted to
        // pearls, and the currency stays at 0.
        Assert.Equal((pearls - HardCurrency.ConvertToHC(LevelCostRow.GetLevelCost(row.LevelCostID, 2)!.Prices.Single()), 0), (wallet[ResourceType.Type.HC], wallet[price.Type]));
        wallet.Add(ResourceType.Type.HC, -wallet[ResourceType.Type.HC]);
        var xp = gun.Xp;
        Assert.Equal(xp, player.Ask<UpdateInventory>(new LevelUpItem { transient_id = gun.Id }).items.Single().xp);
    }

    [Fact]
    public void AnItemEvolvesWithItsMaterialsOnly()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        var evolution = StaticData.Evolution.First();
        foreach (var price in evolution.Prices)
            wallet.Add(price.Type, price.Value);
        var source = inventory.Give(BaseItemRow.GetRow<ItemRow>(evolution.SourceID)!.ID);
        // Puts the source at the end of its type's curve; the spare below stays as it was given.
        source.Xp = (uint)StaticData.XPCurves.First(c => c.CurveID == BaseItemRow.GetRow<ItemRow>(source.Type)!.CurveID).Values[^1];
        var spare = inventory.Give(source.Type);

        player.Run(0.5);

        // What the evolution doesn't need comes back.
        var request = new Evolution { evolution_id = evolution.EvolutionID, item_id = source.Id };
        // A feed that isn't needed stops the whole evolution: the spare is sent back and the
        // source keeps its type. The same request passes once the feed is empty.
        request.feed.Add(spare.Id);
        Assert.Equal(spare.Id, player.Ask<AddInventory>(request).items.Single().transient_id);
        Assert.Equal(evolution.SourceID, BaseItemRow.GetRow<ItemRow>(source.Type)!.IDText);
        request.feed.Clear();
        player.Ask<UpdateInventory>(request);
        Assert.Equal(evolution.TargetID, BaseItemRow.GetRow<ItemRow>(source.Type)!.IDText);
        Assert.Contains(spare, inventory.State.Items);
    }

    [Fact]
    public void ABoxGivesWhatItShows()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        foreach (var row in StaticData.ItemBoxes.Where(row => !row.IsResourceStack))
        {
            var box = inventory.Give(row.ID);
            // Counted with the box already inside, hence the minus one below: 10 things and 2 won
            // make 11.
            var (things, gold) = (inventory.State.Items.Count, wallet[ResourceType.Type.SC_ITEM]);
            var result = player.Ask<OpenResult>(new OpenItem { transient_id = box.Id });
            // The entries shown and the things and resources won must match in number; their kind
            // isn't compared.
            Assert.Equal(BoxUIDescriptionRow.GetDescriptions(row.ContentDescription)!.Count, result.transient_id.Count + result.resources.Count);
            Assert.Equal(box.Id, result.box_transient_id);
            Assert.All(result.transient_id, id => Assert.NotNull(inventory.State.Find(id)));
            Assert.Equal(things - 1 + result.transient_id.Count, inventory.State.Items.Count);
            Assert.Equal(gold + result.resources.Where(won => won.type == ResourceType.Type.SC_ITEM).Sum(won => won.amount), wallet[ResourceType.Type.SC_ITEM]);
            // Opened twice, it gives nothing, but the client isn't left waiting.
            Assert.Empty(player.Ask<OpenResult>(new OpenItem { transient_id = box.Id }).transient_id);
        }
    }

    [Fact]
    public void OneCrewMemberTrainsAtATime()
    {
        using var player = new Player().InHarbour();
        var (roster, wallet) = (player.Session.Account.Get<CrewState>(), player.Session.Get<Wallet>());
        (player.Session.Account.Get<ProfileState>().Xp, player.Session.Account.Get<CaptainLevelState>().PaidLevel) = (5000, 30);
        Assert.Equal(StaticData.Crew.Count(row => !row.Obsolete), player.Heard.OfType<Crew>().Last().members.Count);
        Assert.Equal(20u, player.Ask<CrewTraining>(new TrainCrew { crew_member_id = 20 }).crew_member_id);
        // Refused while 20 is in training; the answer waited for is the Crew, not a CrewTraining.
        player.Ask<Crew>(new TrainCrew { crew_member_id = 21 });
        Assert.Equal(20u, roster.Training);

        // The gunner's first tutorial ends at once for nothing, and gives the captain experience.
        var pearls = wallet[ResourceType.Type.HC];
        Assert.True(player.Ask<CaptainLevel>(new HurryCrewTraining { crew_member_id = 20 }).xp > 0);
        Assert.Equal((1, pearls), (roster.Levels[20], wallet[ResourceType.Type.HC]));

        // Learning at once is for those who have come far.
        wallet.Add(ResourceType.Type.HC, 9000);
        player.Session.Account.Get<ProfileState>().Xp = 100;
        // The 9000 pearls are there, so it is the captain's 100 experience that holds this back.
        player.Ask<Crew>(new QuickTrainCrew { crew_member_id = 20, levels = 5 });
        Assert.Equal(1, roster.Levels[20]);
        player.Session.Account.Get<ProfileState>().Xp = 5000;

        player.Ask<CrewTraining>(new TrainCrew { crew_member_id = 21 });
        // Moving the end to a second from now spares the wait; Run(2) goes past it, which ends the
        // training.
        roster.TrainingEnds = player.Session.Server.Clock.GetUtcNow().AddSeconds(1);
        player.Run(2);
        Assert.Equal((1, null), (roster.Levels[21], roster.Training));
    }

    /// <summary>Only more than a level's need lifts, so nobody should come to stand exactly there.</summary>
    [Fact]
    public void NoLevelNeedsASumOfUsualGains()
    {
        using var player = new Player();
        var gains = StaticData.CrewLevels.Select(row => (uint)row.XP).Concat([BattleReward.Victory.Xp, BattleReward.Defeat.Xp]);
        // A sum of gains is a multiple of their greatest common divisor, so a need that isn't one
        // can't be met exactly. Gains of 20 and 30 would give a step of 10: 45 is out of reach, 50
        // is not.
        var step = (int)gains.Aggregate((a, b) => (uint)System.Numerics.BigInteger.GreatestCommonDivisor(a, b));
        var need = 0;
        // need grows from row to row inside the assertion, because experience is summed from the
        // start; the rows have to come in order of level.
        Assert.All(StaticData.Captain.Skip(1), row => Assert.NotEqual(0, (need += (int)row.XPReq) % step));
    }

    [Fact]
    public void ACaptainLevelIsPaidOnce()
    {
        using var player = new Player().InHarbour();
        var (captainLevels, wallet) = (player.Session.Get<CaptainLevels>(), player.Session.Get<Wallet>());
        var gold = wallet[ResourceType.Type.SC_ITEM];
        captainLevels.AddXp(61);
        captainLevels.AddXp(1);
        player.Run(0.5f);
        // Single fails on a second CaptainLevelUp, and exactly 100 gold shows that the level was
        // paid once, though experience came twice.
        Assert.Equal(2u, player.Heard.OfType<CaptainLevelUp>().Single().level);
        Assert.Equal(gold + 100, wallet[ResourceType.Type.SC_ITEM]);
    }

    [Fact]
    public void PremiumPaysHalfAsMuchAgainAndTheResultTellsAll()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().PremiumUntil = player.Server.Clock.GetUtcNow().AddDays(1);
        var battle = new BattleMap(player.Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Deathmatch);
        var before = player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM];
        var result = BattlePay.Pay(player.Session, battle.Match, battle.Player);
        var gold = result.rewards.Single(reward => reward.resource_id == ResourceType.Type.SC_ITEM);
        // The room on either side allows for rounding: 101 gold may bring 50 or 51.
        Assert.InRange(gold.bonus_amount, (gold.amount - 1) / 2, (gold.amount + 1) / 2);
        Assert.Equal(before + (int)(gold.amount + gold.bonus_amount), player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM]);
    }
}
