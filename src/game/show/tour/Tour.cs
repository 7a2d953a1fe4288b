using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>Opens every screen and dialog that the harbour leads to, as a finger does it, shows each, and leaves it by Escape.</summary>
public sealed class Tour : IDisposable
{
    private const int Finger = 901;

    /// <summary>Seconds in which a screen comes and stands still, and in which it goes.</summary>
    private const double Coming = 0.8, Going = 0.4;

    /// <summary>However slow they are, a press and what follows it need some.</summary>
    private const int LeastFrames = 6;

    /// <summary>So long nothing more may come by itself before the tour begins.</summary>
    private const double Calm = 2;

    private const double Patience = 6;

    private const int MostSteps = 3;

    private readonly PracticeServer m_server;
    private readonly Action<string> m_show;
    private readonly IEnumerator<double> m_walk;
    private readonly List<string> m_faults = [];
    private readonly Stack<(Behaviour?, Dialog?)> m_open = [];
    private string m_place = "harbour";
    private double m_next;
    private int m_frames;

    /// <param name="server">Its captain is made an old hand.</param>
    /// <param name="show">Is given a name for each place while it can be seen.</param>
    public Tour(PracticeServer server, Action<string> show)
    {
        (m_server, m_show) = (server, show);
        ExperiencedCaptain.PrepareAccount(server);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        m_walk = Walk().GetEnumerator();
        Log.Written += Hear;
    }

    public bool HasEnded { get; private set; }

    /// <summary>What didn't open, couldn't be left or logged an error.</summary>
    public IReadOnlyList<string> Faults => m_faults;

    /// <summary>Every frame, from the start of the game on.</summary>
    public void Step()
    {
        if (HasEnded || ++m_frames < LeastFrames || GameTime.RealTime < m_next)
            return;
        HasEnded = !m_walk.MoveNext();
        (m_frames, m_next) = (0, GameTime.RealTime + m_walk.Current);
    }

    public void Dispose() => Log.Written -= Hear;

    private void Hear(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            m_faults.Add($"{m_place}: {text}");
    }

    /// <summary>Whom Escape would close.</summary>
    private static (Behaviour? Screen, Dialog? Dialog) Top => (ScreenKeys.Top, DialogManager.Instance?.TopMostDialog);

    private IEnumerable<double> Walk()
    {
        while (Bootstrap.Instance is not { Status: Bootstrap.State.DONE } || InstanceController.Instance is not { ShowMapReceived: true } || LoadingScreen.Instance.IsAlive())
            yield return 0;
        ExperiencedCaptain.GiveItems(m_server);
        // The day's presents and news.
        for (var calm = GameTime.RealTime + Calm; GameTime.RealTime < calm;)
        {
            if (DialogManager.Instance!.IsShowingDialog() || Scenes.FindOne<NotificationPopup>() != null)
            {
                DialogManager.Instance.PopAllDialogs();
                calm = GameTime.RealTime + Calm;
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

    private IEnumerable<double> Visit(Stop stop, string way)
    {
        m_place = way + stop.Name;
        // A notice may hang before it for a while.
        for (var wait = GameTime.RealTime + Patience; !stop.IsOptional && Find(stop.Button, false) != null && Find(stop.Button) == null && GameTime.RealTime < wait;)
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
        yield return Coming;
        var isOpen = Top != before || isTab || stop.IsDeed;
        if (!isOpen)
            m_faults.Add($"{m_place} opens nothing");
        // What it did may have closed something instead.
        if (!isOpen || m_open.Contains(Top))
            yield break;
        for (var painted = GameTime.RealTime + Patience; (Sprite.ArePending || Scenes.FindOne<MarketShop>() is { IsSettingOut: true }) && GameTime.RealTime < painted;)
            yield return 0.1;
        m_show(m_place);
        m_open.Push(before);
        var here = m_place;
        foreach (var next in Tabs(isTab, stop))
        {
            foreach (var wait in Visit(next, here + "-"))
                yield return wait;
        }
        m_open.Pop();
        m_place = here;
        // What a menu leads to closes the menu, and some screens lie over another one.
        for (var steps = 0; !isTab && Top != before && !m_open.Contains(Top) && steps < MostSteps; steps++)
        {
            var (last, dialogs) = (Top, DialogManager.Instance!.DialogsInStack);
            Press(Key.Escape);
            yield return Going;
            // Some ask whether one is sure.
            if (DialogManager.Instance.DialogsInStack > dialogs)
            {
                Press(Key.Enter);
                yield return Going;
            }
            if (Top != last)
                continue;
            m_faults.Add($"{m_place} can't be left by Escape: {Top.Dialog?.Object.Name ?? Top.Screen?.Object.Name} stays");
            DialogManager.Instance.PopAllDialogs();
            HubView.ActiveView?.Object.Active = false;
            yield return Going;
        }
    }

    /// <summary>What is asked for on the first page, then the other pages, each with what is asked for there.</summary>
    private static List<Stop> Tabs(bool isTab, Stop stop)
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

    /// <summary>Nothing covers it, and it isn't grey.</summary>
    private static bool IsWithinReach(SceneObject o) => !(o.TryGet<Button>(out var button) && !button.Works) && Pointers.IsAtHand(o);

    private static void Press(Key key)
    {
        Input.TellKey(key, true);
        Input.TellKey(key, false);
    }

    private static void Tap(SceneObject o)
    {
        Pointers.Press(Finger, o, Pointers.MiddleOf(o));
        Pointers.Release(Finger);
    }
}
