/*
 * Checks how quests are given, counted, swapped, finished and paid, mostly through a headless
 * client in the harbour of a practice server. Tests write Xp, quests or progress straight into the
 * account's state, which the server reads as its frames run, and then compare the stored quests
 * with the QuestState messages that the client heard. Ask and Get take messages off that list, so
 * a test clears it before a change whose own message it wants to see. Battles are either reported
 * as finished through EndBattle or really joined through LeftBattleTests.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Quests are counted by what was done, and paid once.</summary>
public sealed class QuestTests
{
    /// <summary>
    /// The objectives ask for 3 and 5. Under AND, 0 and 5 fail because of the first; under OR the
    /// same pair is enough because of the second, while 2 and 4 reach neither. Without any progress
    /// entries AND holds and OR doesn't, as with All and Any on an empty list.
    /// </summary>
    [Theory]
    [InlineData(QuestObjectiveOperation.Operation.AND, new uint[] { 3, 5 }, true)]
    [InlineData(QuestObjectiveOperation.Operation.AND, new uint[] { 0, 5 }, false)]
    [InlineData(QuestObjectiveOperation.Operation.AND, new uint[0], true)]
    [InlineData(QuestObjectiveOperation.Operation.OR, new uint[] { 0, 5 }, true)]
    [InlineData(QuestObjectiveOperation.Operation.OR, new uint[] { 2, 4 }, false)]
    [InlineData(QuestObjectiveOperation.Operation.OR, new uint[0], false)]
    public void AStepIsReachedByAllOrByOne(QuestObjectiveOperation.Operation operation, uint[] progress, bool isReached) =>
        Assert.Equal(isReached, QuestRules.IsReached(progress, new QuestStep { ObjectiveOperation = operation }, [new QuestObjective { Count = 3 }, new QuestObjective { Count = 5 }]));

    [Fact]
    public void WhatABattleFulfilsIsPaidOnceAlsoAfterARestart()
    {
        // A new directory for each run, so that the first player starts with a new account. That
        // player is disposed of at the end of the block, before the second one opens the same
        // file.
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        uint claimed;
        using (var player = new Player(file).InHarbour())
        {
            var session = player.Session;
            // A new captain has the first long quest only.
            Assert.Equal("STORY_FIRST_GUN", session.Server.World.Tables.Quests.First(plan => plan.ID == Assert.Single(session.Account.Get<QuestsState>().Quests).Type).TextID);
            player.Heard.Clear();
            // No request goes with this: the server has to see the new Xp while Get runs the
            // frames, and send the daily and weekly quests by itself.
            session.Account.Get<ProfileState>().Xp = 5000;
            var quests = player.Get<QuestState>().quests;
            Assert.Equal(3, quests.Count(quest => quest.category == QuestCategory.Category.DAILY_QUEST));
            Assert.Equal(3, quests.Count(quest => quest.category == QuestCategory.Category.WEEKLY_QUEST));

            // Not done yet: the truth comes back, and nothing is paid.
            var daily = quests.First(quest => quest.category == QuestCategory.Category.DAILY_QUEST);
            Assert.Contains(player.Ask<QuestState>(new ClaimQuestReward { quest_id = daily.quest_id }).quests, quest => quest.quest_id == daily.quest_id);

            var duel = new Duel("DECK_GUN", 5);
            (duel.Me.Kills, duel.Me.DamageDone, duel.Me.HealingDone) = (50, 200000, 50000);
            // Five such battles are meant to fulfil at least one quest, whichever were drawn; if
            // none is done, First below throws.
            for (var i = 0; i < 5; i++)
                session.EndBattle(duel.Match, duel.Me);
            // Wanted is a quest whose first reward is a resource, so that the wallet can show the
            // payment, and whose first count has reached what the first objective of step 0 asks
            // for.
            var done = session.Account.Get<QuestsState>().Quests.First(quest => quests.Exists(told => told.quest_id == quest.Id && told.reward[0].resource != null)
                && quest.Progress[0] >= QuestRules.ObjectivesOf(QuestRules.StepOf(QuestRules.RowOf(quest.Type), 0))[0].Count);
            claimed = done.Id;
            var reward = quests.First(quest => quest.quest_id == claimed).reward[0].resource!;
            // Read after the battles, so that the difference below is the claimed reward alone.
            var before = session.Get<Wallet>()[reward.type];
            Assert.DoesNotContain(player.Ask<QuestState>(new ClaimQuestReward { quest_id = claimed }).quests, quest => quest.quest_id == claimed);
            Assert.Equal(before + (int)reward.amount, session.Get<Wallet>()[reward.type]);
        }
        using var again = new Player(file).InHarbour();
        var wallet = again.Session.Get<Wallet>();
        // ToArray fixes the balances now. Left lazy, the list would be read only in the comparison
        // after the claim, and would then equal itself whatever was paid.
        var balances = Enum.GetValues<ResourceType.Type>().Select(type => wallet[type]).ToArray();
        Assert.DoesNotContain(again.Ask<QuestState>(new ClaimQuestReward { quest_id = claimed }).quests, quest => quest.quest_id == claimed);
        Assert.Equal(balances, Enum.GetValues<ResourceType.Type>().Select(type => wallet[type]));
    }

    /// <summary>Accounts of older games have such quests. One at its last step waits for its reward to be claimed.</summary>
    [Fact]
    public void AQuestWhoseStepIsReachedGoesOnInTheHarbour()
    {
        using var player = new Player();
        var (state, row) = (player.Server.Account.Get<QuestsState>(), StaticData.Quests.First(row => row.TextID == "STORY_FIRST_BLOOD"));
        // Written before the login, so that the harbour finds them like quests from an old
        // account. Both are of the same row: one has reached its first step, the other its last.
        state.Quests = [new PlayerQuest { Id = 1, Type = row.ID, Progress = [3] }, new PlayerQuest { Id = 2, Type = row.ID, Step = 1, Progress = [1] }];
        player.InHarbour();
        // The first quest has moved from step 0 to step 1 and starts there at 0 as NEW. The second
        // stays at step 1 with its progress of 1, and is COMPLETE until it is claimed.
        Assert.Equal([(1u, 0u, Quest.State.NEW), (1u, 1u, Quest.State.COMPLETE)],
            player.Heard.OfType<QuestState>().Last().quests.Where(quest => quest.quest_type_id == row.ID).Select(quest => (quest.step_index, quest.progress[0], quest.state)));
    }

    [Fact]
    public void DevelopersFinishQuestsAndTutorials()
    {
        // The flag is static and would outlive this test, so it is switched off in the finally
        // block, also when a check fails.
        DeveloperMode.IsOn = true;
        try
        {
            const uint tutorial = 200006;
            using var player = new Player(forDevelopers: true);
            // Runs between LoadMap and MapReady: the session exists by then, and the harbour
            // hasn't been shown yet, so the tutorial is current when the captain arrives.
            player.BeforeArrival = () => player.Session.Account.Get<TutorialState>().Current = tutorial;
            player.InHarbour();
            var quest = player.Heard.OfType<NewQuest>().Single(message => message.quest.quest_type_id == tutorial).quest;
            // The first one has several steps.
            var id = player.Session.Account.Get<QuestsState>().Quests.Single().Id;
            Assert.Equal(id, player.Ask<QuestComplete>(new DebugCompleteQuest { quest_id = id }).quest_id);

            Assert.Equal(quest.quest_id, player.Ask<QuestComplete>(new DebugCompleteQuest { quest_id = quest.quest_id }).quest_id);
            // The client ends it once the server lists it again.
            Assert.Contains(player.Get<QuestState>().quests, listed => listed.quest_id == quest.quest_id);
        }
        finally
        {
            DeveloperMode.IsOn = false;
        }
    }

    [Theory]
    [InlineData(4)]
    [InlineData(10)]
    public void EachWeekHasQuestsForWhoeverSeesTheBoard(int level)
    {
        using var player = new Player();
        for (var week = 0; week < 8; week++)
            Assert.NotEmpty(player.Server.World.Quests.Weekly(week, level));
    }

    [Fact]
    public void OneSwapADayIsFree()
    {
        using var player = new Player().InHarbour();
        player.Heard.Clear();
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        var quests = player.Get<QuestState>().quests.Where(quest => quest.category == QuestCategory.Category.DAILY_QUEST).ToArray();
        var other = player.Ask<NewDailyQuest>(new RerollDailyQuest { quest_id = quests[0].quest_id }).daily;
        // The new quest must differ from all the earlier ones, the one swapped away included.
        Assert.DoesNotContain(quests, quest => quest.quest_type_id == other.quest_type_id);
        // The second swap of the day is answered with the whole QuestState instead of a
        // NewDailyQuest, and the quest stays.
        var refused = player.Ask<QuestState>(new RerollDailyQuest { quest_id = other.quest_id });
        Assert.Contains(refused.quests, quest => quest.quest_id == other.quest_id);
        Assert.False(refused.free_reroll_available);
    }

    /// <summary>Each trigger by what happens in the game, with the condition and without.</summary>
    [Fact]
    public void WhatTheHarbourAndBattlesBringIsCounted()
    {
        using var player = new Player().InHarbour();
        var session = player.Session;
        var book = session.Account.Get<QuestsState>();
        session.Account.Get<ProfileState>().Xp = 5000;
        var duel = new Duel("TORPEDO", 5);
        duel.Me.DamageBySkill["TORPEDO"] = duel.Me.DamageDone = 700;
        duel.Me.UsesBySkill["NET_SHOT"] = 3;
        StoredItem Give(string item) => session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(item)!.ID);
        // Each row names a quest, something to do and the progress expected from it. The rows with
        // 0 are the counterparts: the same battle does nothing for the mortar quest, and 40 of
        // another resource nothing for the one about gold.
        foreach (var (type, act, count) in new (string, Action, uint)[]
        {
            ("DAILY_TORPEDO", () => session.EndBattle(duel.Match, duel.Me), 700),
            ("DAILY_MORTAR", () => session.EndBattle(duel.Match, duel.Me), 0),
            ("DAILY_TRICKS", () => session.EndBattle(duel.Match, duel.Me), 3),
            ("DAILY_GOLD", () => session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, 40), 40),
            ("DAILY_GOLD", () => session.Get<Wallet>().Add(ResourceType.Type.HC, 40), 0),
            ("DAILY_TRAIN", () => player.Send(new TrainCrew { crew_member_id = 20 }), 1),
            ("DAILY_UPGRADE", () => player.Send(new LevelUpItem { transient_id = session.Get<PlayerInventory>().State.Items.First(thing => thing.Index == 0).Id }), 1),
            ("DAILY_BOX", () => player.Send(new OpenItem { transient_id = Give("BOX_COMMON").Id }), 1),
            // Also what a full store turns away, and a perk that takes another one's place.
            ("DAILY_GOLD", () => Assert.Equal(0, session.Get<Wallet>().AddReward(ResourceType.Type.SC_ITEM, 40)), 40),
            ("STORY_FIRST_PERK", () =>
            {
                var gun = Give("DECK_GUN_R1_E2");
                gun.Perks.Add(BaseItemRow.GetRow<BaseItemRow>("PERK_HEAVY_CHARGE_R1")!.ID);
                player.Send(new SwapPerk { item_id = gun.Id, perk_id = Give("PERK_HEAVY_CHARGE_R3").Id });
            }, 1),
        })
        {
            // The wallet is filled before the quest is put into the book, since gold added
            // afterwards would count for DAILY_GOLD. It also pays for training and upgrading, and
            // it is what lets AddReward find a full store and return 0.
            session.Get<Wallet>().Add(ResourceType.Type.SC_CREW, 5000);
            session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, 5000);
            session.Get<Wallet>().Add(ResourceType.Type.SC_UPGRADE_R1, 500);
            book.Quests = [new PlayerQuest { Id = 900, Type = session.Server.World.Tables.Quests.Single(plan => plan.TextID == type).ID, Progress = [0] }];
            act();
            // Acts that send a message need some frames to reach the server and be counted.
            player.Run(0.5);
            Assert.True(book.Quests.Single(quest => quest.Id == 900).Progress[0] == count, $"{type}: {book.Quests[0].Progress[0]}, not {count}");
        }
    }

    [Fact]
    public void NobodyIsAskedToUpgradeWhatIsAtItsBest()
    {
        using var player = new Player().InHarbour();
        var (inventory, quests) = (player.Session.Get<PlayerInventory>(), player.Server.World.Quests);
        var upgrade = quests.OfCategory(QuestCategory.Category.DAILY_QUEST).Single(quest => quest.TextID == "DAILY_UPGRADE");
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        Assert.True(quests.CanBeDone(upgrade, inventory.Progress));
        // Raises what is fitted to its highest level, so nothing is left to upgrade. Progress is
        // read again below and sees the change.
        inventory.FittedItems.ForEach(item => item.Xp = 5000);
        Assert.False(quests.CanBeDone(upgrade, inventory.Progress));
    }

    /// <summary>Who goes on with the next battle sees no harbour, and the quests of the new week come all the same.</summary>
    [Fact]
    public void TheNextBattleAfterSundayCountsForTheNewWeek()
    {
        using var player = new Player();
        player.Server.Account.Get<ProfileState>().Xp = 5000;
        player.InHarbour();
        var ids = player.Server.World.Quests.OfCategory(QuestCategory.Category.WEEKLY_QUEST).Select(quest => quest.ID).ToList();
        // Gives the ids of the quests, not of their types, so a quest of the new week differs from
        // an old one even if the same type is drawn again.
        uint[] Weekly() => [.. player.Server.Account.Get<QuestsState>().Quests.Where(quest => ids.Contains(quest.Type)).Select(quest => quest.Id)];
        var battle = LeftBattleTests.Join(player);
        var ofLastWeek = Weekly();
        battle.Match.Damage(battle.Player, null, null, 99999);
        player.Skip(TimeSpan.FromDays(7));
        // The week changed during the battle, but the quests are only exchanged when the next
        // battle is joined.
        Assert.Equal(ofLastWeek, Weekly());
        LeftBattleTests.Join(player);
        Assert.Equal(3, Weekly().Except(ofLastWeek).Count());
        // The client knows them too, so that it can tell when one is done.
        Assert.Empty(Weekly().Except(player.Get<QuestState>().quests.Select(quest => quest.quest_id)));
        // But nobody looks at them before the harbour: there they are news, once.
        Assert.Equal(Weekly().Except(ofLastWeek), NewInHarbour().Intersect(Weekly()));
        LeftBattleTests.Join(player);
        // Here nothing at all may be NEW, whereas the check before looked at weekly quests only,
        // since others could be new on the first visit.
        Assert.Empty(NewInHarbour());

        // Leaves the battle as the client does: the map must have been announced before MapReady
        // is sent. Get<LoadMap> also drops what was heard before it, so the QuestState read here
        // belongs to the way into the harbour.
        uint[] NewInHarbour()
        {
            player.Send(new LeaveMatch());
            player.Get<LoadMap>();
            player.Send(new MapReady());
            return [.. player.Get<QuestState>().quests.Where(quest => quest.state == Quest.State.NEW).Select(quest => quest.quest_id)];
        }
    }

    [Fact]
    public void LongQuestsComeOneAfterTheOtherAndStepByStep()
    {
        using var player = new Player().InHarbour();
        var session = player.Session;
        var book = session.Account.Get<QuestsState>();
        var quest = book.Quests.Single();
        session.Report(new PlayerAction(QuestTrigger.Trigger.LEVEL_UP_ITEM, 5, []));
        // The report ends step 0, and nothing of its 5 is carried over: the next step begins at 0.
        Assert.Equal((1u, 0u), (quest.Step, quest.Progress.Single()));
        session.Report(new PlayerAction(QuestTrigger.Trigger.BATTLE, 5, []));
        player.Ask<QuestState>(new ClaimQuestReward { quest_id = quest.Id });
        // The next one; and who has the ship already needn't buy it.
        session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>("SHIP_SPEEDER")!.ID);
        // Marks these two as given already, so that the server passes them over. With the book
        // empty and the Xp raised, it then gives the next long quest.
        foreach (var done in new[] { "STORY_FIRST_BLOOD", "STORY_FULL_CREW" })
            book.GivenQuests.Add(session.Server.World.Tables.Quests.Single(plan => plan.TextID == done).ID);
        book.Quests.Clear();
        session.Account.Get<ProfileState>().Xp = 100;
        player.Get<QuestState>();
        // The ship was in the inventory before the quest came, so its first step is reached at
        // once and the quest stands at step 1.
        Assert.Equal(1u, book.Quests.Single().Step);
    }
}
