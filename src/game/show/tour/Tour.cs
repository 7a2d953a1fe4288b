using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Opens every screen and dialog that the harbour leads to by pressing buttons, calls back while each is shown, and leaves it by Escape.</summary>
public sealed class Tour : IDisposable
{
    private const int FingerId = 901;

    /// <summary>Seconds until a screen has opened and stopped moving, and until one has closed.</summary>
    private const double OpenSeconds = 0.8, CloseSeconds = 0.4;

    /// <summary>Frames from one step to the next, however slow they are: a press needs some to take effect.</summary>
    private const int MinFrames = 6;

    /// <summary>The tour begins when no dialog has opened by itself for so many seconds.</summary>
    private const double QuietSeconds = 2;

    /// <summary>The longest wait for a button, or for pictures that are still being painted.</summary>
    private const double MaxWaitSeconds = 6;

    /// <summary>How often Escape is tried to leave one place.</summary>
    private const int MaxEscapes = 3;

    private readonly PracticeServer m_server;
    private readonly Action<string> m_show;
    private readonly IEnumerator<double> m_walk;
    private readonly List<string> m_faults = [];
    private readonly Stack<(Behaviour?, Dialog?)> m_open = [];
    private string m_place = "harbour";
    private double m_next;
    private int m_frames;

    /// <param name="server">Its captain becomes an experienced one.</param>
    /// <param name="show">Called with the name of each place while it is on the screen.</param>
    public Tour(PracticeServer server, Action<string> show)
    {
        (m_server, m_show) = (server, show);
        ExperiencedCaptain.PrepareAccount(server);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        m_walk = Walk().GetEnumerator();
        Log.Written += OnLogWritten;
    }

    public bool HasEnded { get; private set; }

    /// <summary>What didn't open, couldn't be left or logged an error.</summary>
    public IReadOnlyList<string> Faults => m_faults;

    /// <summary>Goes on with the tour; call it in every frame, from the start of the game on.</summary>
    public void Step()
    {
        if (HasEnded || ++m_frames < MinFrames || GameTime.RealTime < m_next)
            return;
        HasEnded = !m_walk.MoveNext();
        (m_frames, m_next) = (0, GameTime.RealTime + m_walk.Current);
    }

    public void Dispose() => Log.Written -= OnLogWritten;

    private void OnLogWritten(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            m_faults.Add($"{m_place}: {text}");
    }

    /// <summary>The screen and the dialog in front, one of which Escape would close.</summary>
    private static (Behaviour? Screen, Dialog? Dialog) Top => (ScreenKeys.Top, DialogManager.Instance?.TopMostDialog);

    /// <summary>The whole tour; yields the seconds to wait before the next step.</summary>
    private IEnumerable<double> Walk()
    {
        while (Bootstrap.Instance is not { Status: Bootstrap.State.DONE } || InstanceController.Instance is not { ShowMapReceived: true } || LoadingScreen.Instance.IsAlive())
            yield return 0;
        ExperiencedCaptain.GiveItems(m_server);
        // Closes the gifts and news that the harbour opens by itself, one after the other: what nobody has seen would come again.
        for (var calm = GameTime.RealTime + QuietSeconds; GameTime.RealTime < calm;)
        {
            if (DialogManager.Instance!.IsShowingDialog() || Scenes.FindOne<NotificationPopup>() != null)
            {
                DialogManager.Instance.TopMostDialog?.Pop();
                calm = GameTime.RealTime + QuietSeconds;
            }
            yield return 0.2;
        }
        m_show(m_place);
        foreach (var stop in HarbourStops.All)
        {
            foreach (var wait in Visit(stop, ""))
                yield return wait;
        }
    }

    /// <summary>Presses a button, visits what it opens and closes that again; yields the seconds to wait before the next step.</summary>
    /// <param name="prefix">Names of the places that lead here.</param>
    private IEnumerable<double> Visit(Stop stop, string prefix)
    {
        m_place = prefix + stop.Name;
        // A notice may cover the button for a while.
        for (var wait = GameTime.RealTime + MaxWaitSeconds; !stop.IsOptional && Find(stop.Button, false) != null && Find(stop.Button) == null && GameTime.RealTime < wait;)
        {
            // Or it lies further down in a list.
            if (Find(stop.Button, false)!.TryGet<Control>(out var control))
                KeyCursor.Reveal(control);
            yield return 0.1;
        }
        if (Find(stop.Button) is not { } button)
        {
            if (!stop.IsOptional)
                m_faults.Add($"{m_place}: there is nothing to press");
            yield break;
        }
        var isTab = button.TryGet<DialogTabButtonBase>(out _);
        var before = Top;
        Tap(button);
        yield return OpenSeconds;
        var isOpen = Top != before || isTab || stop.IsDeed;
        if (!isOpen)
            m_faults.Add($"{m_place} opens nothing");
        // The press may have closed a place that was open before.
        if (!isOpen || m_open.Contains(Top))
            yield break;
        for (var painted = GameTime.RealTime + MaxWaitSeconds; (Sprite.ArePending || Scenes.FindOne<MarketShop>() is { IsRevealing: true }) && GameTime.RealTime < painted;)
            yield return 0.1;
        m_show(m_place);
        m_open.Push(before);
        var here = m_place;
        foreach (var next in FindSteps(isTab, stop))
        {
            foreach (var wait in Visit(next, here + "-"))
                yield return wait;
        }
        m_open.Pop();
        m_place = here;
        // What a menu leads to closes the menu, and some screens lie over another one.
        for (var steps = 0; !isTab && Top != before && !m_open.Contains(Top) && steps < MaxEscapes; steps++)
        {
            var (last, dialogs) = (Top, DialogManager.Instance!.DialogsInStack);
            Press(Key.Escape);
            yield return CloseSeconds;
            // Some screens ask for a confirmation.
            if (DialogManager.Instance.DialogsInStack > dialogs)
            {
                Press(Key.Enter);
                yield return CloseSeconds;
            }
            if (Top != last)
                continue;
            m_faults.Add($"{m_place} can't be left by Escape: {Top.Dialog?.Object.Name ?? Top.Screen?.Object.Name} stays");
            DialogManager.Instance.PopAllDialogs();
            HubView.ActiveView?.Object.Active = false;
            yield return CloseSeconds;
        }
    }

    /// <summary>The steps on an opened screen: those of its first tab, then each other tab with its own steps.</summary>
    private static List<Stop> FindSteps(bool isTab, Stop stop)
    {
        var root = DialogManager.Instance?.TopMostDialog?.Object ?? (ChatUI.Instance?.SelectedTab != null ? ChatUI.Instance.Object : HubView.ActiveView?.Object);
        if (isTab || root == null)
            return [.. stop.Then];
        var tabs = root.GetAllInChildren<DialogTabButtonBase>().Where(tab => !tab.IsChosen).Select(tab => tab.Object).Where(IsWithinReach).ToList();
        return
        [
            .. stop.Then.Where(next => !tabs.Exists(tab => IsCalled(tab, next.Button))),
            .. tabs.Select(tab => Array.Find(stop.Then, next => IsCalled(tab, next.Button)) ?? $"{tab.Parent!.Name}/{tab.Name}"),
        ];
    }

    /// <summary>Whether an object and its parents have the names of a path.</summary>
    private static bool IsCalled(SceneObject o, string path)
    {
        var names = path.Split('/');
        for (var i = names.Length - 1; i >= 0; i--, o = o.Parent!)
        {
            if (o?.Name != names[i])
                return false;
        }
        return true;
    }

    private static SceneObject? Find(string path, bool isWithinReach = true) =>
        Scenes.FindAll<RectTransform>().Select(rect => rect.Object).FirstOrDefault(o => IsCalled(o, path) && (!isWithinReach || IsWithinReach(o)));

    /// <summary>Whether an object can be pressed: nothing covers it, and it isn't switched off.</summary>
    private static bool IsWithinReach(SceneObject o) => !(o.TryGet<Button>(out var button) && !button.Works) && Pointers.IsAtHand(o);

    private static void Press(Key key)
    {
        Input.TellKey(key, true);
        Input.TellKey(key, false);
    }

    private static void Tap(SceneObject o)
    {
        Pointers.Press(FingerId, o, Pointers.MiddleOf(o));
        Pointers.Release(FingerId);
    }
}
