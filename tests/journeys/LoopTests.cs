/*
 * Walks through queue, battle and results by way of the client's own views, and compares the
 * captain's belongings before and after. Journeys of one test share an account file in a folder of
 * their own, so a second journey stands for a restart. Holdings turns what the client knows into
 * one text, and equal texts mean that nothing was gained or lost. The steps of a match, such as
 * Queue and Win, come from Outing.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using static Zorth.Journeys.Outing;

namespace Zorth.Journeys;

/// <summary>Harbour, queue, battle, results and harbour again, by the buttons that a player presses; what was won stays.</summary>
public sealed class LoopTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("gullwake").FullName;

    private string AccountFile => Path.Combine(m_folder, "practice.json");

    public void Dispose() => Directory.Delete(m_folder, true);

    private Journey Begin() => Outing.Begin(AccountFile);

    /// <summary>All that a captain owns, as the client knows it.</summary>
    private static string Holdings()
    {
        // Items and resources are sorted, so that the order in which they reached the client makes
        // no difference.
        var items = InventoryController.Instance!.Items.Select(item => item.ToString()).Order();
        return string.Join('\n', ZorthResources.Resources.OrderBy(r => r.Key).Select(r => $"{r.Key} {r.Value}")
            .Append($"level {Captain.Level}, {Captain.XP} XP, infamy {Captain.Infamy}").Concat(items));
    }

    [Fact]
    public void WhatIsWonIsStillThereAfterARestart()
    {
        string won;
        using (var journey = Begin())
        {
            var before = Holdings();
            Queue(journey);
            journey.Loop.Run(1);
            MatchMakingView.Instance!.OnBackButton();
            journey.Until(() => MatchMakingView.Instance is not { IsOn: true }, "The harbour without a queue");
            // Long enough for a battle to show up if the server still held the captain in its
            // queue.
            journey.Loop.Run(15);
            Assert.True(PlayedMap.IsHub);

            Queue(journey);
            Win(journey, WaitForBattle(journey));
            GoHome(journey);
            won = Holdings();
            // Without a change here, finding the same after the restart would prove nothing.
            Assert.NotEqual(before, won);
            Assert.Empty(journey.Errors);
        }
        // The first journey has ended, so what this one shows comes from the account file.
        using (Begin())
            Assert.Equal(won, Holdings());
    }

    [Fact]
    public void TwoClicksLeadFromTheResultsToTheNextBattle()
    {
        using var journey = Begin();
        Queue(journey);
        Win(journey, WaitForBattle(journey));
        var (page, first) = (Scenes.FindOne<ArenaResultsUI>()!, PlayedMap.CurrentMap);
        // A button is pressed once it can be seen, as a player would have to wait for it too.
        void Press(string button)
        {
            journey.Until(() => page.Object.Find(button)!.ActiveInScene, button);
            page.Object.Find(button)!.Require<Button>().Click();
        }

        Press("Go");
        Press("Page2/Next");
        journey.Loop.Run(0.1);
        // The queue opens over the results, which stay beneath it, so its canvas needs the higher
        // order.
        Assert.True(MatchMakingView.Instance is { IsOn: true } queue && queue.Get<Canvas>()!.Order > page.Get<Canvas>()!.Order);
        MatchMakingView.Instance.OnBackButton();
        journey.Until(() => MatchMakingView.Instance is { IsOn: false }, "The results again");
        Assert.False(DialogManager.Instance!.IsShowingDialog());
        Press("Page2/Next");
        // The finished battle is compared by its map object, because the wait must not take it for
        // the next one.
        journey.Until(() => PlayedMap.CurrentMap != first && ArenaController.Instance is { IsBattleState: true }, "The next battle", 90);
        Assert.Empty(journey.Errors);
    }

    [Theory]
    [InlineData("queue")]
    [InlineData("battle")]
    [InlineData("results")]
    public void AServerThatDiesTakesNothingWithIt(string where)
    {
        using var journey = Begin();
        Queue(journey);
        journey.Loop.Run(2);
        // Noted in the queue, before anything can be won. A battle cut short must lead back to
        // exactly this.
        var expected = Holdings();
        if (where != "queue")
        {
            var battle = WaitForBattle(journey);
            if (where == "results")
            {
                Win(journey, battle);
                journey.Loop.Run(2);
            }
        }
        // Six seconds of silence must pass without the dialog; it may come when the server is gone
        // for good.
        journey.CutLine(6);
        journey.Loop.Run(2);
        Assert.False(DisconnectedDialog.Instance.IsAlive());
        journey.LoseServer();
        journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word about it", 90);
        journey.StartServer();
        journey.ReachHarbour(120);
        // A victory that reached the results was already stored and survives the server's end, so
        // here the holdings must differ.
        if (where == "results")
            Assert.NotEqual(expected, Holdings());
        else
            Assert.Equal(expected, Holdings());
        Queue(journey);
    }
}
