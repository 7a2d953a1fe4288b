using System.Numerics;
using Zorth.Battle;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Startup;
using Zorth.UI;

namespace Zorth.Game;

/// <summary>Plays a new captain's way by itself, from the splash into a casual battle, with taps like a finger's.</summary>
public sealed class Road(Action<string> shoot)
{
    private const int Finger = 800;
    private const double Pause = 0.8;

    private readonly HashSet<string> m_seen = [];
    private double m_next;
    private double m_inBattle;
    private bool m_isPressed;

    public bool HasArrived { get; private set; }

    /// <summary>Looks around a little more than once a second, and does what is next.</summary>
    public void Step()
    {
        if (GameTime.RealTime < m_next)
            return;
        m_next = GameTime.RealTime + Pause;
        if (m_isPressed)
        {
            Pointers.Release(Finger);
            m_isPressed = false;
            return;
        }
        if (Scenes.ActiveName == "Splashes")
            See("splash");
        else if (LoadingScreen.Instance.IsAlive())
            See(InstanceController.CurrentMap == null ? "loading" : "loading-" + InstanceController.MapData?.FileName);
        else if (InstanceController.Instance is { ShowMapReceived: true } && InstanceController.IsHub)
            StepInHarbour();
        else if (ArenaController.Instance is { IsBattleState: true })
            StepInBattle();
    }

    private void StepInHarbour()
    {
        if (Scenes.FindOne<MatchMakingView>() != null)
        {
            See("matchmaking");
            return;
        }
        switch (DialogManager.Instance?.TopMostDialog)
        {
            case InputNameDialog naming:
                See("name");
                if (naming.Object.GetInChildren<InputField>() is { Text: "" } field)
                    field.Text = "Robin " + Random.Shared.Next(100, 1000);
                else
                    Tap(naming.Object.Find("Ok"));
                break;
            case BattleMenu menu:
                See("battles");
                Tap(menu.Object.GetAllInChildren<BattleMenuEntryEvent>().Find(e => e.IsCasual)?.Object);
                break;
            case null when See("harbour"):
                break;
            case null:
                Tap(Scenes.FindOne<BattleButton>()?.Object);
                break;
            case var other:
                See(other.Object.Name);
                Tap(other.Object.Find("Foot/Ok") ?? other.Object.GetInChildren<DialogCloseButton>()?.Object);
                break;
        }
    }

    private void StepInBattle()
    {
        if (m_inBattle == 0)
            m_inBattle = GameTime.RealTime;
        // By then the ships have met.
        HasArrived = GameTime.RealTime > m_inBattle + 12 && !See("battle");
    }

    /// <summary>Takes a picture of what is new; false if it has been seen before.</summary>
    private bool See(string what)
    {
        if (!m_seen.Add(what))
            return false;
        shoot($"{m_seen.Count:00}-{what}");
        return true;
    }

    private void Tap(SceneObject? o)
    {
        if (o == null)
            return;
        Pointers.Press(Finger, o, CanvasCameras.ToScreen(o.Transform.ToWorld(new Vector3(o.Rect.Rect.Centre, 0)), o.GetInParents<Canvas>()?.Camera));
        m_isPressed = true;
    }
}
