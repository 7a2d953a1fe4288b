/*
 * Runs the weekend's events by moving the player's clock and watches quests, keys, tickets and
 * prizes. Captain makes an experienced player and GoTo stops on the day of an announcement, so the
 * tests with an event let one more day go by to have it begin. From there they report actions to
 * the session or send requests, and check the messages heard and the account's stored state. The
 * last test needs no event and checks which ships a battle offers.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.EventState.State;

namespace Zorth.Practice.Tests;

/// <summary>The weekend's event follows the clock, sells for what it says, and leaves nothing behind unpaid.</summary>
public sealed class WeekendTests
{
    /// <summary>
    /// Ownership goes to the caller, which has to dispose the player.
    /// </summary>
    private static Player Captain()
    {
        var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 200_000;
        return player;
    }

    /// <summary>Lets days go by until an event of the kind is announced.</summary>
    private static AddEvent GoTo(Player player, bool hasTickets)
    {
        // The bound makes a kind that doesn't come end in the exception below and not in an
        // endless loop.
        for (var day = 0; day < 20; day++)
        {
            player.NextDay();
            // Only ids from 1000 on count. An event that already runs is passed over, since the
            // tests need the day before its beginning; the kind is told by whether ticket_spending
            // is there.
            if (player.Heard.OfType<AddEvent>().FirstOrDefault(e => e.event_id >= 1000) is { } told && told.state == State.ANNOUNCED
                && told.client_data!.spending_data!.ticket_spending != null == hasTickets)
                return told;
        }
        throw new InvalidOperationException("No such event comes");
    }

    [Fact]
    public void QuestsPayKeysAndKeysBuyTheGreatPrize()
    {
        using var player = Captain();
        var wallet = player.Session.Get<Wallet>();
        var announced = GoTo(player, hasTickets: false);
        Assert.Equal(0, player.Session.Account.Get<QuestsState>().Quests.Count(quest => quest.Event != 0));
        player.NextDay();
        var quests = player.Session.Account.Get<QuestsState>().Quests.FindAll(quest => quest.Event == announced.event_id);
        Assert.Equal(6, quests.Count);

        // Two battles are the first quest.
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.BATTLE, 2));
        player.Ask<Resources>(new ClaimQuestReward { quest_id = quests[0].Id });
        Assert.Equal(1, wallet[ResourceType.Type.EVENT_TOKEN]);
        // One key is too little for reward 3, so the progress told stays 0.
        Assert.Equal(0u, player.Ask<EventBigKeyRewardProgress>(new BuyEventKeyReward { event_id = announced.event_id, reward_index = 3 }).progress);

        wallet.Add(ResourceType.Type.EVENT_TOKEN, 49);
        Assert.Equal(25u, player.Ask<EventBigKeyRewardProgress>(new BuyEventKeyReward { event_id = announced.event_id, reward_index = 3 }).progress);
        // 25 is short of the great prize, so the claim changes nothing.
        Assert.Equal(25u, player.Ask<EventBigKeyRewardProgress>(new ClaimEventBigKeyReward { event_id = announced.event_id }).progress);
        Assert.Equal(40u, player.Ask<EventBigKeyRewardProgress>(new BuyEventKeyReward { event_id = announced.event_id, reward_index = 2 }).progress);
        // Reward 2 has added 15 to the 25. There is no reward 99, and the answer repeats the
        // progress.
        Assert.Equal(40u, player.Ask<EventBigKeyRewardProgress>(new BuyEventKeyReward { event_id = announced.event_id, reward_index = 99 }).progress);
        wallet.Add(ResourceType.Type.EVENT_TOKEN, 50);
        // Two more of reward 3 bring the progress to 40 + 25 + 25 = 90.
        for (var i = 0; i < 2; i++)
            player.Ask<EventBigKeyRewardProgress>(new BuyEventKeyReward { event_id = announced.event_id, reward_index = 3 });

        // Away until it is over: both great prizes and a finished quest come by themselves.
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 3));
        // Read after the last report of the event's days, so the difference below comes from what
        // happens while the days go by.
        var (keys, things) = (wallet[ResourceType.Type.EVENT_TOKEN], player.Session.Account.Get<InventoryState>().Items.Count);
        for (var day = 0; day < 5; day++)
        {
            player.NextDay();
            // The day after it counts nothing more.
            if (player.Server.Clock.GetUtcNow().DayOfWeek == DayOfWeek.Monday)
                player.Session.Report(new PlayerAction(QuestTrigger.Trigger.BATTLE, 50));
        }
        // The two things are the great prizes and the two keys the finished quest's pay; keys
        // earned by the Monday report would show here as more.
        Assert.Equal((keys + 2, things + 2), (wallet[ResourceType.Type.EVENT_TOKEN], player.Session.Account.Get<InventoryState>().Items.Count));
        // The rest counts towards the next one.
        Assert.Equal(10u, player.Session.Account.Get<WeekendState>().SpentKeys);
        Assert.Equal(0, player.Session.Account.Get<QuestsState>().Quests.Count(quest => quest.Event != 0));
    }

    /// <summary>What is done can be collected when the event is over, and what asks for collecting goes on with it.</summary>
    [Fact]
    public void AfterItsEndAnEventTellsWhatWasMissed()
    {
        using var player = Captain();
        var id = GoTo(player, hasTickets: false).event_id;
        player.NextDay();
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.BATTLE, 2));
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.DESTROY_SHIP, 3));
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.WIN, 3));
        while (player.Server.Clock.GetUtcNow().DayOfWeek != DayOfWeek.Monday)
            player.NextDay();
        // Reads the last QuestState heard, so after a claim the player has to run before the new
        // states show.
        List<Quest> Book() => [.. player.Heard.OfType<QuestState>().Last().quests.Where(quest => quest.event_id == id)];
        Quest.State[] States() => [.. Book().Select(quest => quest.state)];
        const Quest.State done = Quest.State.COMPLETE, missed = Quest.State.EXPIRED, paid = Quest.State.CLAIMED;
        Assert.Equal([done, done, Quest.State.IN_PROGRESS, missed, missed, missed], States());
        // The third quest asks for collecting: these two claims complete it, though the event is
        // over.
        player.Ask<Resources>(new ClaimQuestReward { quest_id = Book()[0].quest_id });
        player.Ask<Resources>(new ClaimQuestReward { quest_id = Book()[1].quest_id });
        player.Run(0.2);
        Assert.Equal([paid, paid, done, missed, missed, missed], States());
        // A battle counts by the moment at which it began.
        var midnight = GameDates.StartOfDay(GameDates.DayOf(player.Server.Clock.GetUtcNow()));
        var damage = player.Session.Account.Get<QuestsState>().Quests.Single(quest => quest.Id == Book()[3].quest_id);
        // First a battle begun a minute after the day's start, then one begun a minute before it.
        // The check that opens the second round shows that the first didn't count; the second
        // does, although it is reported just as late.
        foreach (var minutes in (int[])[1, -1])
        {
            Assert.Equal(0u, damage.Progress[0]);
            player.Session.Report(new PlayerAction(QuestTrigger.Trigger.DAMAGE, 500) { BattleStartedAt = midnight.AddMinutes(minutes) });
        }
        Assert.Equal(500u, damage.Progress[0]);
    }

    /// <summary>A machine's clock may be ahead by a week, and then be put right.</summary>
    [Fact]
    public void AnEventGoesOnWhereItWasWhenTheClockIsPutRight()
    {
        using var player = Captain();
        var id = GoTo(player, hasTickets: false).event_id;
        player.NextDay();
        player.Session.Report(new PlayerAction(QuestTrigger.Trigger.BATTLE, 2));
        // Ids and progress go into the text, so equal strings mean that the same quests are back
        // and not fresh ones.
        string Quests() => string.Join(' ', player.Session.Account.Get<QuestsState>().Quests.Where(quest => quest.Event == id).Select(quest => $"{quest.Id}: {quest.Progress[0]}"));
        var before = Quests();
        player.Skip(TimeSpan.FromDays(7));
        Assert.Equal("", Quests());
        player.Skip(TimeSpan.FromDays(-7));
        Assert.Equal(before, Quests());
    }

    /// <summary>Who goes on with the next battle when the event begins sees no harbour.</summary>
    [Fact]
    public void ItsQuestsComeWithTheNextBattleToo()
    {
        using var player = Captain();
        var id = GoTo(player, hasTickets: false).event_id;
        int Count() => player.Session.Account.Get<QuestsState>().Quests.Count(quest => quest.Event == id);
        var battle = LeftBattleTests.Join(player);
        battle.Match.Damage(battle.Player, null, null, 99999);
        player.Skip(TimeSpan.FromDays(1));
        // The new day alone brings nothing, as the player has entered neither the harbour nor
        // another battle since.
        Assert.Equal(0, Count());
        LeftBattleTests.Join(player);
        Assert.Equal(6, Count());
    }

    [Fact]
    public void ABattleCostsATicketWhichGrowsAgain()
    {
        using var player = Captain();
        var wallet = player.Session.Get<Wallet>();
        var running = GoTo(player, hasTickets: true);
        player.NextDay();
        Assert.Equal(5, wallet[ResourceType.Type.SC_EVENT_TICKET]);
        wallet.Add(ResourceType.Type.SC_EVENT_TICKET, -5);
        // With no ticket left, joining is answered with a cancellation.
        player.Ask<MatchmakingCanceled>(new JoinMatchmaking { event_id = running.event_id });
        wallet.Add(ResourceType.Type.HC, 100);
        var pearls = wallet[ResourceType.Type.HC];
        player.Ask<Resources>(new BuyEventTickets { event_id = running.event_id, bundle_index = 0 });
        Assert.Equal((1, pearls - 10), (wallet[ResourceType.Type.SC_EVENT_TICKET], wallet[ResourceType.Type.HC]));
        // Who can't pay any more when the wait is over leaves the queue, and so does the fleet.
        player.Ask<QueueState>(new JoinMatchmaking { event_id = running.event_id });
        // Taken while the player waits in the queue, so the tickets must be looked at again when
        // the wait ends.
        wallet.Add(ResourceType.Type.SC_EVENT_TICKET, -1);
        Assert.Equal(QueueState.State.NONE, player.Get<QueueState>().state);
        player.Get<MatchmakingCanceled>();
        wallet.Add(ResourceType.Type.SC_EVENT_TICKET, 1);
        // A battle that doesn't load costs nothing.
        player.Ask<LoadMap>(new JoinMatchmaking { event_id = running.event_id });
        // Leaving for the hub before MapReady breaks the battle off; the MapReady sent next is for
        // the hub.
        player.Session.MoveToMap(new HubMap(player.Server));
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
        Assert.Equal(1, wallet[ResourceType.Type.SC_EVENT_TICKET]);
        // The same again without leaving: by the time the battle's map is shown, the ticket is
        // taken.
        player.Ask<LoadMap>(new JoinMatchmaking { event_id = running.event_id });
        player.Send(new MapReady());
        player.Get<ShowMap>();
        Assert.Equal(0, wallet[ResourceType.Type.SC_EVENT_TICKET]);
        // And one that is over brings keys, as the log tells.
        ((BattleMap)player.Session.Map!).Match.EndNow();
        player.Get<ArenaResult>();
        var entry = player.Ask<BattleHistory>(new GetBattleHistory()).entries[0];
        // The player had no keys before, so the wallet's total is the battle's pay; the second
        // half rules out 0 matching 0.
        Assert.Equal((wallet[ResourceType.Type.EVENT_TOKEN], true), ((int)entry.keys, entry.keys > 0));
    }

    /// <summary>A ship that was bought has its guns aboard, one that was won has nothing.</summary>
    [Fact]
    public void OnlyShipsWithAGunCanBeChosenForABattle()
    {
        using var player = Captain();
        static uint Id(string ship) => BaseItemRow.GetRow<ShipRow>(ship)!.ID;
        player.Session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, 1000);
        player.Ask<AddInventory>(new BuyShip { item_id = Id("SHIP_SPEEDER") });
        var unarmed = player.Session.Get<PlayerInventory>().Give(Id("SHIP_DEFENDER"));
        var battle = new BattleMap(player.Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.PointControl());
        player.Session.MoveToMap(battle);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        // 0 and 1 are the first ship and the bought one; the unarmed one isn't offered.
        Assert.Equal([0u, 1u], player.Get<AvailableShips>().ships.Select(ship => ship.index).Order());
        // The armed ship goes first: the unarmed choice after it would replace it in NextFitting
        // if it were accepted.
        foreach (var choice in new[] { 1, unarmed.Context })
        {
            player.Send(new ActiveShip { index = choice });
            player.Run(0.2);
        }
        Assert.Equal("SHIP_SPEEDER", battle.Player.NextFitting!.Ship.IDText);
    }
}
