using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>Plays by itself for a demonstration: says yes to what is asked, goes into battle, lets the co-pilot steer and keeps firing.</summary>
public sealed class DemoPlayer : Behaviour
{
    /// <summary>Seconds between two actions, in the harbour before a battle, and on the results until they are counted up.</summary>
    private const float StepSeconds = 2, HarbourSeconds = 7, ResultsSeconds = 6;

    private double m_nextStep, m_sinceScene;
    private bool m_isFiring;
    private Component? m_page;

    private static DemoPlayer? s_current;

    /// <summary>Creates the demonstration's player unless there is one. Call it in every frame: a change of scenes destroys it, and the game's start also destroys kept objects.</summary>
    public static void EnsureExists()
    {
        if (!s_current.IsAlive())
            s_current = SceneObject.Create("Demo player").AddComponent<DemoPlayer>();
    }

    protected override void OnUpdate()
    {
        m_sinceScene = GameTime.SinceSceneLoad;
        if (GameTime.RealTime < m_nextStep || LoadingScreen.Instance.IsAlive())
            return;
        m_nextStep = GameTime.RealTime + StepSeconds;
        if (DialogManager.Instance is { TopMostDialog: { } dialog } && dialog.IsAlive())
            ShowFor(dialog, StepSeconds, () => Agree(dialog));
        else if (Scenes.FindOne<QuestionDialog>() is { } question)
            ShowFor(question, StepSeconds, () => Agree(question));
        else if (PlayedMap.IsHub)
            GoToBattle();
        else if (Scenes.FindOne<ArenaResultsUI>() is { } results)
            ShowFor(results, ResultsSeconds, () =>
                results.GetAllInChildren<Button>().Where(b => b.Interactable && b.Object.Name is "Go" or "On" or "Leave").MinBy(b => b.Object.Name == "Leave")?.Click());
        else if (InstanceController.Instance?.CurrentPlayerBoat is { } ship)
            Fight(ship);
    }

    /// <summary>Presses the lowest button that isn't locked, which is the one that goes on. If the dialog has an empty text field, as for a new captain's name, fills that in first.</summary>
    private static void Agree(Component dialog)
    {
        if (dialog.GetInChildren<InputField>() is { Text: "" } name)
            name.Text = "Robin";
        else
            dialog.GetAllInChildren<Button>().Where(b => b.Interactable && b.Object.Find("Lock") is not { Active: true }).MinBy(b => b.Transform.Position.Y)?.Click();
    }

    /// <summary>Leaves a page open for some seconds, so that viewers see it; the next call with the same page goes on.</summary>
    private void ShowFor(Component page, float seconds, Action goOn)
    {
        if (m_page == page)
            goOn();
        (m_page, m_nextStep) = (page, GameTime.RealTime + seconds);
    }

    private void GoToBattle()
    {
        if (m_sinceScene > HarbourSeconds && MatchMakingView.Find() is { Object.ActiveInScene: false })
            Scenes.FindOne<BattleButton>()?.Require<Button>().Click();
    }

    private void Fight(PlayerBoat ship)
    {
        ship.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        // Held for a moment, then let go: that is a shot.
        m_isFiring = !m_isFiring;
        Input.TellKey(Key.Space, m_isFiring);
        m_nextStep = GameTime.RealTime + 0.7;
    }
}
