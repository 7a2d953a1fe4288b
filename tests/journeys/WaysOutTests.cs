/*
 * Walks one Journey through choices that have to last: the terms are accepted and must not return
 * after a reboot, then a queue is joined and left by hiding its view. Terms finds the dialog for
 * the first wait and for the check after the restart. Last, a replay tag is read twice.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Links;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>What was answered, left or taken stays so.</summary>
public sealed class WaysOutTests
{
    private static Dialog? Terms() =>
        DialogManager.Instance?.TopMostDialog is { } dialog && dialog.IsAlive() && dialog.GetAllInChildren<TextLocalizer>().Exists(text => text.TextID == "MT_TERMS") ? dialog : null;

    [Fact]
    public void TermsComeOnceAndWhoLeavesTheQueueStaysAtHome()
    {
        using var journey = new Journey(frameSeconds: 1 / 15f);
        journey.ReachHarbour();
        // A newcomer is asked for a name first: the lowest button goes on.
        journey.Until(() =>
        {
            if (Terms() != null)
                return true;
            if (DialogManager.Instance?.TopMostDialog is { } dialog && dialog.IsAlive())
            {
                // The pattern matches while the field is empty, so one pass fills in the name and
                // the next clicks the button.
                if (dialog.GetInChildren<InputField>() is { Text: "" } name)
                    name.Text = "Robin";
                else
                    dialog.GetAllInChildren<Button>().Where(b => b.Interactable).MinBy(b => b.Transform.Position.Y)?.Click();
            }
            return false;
        }, "The terms");
        Terms()!.GetAllInChildren<Button>().Where(b => b.Interactable).MinBy(b => b.Transform.Position.Y)!.Click();
        AppController.Instance!.Reboot();
        journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
        journey.ReachHarbour();
        // Ninety frames of 1/15 s make six seconds; looking after each frame also catches a dialog
        // that shows just briefly.
        for (var i = 0; i < 90; i++)
        {
            journey.Loop.Step();
            Assert.Null(Terms());
        }

        // Any other view that covers the queue ends it, not only its own button.
        DialogManager.Instance!.PopAllDialogs();
        Doors.Open("queue", EventController.Instance!.Events[Practice.Events.CasualId]);
        journey.Loop.Run(3);
        Assert.True(Account.Current.IsQueueing);
        MatchMakingView.Instance!.Object.Active = false;
        journey.Loop.Run(60);
        Assert.True(PlayedMap.IsHub && !Account.Current.IsQueueing);

        LaunchURL.URL = ReplayLink.Make("BCDFGHJK", null);
        // The tuple is evaluated from left to right: the first read gives the tag and must use it
        // up for the second.
        Assert.Equal(("BCDFGHJK", null), (ReplayLink.GetReplayTag(), ReplayLink.GetReplayTag()));
    }
}
