/*
 * Follows quests from the server's tables to the client's board, in two tests. One arrives in the
 * harbour twice and checks that the calendar and the board take turns and that news lasts until
 * the board was closed. The other plants quests in the account, wins a battle with the helpers of
 * Outing, collects one reward and starts a second journey on the same account file to see that the
 * quest stays gone.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Quests;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using static Zorth.Journeys.Outing;

namespace Zorth.Journeys;

/// <summary>A quest is done in a battle, collected in the harbour, and stays collected.</summary>
public sealed class QuestJourney : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake").FullName;

    private string AccountFile => Path.Combine(m_folder, "practice.json");

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>One thing opens at an arrival. What was new then is still new at the next.</summary>
    [Fact]
    public void TheBoardOpensAfterTheCalendar()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        var captain = journey.Server.Account.Get<ProfileState>();
        (captain.IsNamed, captain.Xp, journey.Server.Account.Get<CaptainLevelState>().PaidLevel) = (true, 600, 4);
        journey.ReachHarbour();
        journey.Until(() => DialogManager.Instance!.TopMostDialog is CalendarDialog, "The calendar");
        DialogManager.Instance!.PopAllDialogs();
        journey.Loop.Run(1);
        // What one had before is no gain, though the calendar's own counters showed it first.
        Assert.Equal(0, EffectController.Instance!.Object.Parent!.GetAllInChildren<Particles>(true).Sum(gain => gain.Count));
        var news = QuestsController.CountNewOrClaimable();
        Assert.True(news > 0);
        // Remembered because the old harbour has its map already: without the comparison the wait
        // would end at once, before the new one has loaded.
        var last = InstanceController.Instance;
        journey.Server.Realtime.Sessions.Single().MoveToMap(new HubMap(journey.Server));
        journey.Until(() => InstanceController.Instance != last && InstanceController.Instance is { ShowMapReceived: true }, "The harbour again");
        journey.Until(() => DialogManager.Instance?.TopMostDialog is QuestsDialog, "The board", 10);
        // Neither the first arrival nor the board's opening may mark quests as seen; only closing
        // the board brings the count to 0.
        Assert.Equal(news, QuestsController.CountNewOrClaimable());
        DialogManager.Instance!.PopAllDialogs();
        Assert.Equal(0, QuestsController.CountNewOrClaimable());
        Assert.Empty(journey.Errors);
    }

    [Fact]
    public void WhatABattleFulfilsIsCollectedOnce()
    {
        // Declared out here because the second journey looks for the same quest id after the first
        // has been disposed.
        uint collected;
        int balance;
        using (var journey = Begin(AccountFile))
        {
            var account = journey.Server.Account;
            account.Get<ProfileState>().Xp = 900;
            // What the day draws may be nothing that a single battle fulfils.
            var (book, plans) = (account.Get<QuestsState>(), journey.Server.World.Tables.Quests);
            // Raising LastId for each quest keeps the ids unique beside those already drawn.
            // Progress starts at 0, so the battle alone has to fulfil them.
            foreach (var name in (string[])["DAILY_SINK", "DAILY_DAMAGE", "DAILY_MENDER"])
                book.Quests.Add(new PlayerQuest { Id = ++book.LastId, Type = plans.First(plan => plan.TextID == name).ID, Level = 3, Progress = [0] });
            Queue(journey);
            var battle = WaitForBattle(journey);
            // Set on the server's player before the win, and high enough for sinking, damage and
            // mending at once.
            battle.Player.Kills = battle.Player.DamageDone = battle.Player.HealingDone = 20_000;
            Win(journey, battle);
            GoHome(journey);
            DialogManager.Instance!.PopAllDialogs();
            journey.Loop.Run(1);
            var quest = QuestsController.Dailies.First(QuestsController.IsClaimable);
            (collected, var reward) = (quest.quest_id, quest.reward[0].resource);
            var before = ZorthResources.Get(reward.type);
            var line = Scenes.FindAll<QuestLine>().First(line => line.Object.Find("Done")!.Active);
            line.Require<Button>().Click();
            // The exact sum is awaited: with 120 before and a reward of 50, the balance has to
            // read 170 within the limit.
            balance = before + (int)reward.amount;
            journey.Until(() => ZorthResources.Get(reward.type) == balance, "The reward", 5);
            Assert.Null(QuestsController.FindQuest(collected));
            Assert.Empty(journey.Errors);
        }
        using (var journey = Begin(AccountFile))
        {
            // Makes sure that the quests have arrived, as a search in an empty list would find
            // nothing either and prove nothing.
            Assert.NotEmpty(QuestsController.All);
            Assert.Null(QuestsController.FindQuest(collected));
        }
    }
}
