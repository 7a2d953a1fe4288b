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
    private const float Patience = 2, LookAround = 7, Counting = 6;

    private double m_next, m_sinceScene;
    private bool m_fires;
    private Component? m_page;

    private static DemoPlayer? s_current;

    /// <summary>Goes on playing in each new scene; the game's start clears away what others kept.</summary>
    public static void GoOn()
    {
        if (!s_current.IsAlive())
            s_current = SceneObject.Create("Demo player").AddComponent<DemoPlayer>();
    }

    protected override void OnUpdate()
    {
        m_sinceScene = GameTime.SinceSceneLoad;
        if (GameTime.RealTime < m_next || LoadingScreen.Instance.IsAlive())
            return;
        m_next = GameTime.RealTime + Patience;
        if (DialogManager.Instance is { TopMostDialog: { } dialog } && dialog.IsAlive())
            Read(dialog, Patience, () => Agree(dialog));
        else if (Scenes.FindOne<QuestionDialog>() is { } question)
            Read(question, Patience, () => Agree(question));
        else if (PlayedMap.IsHub)
            GoToBattle();
        else if (Scenes.FindOne<ArenaResultsUI>() is { } results)
            Read(results, Counting, () => results.GetAllInChildren<Button>().Where(b => b.Interactable && b.Object.Name is "Go" or "On" or "Leave").MinBy(b => b.Object.Name == "Leave")?.Click());
        else if (InstanceController.Instance?.CurrentPlayerBoat is { } ship)
            Fight(ship);
    }

    /// <summary>The lowest button of a dialog that isn't locked is the one that goes on; a new captain needs a name first.</summary>
    private static void Agree(Component dialog)
    {
        if (dialog.GetInChildren<InputField>() is { Text: "" } name)
            name.Text = "Robin";
        else
            dialog.GetAllInChildren<Button>().Where(b => b.Interactable && b.Object.Find("Lock") is not { Active: true }).MinBy(b => b.Transform.Position.Y)?.Click();
    }

    /// <summary>Whoever watches sees a page before it is gone.</summary>
    private void Read(Component page, float seconds, Action goOn)
    {
        if (m_page == page)
            goOn();
        (m_page, m_next) = (page, GameTime.RealTime + seconds);
    }

    private void GoToBattle()
    {
        if (m_sinceScene > LookAround && MatchMakingView.Find() is { Object.ActiveInScene: false })
            Scenes.FindOne<BattleButton>()?.Require<Button>().Click();
    }

    private void Fight(PlayerBoat ship)
    {
        ship.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        // Held for a moment, then let go: that is a shot.
        m_fires = !m_fires;
        Input.TellKey(Key.Space, m_fires);
        m_next = GameTime.RealTime + 0.7;
    }
}
