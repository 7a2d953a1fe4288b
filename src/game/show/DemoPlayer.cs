using Zorth.Battle;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.UI;

namespace Zorth.Game;

/// <summary>Plays by itself for a demonstration: says yes to what is asked, goes into battle, lets the co-pilot steer and keeps firing.</summary>
public sealed class DemoPlayer : Behaviour
{
    private const float Patience = 2, LookAround = 7;

    private double m_next, m_sinceScene;
    private bool m_fires;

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
        if (GameTime.RealTime < m_next)
            return;
        m_next = GameTime.RealTime + Patience;
        if (DialogManager.Instance is { TopMostDialog: { } dialog } && dialog.IsAlive())
            Agree(dialog);
        else if (Scenes.FindOne<QuestionDialog>() is { } question)
            Agree(question);
        else if (InstanceController.IsHub)
            GoToBattle();
        else if (InstanceController.Instance?.CurrentPlayerBoat is { } ship)
            Fight(ship);
    }

    /// <summary>The lowest button of a dialog is the one that goes on; a new captain needs a name first.</summary>
    private static void Agree(Component dialog)
    {
        if (dialog.GetInChildren<InputField>() is { Text: "" } name)
            name.Text = "Robin";
        else
            dialog.GetAllInChildren<Button>().Where(b => b.Interactable).MinBy(b => b.Transform.Position.Y)?.Click();
    }

    private void GoToBattle()
    {
        if (m_sinceScene > LookAround && MatchMakingView.Find() is { Object.ActiveInScene: false } view)
            view.GoToMatchmaking();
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
