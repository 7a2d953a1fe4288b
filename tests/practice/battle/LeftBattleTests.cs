/*
 * Checks what a battle brings to the account when its player sinks, leaves, quits or loses the
 * connection before the end, and when the news of it is told. Join brings a battle past its
 * opening, Sink forces an end by destroying ships, and GoHome returns to the harbour, where
 * BattleFinished is heard. A battle that is left goes on in the server, so a test can hold several
 * BattleMaps and end them in the order it needs. Tests of a restart keep the account in a file and
 * open a second Player on it, while the last two compare places in a Duel, without server or
 * client.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Battles that end without their player: what they bring, and how it is told.</summary>
public sealed class LeftBattleTests
{
    /// <summary>
    /// Runs 8 seconds after MapReady, so the battle is past its opening when it is returned. It may
    /// be called in the harbour or straight from another battle, which then goes on without the
    /// player.
    /// </summary>
    internal static BattleMap Join(Player player, uint? eventId = null)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        player.Send(join);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(8);
        return (BattleMap)player.Session.Map!;
    }

    private static void GoHome(Player player)
    {
        // The order is the client's own: leave, wait for the harbour's LoadMap, answer with
        // MapReady. ShowMap then proves the arrival.
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Get<ShowMap>();
    }

    /// <summary>
    /// Names no attacker, so a test that needs kills for somebody has to call Damage itself.
    /// ToArray fixes the list before the first ship sinks, because callers pass queries over the
    /// live fighters.
    /// </summary>
    private static void Sink(BattleMap battle, IEnumerable<Fighter> fighters)
    {
        foreach (var fighter in fighters.ToArray())
            battle.Match.Damage(fighter, null, null, 99999);
    }

    /// <summary>Before it is over the next battle is fought and won.</summary>
    [Fact]
    public void WhatALateBattleBringsIsAddedToWhatWasWonMeanwhile()
    {
        using var player = new Player();
        var me = player.Server.Account.Get<ProfileState>();
        (me.Infamy, me.Xp, player.Server.Account.Get<CaptainLevelState>().PaidLevel) = (300, 400_000, 30);
        player.InHarbour();
        var first = Join(player);
        // The player is sunk before leaving, because who leaves a ranked battle afloat has lost it
        // at once.
        Sink(first, [first.Player]);
        var second = Join(player);
        Sink(second, second.Match.Enemies(second.Player));
        player.Get<ArenaResult>(30);
        // The second battle ends first: 300 + 15 = 315, and one victory in a row.
        Assert.Equal((315u, 1u), (me.Infamy, player.Server.Account.Get<AchievementState>().Streak));
        Sink(first, first.Match.Fighters.Where(fighter => fighter.Team == first.Player.Team));
        player.Run(1);

        GoHome(player);
        var news = player.Get<BattleFinished>(5);
        // The late loss is taken from what the player has by now, 315 - 10 = 305. Counting from
        // the 300 at that battle's start would give 290 and wipe out the victory between.
        Assert.Equal((-10, 305u), (news.infamy_delta, me.Infamy));
        // The harbour's pages know of it at once.
        Assert.Equal((2u, 305u), player.Get<Self>() is var self ? (self.ranked_match_count, self.infamy) : default);
        // The late loss doesn't break the streak that the other battle began.
        Assert.Equal(1u, player.Server.Account.Get<AchievementState>().Streak);
        var log = player.Ask<BattleHistory>(new GetBattleHistory()).entries;
        Assert.Equal([15, -10], log.Select(entry => entry.infamy_change));
        // The late battle is second in the log, and its page shows the 315 from before the 10 were
        // taken.
        Assert.Equal(315u, player.Ask<BattleInfo>(new GetBattleInfo { battle_id = log[1].battle_id }).participants.Single(captain => captain.user_id == me.UserId).infamy);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoRunsAwayFromARankedBattleHasLostIt(bool closesTheWindow)
    {
        // A new directory makes sure that no account lies at this path yet.
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        var player = new Player(file).InHarbour();
        try
        {
            player.Session.Account.Get<ProfileState>().Infamy = 300;
            var gold = player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM];
            var own = Join(player).Player.Team;
            if (closesTheWindow)
            {
                // Quit is handled while time runs, and the first server is gone before the second
                // one opens the same file.
                player.Send(new Quit());
                player.Run(1);
                player.Dispose();
                player = new Player(file);
                player.BeforeArrival = player.Heard.Clear;
                player.InHarbour();
            }
            else
                GoHome(player);
            player.Run(0.5);
            // Leaving afloat costs 10 infamy, 300 to 290, and brings no gold.
            Assert.Equal((290u, gold), (player.Session.Account.Get<ProfileState>().Infamy, player.Session.Get<Wallet>()[ResourceType.Type.SC_ITEM]));
            var entry = Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
            Assert.Equal((BattleHistory.Entry.Result.LOSE, -10, 0u, 0u), (entry.result, entry.infamy_change, entry.sc_item, entry.victory_tokens));
            var info = player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id });
            // The sides are 1 and 2, so 3 - own is the other one, which is named the winner
            // although nobody has fought to the end.
            Assert.Equal((3 - own, false), (info.winning_team, info.replay_available));
            // In this time the battle left behind could end too, and it mustn't be logged a second
            // time.
            player.Run(400);
            Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
        }
        finally
        {
            player.Dispose();
        }
    }

    /// <summary>Sunk, the player watches the end, closes the game at once, or goes home and closes it there, perhaps just as the battle ends.</summary>
    [Fact]
    public void ABattleCountsWholeHoweverItsSunkPlayerLeavesIt()
    {
        // The battle watched to its end is the measure: each other way of leaving has to result in
        // the very same account.
        var watched = Fight((player, battle) =>
        {
            battle.Match.EndNow();
            player.Run(10);
        }, isResultRead: true);
        Assert.Equal(watched, Fight((_, _) => { }));
        Assert.Equal(watched, Fight((player, _) => GoHome(player)));
        // No time runs between the end of the battle and Quit, so the result has to reach the
        // account without the player waiting for it.
        Assert.Equal(watched, Fight((player, battle) =>
        {
            GoHome(player);
            battle.Match.EndNow();
        }));

        // Plays one battle until the player has sunk, lets leave decide what follows, quits, and
        // describes the account as a second server reads it from the file. The description is
        // text, so a failed comparison shows which value differs.
        static string[] Fight(Action<Player, BattleMap> leave, bool isResultRead = false)
        {
            var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
            using (var player = new Player(file))
            {
                var account = player.Server.Account;
                (account.Get<ProfileState>().Infamy, account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (300, 400_000, 30);
                account.Get<QuestsState>().GivenQuests.Add(StaticData.Quests.First(row => row.TextID == "STORY_FIRST_GUN").ID);
                player.InHarbour();
                var battle = Join(player);
                // Nobody else fights, so that all these battles end alike.
                foreach (var fighter in battle.Match.Fighters)
                    fighter.Bot = null;
                // The player is named as attacker here, because these kills have to count for
                // quests and log. Two enemies stay afloat, which keeps the battle open until the
                // player has left.
                foreach (var enemy in battle.Match.Enemies(battle.Player).Take(3).ToArray())
                    battle.Match.Damage(enemy, battle.Player, null, 99999);
                Sink(battle, [battle.Player]);
                player.Run(1);
                leave(player, battle);
                player.Send(new Quit());
                // A moment of time lets the server handle Quit before it is disposed.
                player.Run(0.2);
            }
            using var again = new Player(file).InHarbour();
            // Who has seen the result isn't told again; the three other ways bring the news once
            // at the next start.
            Assert.Equal(isResultRead ? 0 : 1, again.Heard.OfType<BattleFinished>().Count());
            var (entry, stored) = (Assert.Single(again.Ask<BattleHistory>(new GetBattleHistory()).entries), again.Server.Account);
            Assert.True(again.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id }).replay_available);
            // Three ships sunk were its first step.
            Assert.Equal(1u, stored.Get<QuestsState>().Quests.Single(quest => quest.Type == StaticData.Quests.First(row => row.TextID == "STORY_FIRST_BLOOD").ID).Step);
            // What is looked up by key is sorted, so that a different order of storage can't pass
            // for a different account.
            return
            [
                .. stored.Get<QuestsState>().Quests.Select(quest => $"quest {quest.Type}: {quest.Step}, {string.Join(' ', quest.Progress)}"),
                .. stored.Get<AchievementState>().Progress.OrderBy(progress => progress.Key).Select(progress => $"achievement {progress}"),
                .. stored.Get<WalletState>().Amounts.OrderBy(amount => amount.Key).Select(amount => $"{amount}"),
                $"{stored.Get<AchievementState>().Streak} in a row, {stored.Get<ProfileState>().Infamy} infamy, {stored.Get<ProfileState>().Xp} XP",
                $"{entry.result} {entry.kills} {entry.infamy_change} {entry.sc_item} {entry.sc_crew} {entry.victory_tokens}",
            ];
        }
    }

    /// <summary>First how it ended, then what came of it.</summary>
    [Fact]
    public void BattlesLeftBehindAreAllToldAtTheNextStart()
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        using (var player = new Player(file).InHarbour())
        {
            // The second round queues from the battle in which the player has just sunk, so both
            // are still open at Quit.
            for (var i = 0; i < 2; i++)
            {
                var battle = Join(player);
                Sink(battle, [battle.Player]);
            }
            player.Send(new Quit());
            player.Run(1);
        }
        using var again = new Player(file);
        again.InHarbour();
        Assert.Equal(2, again.Heard.OfType<BattleFinished>().DistinctBy(news => news.battle_id).Count());
        // The last news has to come before the first reward. FindIndex gives -1 if there was no
        // reward, which fails as well, so at least one must follow.
        Assert.True(again.Heard.FindLastIndex(message => message is BattleFinished) < again.Heard.FindIndex(message => message is AchievementUnlocked or CaptainLevelUp));
        again.Heard.Clear();
        // A second arrival mustn't repeat what has been told.
        again.InHarbour();
        Assert.DoesNotContain(again.Heard, message => message is BattleFinished);
    }

    [Fact]
    public void ANewLevelWaitsForTheEndOfTheQueue()
    {
        using var player = new Player().InHarbour();
        var battle = Join(player);
        Sink(battle, [battle.Player]);
        GoHome(player);
        // The XP is added by hand, so that a new level is due while the player waits in the queue.
        player.Session.Account.Get<ProfileState>().Xp += 60;
        player.Heard.Clear();
        player.Ask<MatchmakingStats>(new JoinMatchmaking());
        // The player is in the queue by now, so the battle left behind ends during the wait.
        Sink(battle, battle.Match.Enemies(battle.Player));
        player.Run(1);
        // First how it ended, then what came of it.
        Assert.True(player.Heard.FindIndex(message => message is BattleFinished) < player.Heard.FindLastIndex(message => message is AchievementProgress));
        Assert.DoesNotContain(player.Heard, message => message is CaptainLevelUp);
        // Leaving the queue releases the level that was held back.
        player.Ask<CaptainLevelUp>(new CancelMatchmaking());
    }

    /// <summary>Who looks for the next battle doesn't see how this one ends, unless they stay after all.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void ABattleThatEndsInTheQueueIsToldAtHome(bool stays, bool hasRead)
    {
        using var player = new Player().InHarbour();
        var battle = Join(player);
        Sink(battle, [battle.Player]);
        // With hasRead the player isn't in the queue when the battle ends and gets ten seconds to
        // read the result before looking for the next one.
        if (!hasRead)
            player.Send(new JoinMatchmaking());
        player.Run(0.5);
        Sink(battle, battle.Match.Enemies(battle.Player));
        player.Get<ArenaResult>(1);
        // Who cancels is back with the old battle and sees its results after all.
        if (stays)
            player.Send(new CancelMatchmaking());
        if (stays || hasRead)
        {
            player.Run(10);
            player.Send(new JoinMatchmaking());
        }
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(8);
        player.Send(new LeaveMatch());
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(1);
        // Counts the first battle alone, as the next one is left too and may have news of its own.
        // It is told once to the player who went straight on from the queue, and not at all to one
        // who stayed or had read it.
        Assert.Equal(stays || hasRead ? 0 : 1, player.Heard.OfType<BattleFinished>().Count(news => news.battle_id == battle.LogId));
    }

    /// <summary>The results' page comes some seconds after the last shot; who leaves it, or closes the game there, has read it. Whose connection is lost may not have.</summary>
    [Theory]
    [InlineData(1, null, true)]
    [InlineData(10, null, true)]
    [InlineData(1, typeof(LeaveMatch), true)]
    [InlineData(10, typeof(LeaveMatch), false)]
    [InlineData(1, typeof(Quit), true)]
    [InlineData(10, typeof(Quit), false)]
    public void AResultThatNobodyReadIsToldAtTheNextStart(int seconds, Type? last, bool isTold)
    {
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "account.json");
        ulong id;
        using (var player = new Player(file).InHarbour())
        {
            var battle = Join(player);
            id = battle.LogId;
            Sink(battle, battle.Match.Enemies(battle.Player));
            player.Get<ArenaResult>(1);
            // After 1 second the page isn't up yet, so even LeaveMatch or Quit leaves the result
            // unread; after 10 seconds either of them marks it as read. With null nothing is sent,
            // and disposing of the player stands for the lost connection, after which the result
            // is told in both cases.
            player.Run(seconds);
            // Which message is sent depends on the type that the compiler knows.
            if (last == typeof(LeaveMatch))
                player.Send(new LeaveMatch());
            else if (last == typeof(Quit))
                player.Send(new Quit());
            player.Run(0.2);
        }
        using var again = new Player(file).InHarbour();
        Assert.Equal(isTold ? [id] : [], again.Heard.OfType<BattleFinished>().Select(news => news.battle_id));
    }

    [Fact]
    public void WhoBeginsABattleWithPremiumIsPaidSo()
    {
        using var player = new Player().InHarbour();
        var me = player.Session.Account.Get<ProfileState>();
        // Join alone takes 8 of these 9 seconds and the Run after it 9 more, so premium is valid
        // when the battle begins and over when it is paid.
        me.PremiumUntil = player.Server.Clock.GetUtcNow().AddSeconds(9);
        var battle = Join(player);
        player.Run(9);
        Sink(battle, battle.Match.Enemies(battle.Player));
        Assert.True(me.PremiumUntil < player.Server.Clock.GetUtcNow());
        Assert.All(player.Get<ArenaResult>(5).rewards.Where(reward => reward.resource_id is ResourceType.Type.SC_ITEM or ResourceType.Type.SC_CREW), reward => Assert.True(reward.bonus_amount > 0));
    }

    /// <summary>The wind counts for what a battle pays, and for nothing that is earned afterwards.</summary>
    [Fact]
    public void AWindSpeedsUpWhatABattleEarnsForTheGuild()
    {
        using var player = new Player().InHarbour();
        var (session, world) = (player.Session, player.Server.World);
        world.Guilds.Join(session.Account.Get<ProfileState>().UserId, world.Guilds.Find(100)!);
        var (quests, work, week) = (session.Get<GuildQuests>(), session.Account.Get<GuildQuestsState>(), GameDates.WeekOf(world.Now));
        // Accepts a task that is still open and whose first objective is to earn SC_ITEM, since a
        // battle's pay moves that one.
        bool IsGold(GuildBoardQuest task) => !task.IsDone && world.Tables.ObjectivesOf(task.Quest)[0] is { Trigger: QuestTrigger.Trigger.EARN_CURRENCY, ConditionValue: "SC_ITEM" };
        // Draws the newest board again until it has such a task. Invalidate has to follow each
        // change of Redraws, so that the next look at the week takes it into account.
        while (!quests.GuildWeekOf(week)!.OpenedBoards[^1].Any(IsGold))
        {
            quests.GetOrCreatePlayerWeek(week)!.Redraws++;
            quests.Invalidate();
        }
        var quest = quests.GuildWeekOf(week)!.OpenedBoards[^1].First(IsGold).Quest.ID;
        // Quest and boost are set before the battle, because they have to be there when it is
        // paid.
        work.Selected = [quest];
        work.Boosts[GuildQuestBoostType.Type.BIG_SINGLE] = 1;
        var battle = Join(player);
        Sink(battle, battle.Match.Enemies(battle.Player));
        var paid = player.Get<ArenaResult>(5).rewards.Find(reward => reward.resource_id == ResourceType.Type.SC_ITEM)!.amount;
        var done = quests.GetOrCreatePlayerWeek(week)!.Progress[quest];
        // The boost doubles what the battle earns: a pay of 120 makes 240 of progress. The 10
        // added afterwards count once and give 250, not 260.
        Assert.Equal(2 * paid, done);
        session.Get<Wallet>().Add(ResourceType.Type.SC_ITEM, 10);
        Assert.Equal(done + 10, quests.GetOrCreatePlayerWeek(week)!.Progress[quest]);
    }

    /// <summary>It was begun in time, and the new board hangs only in the harbour.</summary>
    [Fact]
    public void ABattleOverSundaysMidnightCountsForTheGuildsOldBoard()
    {
        using var player = new Player().InHarbour();
        var (session, world) = (player.Session, player.Server.World);
        world.Guilds.CreateGuild(session.Account.Get<ProfileState>().UserId, new Group.Properties { name = "The Long Tide", tag = "TIDE", flags = (int)Group.GroupFlags.GROUP_INVITEONLY });
        var (quests, week) = (session.Get<GuildQuests>(), GameDates.WeekOf(world.Now));
        // Stops five seconds before the week turns, so the 8 seconds in Join carry the battle over
        // midnight.
        player.Skip(GameDates.StartOfWeek(week + 1) - world.Now - TimeSpan.FromSeconds(5));
        // The quest is chosen while the old week still runs, and it asks for a victory, which the
        // battle brings after midnight.
        var quest = quests.GuildWeekOf(week)!.OpenedBoards[0].First(task => world.Tables.ObjectivesOf(task.Quest)[0].Trigger == QuestTrigger.Trigger.WIN).Quest.ID;
        session.Account.Get<GuildQuestsState>().Selected = [quest];
        // Neither a quest of the player's own that the battle completes nor an officer's training that ends meanwhile opens the new one.
        session.Account.Get<QuestsState>().Quests.Add(new PlayerQuest { Id = 900, Type = world.Tables.Quests.Single(task => task.TextID == "DAILY_GOLD").ID, Progress = [499] });
        (session.Account.Get<CrewState>().Training, session.Account.Get<CrewState>().TrainingEnds) = (20, GameDates.StartOfWeek(week + 1).AddSeconds(1));
        var battle = Join(player);
        Assert.Equal(week + 1, GameDates.WeekOf(world.Now));
        Sink(battle, battle.Match.Enemies(battle.Player));
        player.Get<ArenaResult>(5);
        GoHome(player);
        player.Run(0.5);
        Assert.True(quests.GetOrCreatePlayerWeek(week)!.Progress[quest] > 0);
        // Nothing may be booked to the new week, even after the return to the harbour.
        Assert.Empty(quests.GetOrCreatePlayerWeek(week + 1)!.Progress);
    }

    /// <summary>Third of ten is a victory wherever one looks; fourth is none.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void AFreeForAllHasOneResult(int place, bool isWon)
    {
        using var player = new Player().InHarbour();
        var battle = Join(player, Events.FreeForAllId);
        var others = battle.Match.Fighters.Where(fighter => fighter != battle.Player).ToList();
        // For third place seven of the nine others sink, then the player, and of the two left
        // Skip(8) sinks one, so one winner remains. For fourth place it is six, then the player,
        // then two.
        Sink(battle, others.Take(10 - place));
        // More than a second passes between the sinkings, because ships sunk in the same second
        // are ranked by what they did before.
        player.Run(1.2);
        Sink(battle, [battle.Player]);
        player.Run(1.2);
        GoHome(player);
        player.Heard.Clear();
        Sink(battle, others.Skip(11 - place));
        var scores = player.Get<BattleFinished>(5).team_scores;
        // The player's own score comes first, and the place is the number of higher scores plus
        // one: two higher ones make third.
        Assert.Equal((isWon, place), (scores[0] > scores[1], scores.Count(score => score > scores[0]) + 1));
        var entry = Assert.Single(player.Ask<BattleHistory>(new GetBattleHistory()).entries);
        Assert.Equal(isWon ? BattleHistory.Entry.Result.WIN : BattleHistory.Entry.Result.LOSE, entry.result);
        var info = player.Ask<BattleInfo>(new GetBattleInfo { battle_id = entry.battle_id });
        var me = info.participants.FindIndex(captain => captain.user_id == battle.Player.Id);
        // Participants are listed by place, so third stands at index 2. A victory names the
        // player's own team as the winner, even for third place.
        Assert.Equal((place - 1, isWon), (me, info.winning_team == info.participants[me].team));
        Assert.Equal(isWon ? 1u : 0, player.Ask<PlayerProfile2>(new GetPlayerProfile2 { user_id = battle.Player.Id }).win_count);
    }

    /// <summary>Who sinks in the same second stands on the results' page by what they did before.</summary>
    [Fact]
    public void TheResultsPageHasTheOrderInWhichIsPaid()
    {
        // The fixed seed makes the forty rounds the same on each run.
        var dice = new Random(3);
        for (var i = 0; i < 40; i++)
        {
            var duel = new Duel("DECK_GUN", 6, rules: BattleRules.FreeForAll);
            // With the duel's two ships this makes six, each with the same number for id and team,
            // so Winner can be compared with a user id further down.
            for (var team = 3u; team <= 6; team++)
                duel.Match.Add(new Fighter(team, team, "", 1, duel.Me.Fitting));
            foreach (var fighter in duel.Match.Fighters)
                (fighter.Kills, fighter.DamageDone) = (dice.Next(3), dice.Next(900));
            // Next(4, 7) gives 4 to 6 ships. Pauses of 0, 0.2 or 0.4 seconds let some of them sink
            // within the same second and others not.
            foreach (var fighter in duel.Match.Fighters.Take(dice.Next(4, 7)).ToArray())
            {
                duel.Match.Damage(fighter, null, null, 99999);
                duel.Run(dice.Next(3) * 0.2f);
            }
            // With four ships sunk two are still afloat, so the battle has to be ended by hand.
            if (!duel.Match.IsOver)
                duel.Match.EndNow();
            var page = FreeForAll.Rank(BattlePay.MakeResult(duel.Match).teams.SelectMany(team => team.players), duel.Match.Rules);
            // Reads the match's place for each row of the page from top to bottom; 1 to 6 in order
            // means that both rank alike, without gap or tie.
            Assert.Equal(Enumerable.Range(1, 6), page.Select(player => duel.Match.PlaceOf(duel.Match.Fighters.Single(fighter => fighter.Id == player.user_id))));
            Assert.Equal(duel.Match.Winner, (uint)page[0].user_id);
        }
    }

    [Fact]
    public void OutOfTimeAShipAfloatComesBeforeASunkOne()
    {
        var duel = new Duel("DECK_GUN", 6, rules: BattleRules.FreeForAll);
        var loner = duel.Match.Add(new Fighter(3, 3, "", 1, duel.Me.Fitting));
        duel.Run(1);
        // The loner has by far the most damage but is sunk. When time runs out, 10 damage afloat
        // wins, and even Me, who has done none, stands before the loner, who is third of three.
        loner.DamageDone = 9000;
        duel.Match.Damage(loner, null, null, 99999);
        duel.Other.DamageDone = 10;
        duel.Run(1);
        duel.Match.EndNow();
        Assert.Equal((duel.Other.Team, 3), (duel.Match.Winner, duel.Match.PlaceOf(loner)));
    }
}
