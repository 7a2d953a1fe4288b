/*
 * Goes from battle to battle through the leave dialog, without the harbour between. The first test
 * checks that one click queues for the same event again and leads to another map. The second
 * leaves three ranked battles in turn, decides each of them on the server after the player has
 * gone, and compares the infamy in the log with that of the captain.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Account = Zorth.Client.Accounts.Account;

namespace Zorth.Journeys;

public class NextBattleTests
{
    /// <summary>From the leave dialog straight into the next queue, and from there into another battle.</summary>
    [Fact]
    public void TheNextBattleComesWithoutTheHarbourBetween()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        // The event sent here is the one that the queue must show again after the click on Next;
        // the ranked test sends a message without an event.
        RealtimeConnection.Send(new JoinMatchmaking { event_id = Practice.Events.CasualId });
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        // Kept to tell the battles apart: the state of the old arena alone would satisfy the wait
        // for the next one at once.
        var first = PlayedMap.CurrentMap;

        var dialog = CombatHUD.Instance!.Object.Find("Leave")!;
        dialog.Active = true;
        journey.Loop.Step(2);
        Assert.True(dialog.Find("Panel/Buttons/Next")!.Active);
        dialog.Require<LeaveInstanceDialog>().NextBattleClicked();
        Assert.True(MatchMakingView.Instance is { IsOn: true, QueueID: Practice.Events.CasualId });
        // The queue has to show its estimate before the new battle takes its place.
        journey.Until(() => Engine.Scenes.FindOne<MatchMakingStats>()?.Object.Find("Time") is { Active: true }, "The time that it will take");
        journey.Until(() => PlayedMap.CurrentMap != first && ArenaController.Instance is { IsBattleState: true }, "The next battle", 90);
        Assert.Empty(journey.Errors);
    }

    /// <summary>Each is left when the own ship has sunk, and ends without the captain: at home the infamy is what the log says.</summary>
    [Fact]
    public void ThreeRankedBattlesThatAreLeftAddUp()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        // Known numbers to start from: the sums at the end build on 300 infamy, and the paid level
        // is the one that 5000 xp give.
        var account = journey.Server.Account;
        (account.Get<ProfileState>().Infamy, account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (300, 5000, CaptainCurve.CaptainLevel(5000));
        journey.ReachHarbour();
        RealtimeConnection.Send(new JoinMatchmaking());
        var left = new List<BattleMap>();
        while (left.Count < 3)
        {
            // After a click on Next the session may still be on the battle just left, so one that
            // is already in the list doesn't end the wait.
            journey.Until(() => ArenaController.Instance is { IsBattleState: true } && journey.Server.Realtime.Sessions.Single().Map is BattleMap map && !left.Contains(map), "The next battle", 90);
            var battle = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
            left.Add(battle);
            // The player's ship is sunk first, as the battle is to be left by a captain who has
            // nothing more to do in it.
            battle.Match.Damage(battle.Player, null, null, 99999);
            journey.Loop.Run(1);
            var dialog = CombatHUD.Instance!.Object.Find("Leave")!;
            dialog.Active = true;
            journey.Loop.Step(2);
            // The click comes before the end of the battle, which is then decided without the
            // player. In rounds 1 and 3 the comparison picks the fighters of the player's own
            // team, in round 2 those of the other. They are put into an array first, because
            // sinking them changes the very condition that selects them.
            if (left.Count < 3)
                dialog.Require<LeaveInstanceDialog>().NextBattleClicked();
            else
                dialog.Require<LeaveInstanceDialog>().ExitClicked();
            // The second one is won.
            foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter.IsAfloat && fighter.Team == battle.Player.Team == (left.Count != 2)).ToArray())
                battle.Match.Damage(fighter, null, null, 99999);
        }
        journey.Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour again", 60);
        // The battles end on the server in their own time, so the account is waited for before the
        // client asks for its log.
        journey.Until(() => journey.Server.Account.Get<BattleLogState>().Battles.Count == 3, "The end of all three");
        journey.Loop.Run(1);
        BattleLogController.Instance!.AskForMore();
        journey.Until(() => BattleLogController.Instance!.Entries.Count == 3, "All three in the log");
        // Two losses around one win: 300 - 10 + 15 - 10 = 295, the infamy expected below.
        Assert.Equal([-10, 15, -10], BattleLogController.Instance.Entries.Select(entry => entry.infamy_change));
        Assert.Equal(295u, Captain.EffectiveInfamy);
        Assert.Equal(3, Account.Current.RankedMatchesCount);
        Assert.Empty(journey.Errors);
    }
}
