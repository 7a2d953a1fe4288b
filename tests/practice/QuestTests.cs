using Zorth.Data;
using Zorth.Proto;
using Zorth.Questing;
using Zorth.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Quests are counted by what was done, and paid once.</summary>
public sealed class QuestTests
{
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
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        uint claimed;
        using (var player = new Player(file).InHarbour())
        {
            var session = player.Session;
            Assert.Empty(session.Account.Get<QuestBook>().Quests);      // too young
            player.Heard.Clear();
            session.Account.Get<Profile>().Xp = 5000;
            var quests = player.Get<QuestState>().quests;
            Assert.Equal(3, quests.Count(quest => quest.category == QuestCategory.Category.DAILY_QUEST));
            Assert.Equal(3, quests.Count(quest => quest.category == QuestCategory.Category.WEEKLY_QUEST));

            // Not done yet: the truth comes back, and nothing is paid.
            var daily = quests.First(quest => quest.category == QuestCategory.Category.DAILY_QUEST);
            Assert.Contains(player.Ask<QuestState>(new ClaimQuestReward { quest_id = daily.quest_id }).quests, quest => quest.quest_id == daily.quest_id);

            var duel = new Duel("DECK_GUN", 5);
            (duel.Me.Kills, duel.Me.DamageDone, duel.Me.HealingDone) = (50, 200000, 50000);
            for (var i = 0; i < 5; i++)
                session.EndBattle(duel.Match, duel.Me);
            var done = session.Account.Get<QuestBook>().Quests.First(quest => quests.Exists(told => told.quest_id == quest.Id && told.reward[0].resource != null)
                && quest.Progress[0] >= QuestRules.ObjectivesOf(QuestRules.StepOf(QuestRules.RowOf(quest.Type), 0))[0].Count);
            claimed = done.Id;
            var reward = quests.First(quest => quest.quest_id == claimed).reward[0].resource!;
            var before = session.Get<Wallet>()[reward.type];
            Assert.DoesNotContain(player.Ask<QuestState>(new ClaimQuestReward { quest_id = claimed }).quests, quest => quest.quest_id == claimed);
            Assert.Equal(before + (int)reward.amount, session.Get<Wallet>()[reward.type]);
        }
        using var again = new Player(file).InHarbour();
        var wallet = again.Session.Get<Wallet>();
        var balances = Enum.GetValues<ResourceType.Type>().Select(type => wallet[type]).ToArray();
        Assert.DoesNotContain(again.Ask<QuestState>(new ClaimQuestReward { quest_id = claimed }).quests, quest => quest.quest_id == claimed);
        Assert.Equal(balances, Enum.GetValues<ResourceType.Type>().Select(type => wallet[type]));
    }

    [Fact]
    public void OneSwapADayIsFree()
    {
        using var player = new Player().InHarbour();
        player.Heard.Clear();
        player.Session.Account.Get<Profile>().Xp = 5000;
        var quests = player.Get<QuestState>().quests.Where(quest => quest.category == QuestCategory.Category.DAILY_QUEST).ToArray();
        var other = player.Ask<NewDailyQuest>(new RerollDailyQuest { quest_id = quests[0].quest_id }).daily;
        Assert.DoesNotContain(quests, quest => quest.quest_type_id == other.quest_type_id);
        var refused = player.Ask<QuestState>(new RerollDailyQuest { quest_id = other.quest_id });
        Assert.Contains(refused.quests, quest => quest.quest_id == other.quest_id);
        Assert.False(refused.free_reroll_available);
    }
}
