using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>Does in the harbour what a tutorial points at, and closes what comes up in between; without a tutorial it goes to battle. All with the mouse.</summary>
public sealed class Pupil(Journey journey)
{
    private readonly Hand m_hand = new(journey);

    /// <summary>The rows that were seen, as quest/name.</summary>
    public List<string> Seen { get; } = [];

    /// <summary>Told of each row before it is done.</summary>
    public Action<string>? Met { get; set; }

    /// <summary>Goes on until a test holds.</summary>
    public void LearnUntil(Func<bool> test, string what)
    {
        for (var tries = 0; tries < 90; tries++)
        {
            if (test())
                return;
            Do();
            journey.Loop.Run(1);
        }
        Assert.Fail($"{what} did not come. Seen: {string.Join(", ", Seen)}; on top: {DialogManager.Instance?.TopMostDialog}; errors:\n{string.Join("\n", journey.Errors.Take(9))}");
    }

    /// <summary>Learns what there is to learn on the way to the next battle.</summary>
    public void GoToBattle()
    {
        LearnUntil(() => DialogManager.Instance?.TopMostDialog is BattleMenu, "The way to battle");
        m_hand.Click(Scenes.FindAll<BattleMenuEntryEvent>().Single(entry => entry.IsCasual).Object);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The next battle", 90);
    }

    private void Do()
    {
        if (LoadingScreen.Instance.IsAlive() || !PlayedMap.IsHub)
            return;
        var tutorial = TutorialController.Instance?.Front;
        var shown = tutorial?.CurrentlyActive.FirstOrDefault()?.Root;
        if (tutorial != null)
        {
            var row = $"{tutorial.QuestTypeId}/{tutorial.Row.Name}";
            if (Seen.LastOrDefault() != row)
            {
                Seen.Add(row);
                Met?.Invoke(row);
                return;
            }
        }
        if (DialogManager.Instance?.TopMostDialog is { } dialog && shown?.IsWithin(dialog.Object) != true)
            Close(dialog);
        else if (tutorial?.Row.ExitCondition == TutorialRow.Trigger.FIT_ITEM)
            m_hand.Drag(shown!, Tutorial.FindTransform("Hub/Views/Shipyard/Inset/CurrentShip/Head")!);
        else if (shown is { ActiveInScene: true })
            m_hand.Click(shown.GetInChildren<ItemIcon>()?.Object ?? shown);
        else if (tutorial?.Row.ExitCondition == TutorialRow.Trigger.SCREEN_CLICKED)
            m_hand.Click(Tutorial.FindTransform("Hub/Harbour/Ship")!);
        else if (tutorial == null)
            m_hand.Click(Tutorial.FindTransform("Hub/Harbour/BottomRight/BattleButton")!);
    }

    /// <summary>What has a way back is left by it; of other dialogs the lowest button goes on; a great moment wants a click anywhere.</summary>
    private void Close(Dialog dialog)
    {
        var buttons = dialog.GetAllInChildren<Button>().Where(button => button.Interactable && button.Object.ActiveInScene).ToList();
        if (dialog is BoxOpeningDialog)
            // The things in a box tell about themselves; the pupil only wants to have them.
            buttons.RemoveAll(button => button.Object.Name is not ("Box" or "Close"));
        var back = buttons.Find(button => button.Object.Name == "Back") ?? buttons.MinBy(button => Pointers.MiddleOf(button.Object).Y);
        m_hand.Click(back?.Object ?? dialog.Object);
    }
}
