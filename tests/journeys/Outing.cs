/*
 * Takes a captain from the harbour through a battle and back, for tests that need a played match
 * and not its details. The steps build on one another: each waits for the state that the next one
 * starts from. Begin creates the Journey and hands it to the caller, who has to dispose of it.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Journeys;

/// <summary>What a captain does between two visits to the harbour, by the buttons that a player presses.</summary>
public static class Outing
{
    /// <param name="days">After the day on which all journeys begin.</param>
    public static Journey Begin(string accountFile, int days = 0)
    {
        var journey = new Journey(accountFile, frameSeconds: 1 / 30f);
        journey.Loop.Time.SetAhead(TimeSpan.FromDays(days));
        journey.ReachHarbour();
        journey.Loop.Run(2);
        // A new captain gives a name and accepts the terms.
        for (var answered = 0; DialogManager.Instance?.TopMostDialog is { } dialog; answered++)
        {
            Assert.True(answered < 20, $"{dialog.Object.Name} doesn't go away");
            // Dialogs that ask nothing are just closed. A question or a name has to be answered
            // with a button.
            if (dialog is not QuestionDialog && dialog.GetInChildren<InputField>() == null)
            {
                DialogManager.Instance.CloseCurrent();
                continue;
            }
            if (dialog.GetInChildren<InputField>() is { Text: "" } name)
                name.Text = "Robin";
            journey.Loop.Run(0.5);
            // The lowest button that can be pressed is taken as the one that goes on.
            dialog.GetAllInChildren<Button>().Where(b => b.Interactable).MinBy(b => b.Transform.Position.Y)!.Click();
            journey.Loop.Run(2);
        }
        return journey;
    }

    /// <summary>
    /// Expects the harbour with no dialog in the way, as Begin leaves it.
    /// </summary>
    public static void Queue(Journey journey)
    {
        Scenes.FindOne<BattleButton>()!.Require<Button>().Click();
        journey.Until(() => Scenes.FindAll<BattleMenuEntryEvent>().Any(entry => entry.IsCasual), "The battle menu");
        journey.Loop.Run(1);
        Scenes.FindAll<BattleMenuEntryEvent>().Single(entry => entry.IsCasual).Require<Button>().Click();
        journey.Until(() => MatchMakingView.Instance is { IsOn: true }, "The queue");
    }

    /// <summary>
    /// Returns the server's side of the battle, not the client's. Single requires that just one
    /// player is connected.
    /// </summary>
    public static BattleMap WaitForBattle(Journey journey)
    {
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        return (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
    }

    /// <summary>Both ends know of it.</summary>
    public static void Weaken(BattleMap battle, Fighter fighter, int health)
    {
        // The message carries a difference: from 500 down to 1 it is -499. It must be worked out
        // before Health is overwritten, or it would be 0.
        battle.Match.Send(new Proto.HealthChange { object_id = fighter.Ship!.Id, amount = health - fighter.Health });
        fighter.Health = health;
    }

    /// <summary>
    /// Leaves each enemy one point of health so that the fight is short, then lets a Shipmaster
    /// play frame by frame until the results appear.
    /// </summary>
    public static void Win(Journey journey, BattleMap battle)
    {
        foreach (var enemy in battle.Match.Enemies(battle.Player))
            Weaken(battle, enemy, 1);
        journey.Loop.BeforeFrame += new Shipmaster().Step;
        journey.Until(() => Scenes.FindOne<ArenaResultsUI>() != null, "The results", 400);
    }

    /// <summary>
    /// Waits for the map message as well as the hub, so that the next step finds a harbour that has
    /// arrived.
    /// </summary>
    public static void GoHome(Journey journey)
    {
        ArenaResultsUI.LeaveMatch();
        journey.Until(() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true }, "The harbour again", 60);
        journey.Loop.Run(2);
    }
}
