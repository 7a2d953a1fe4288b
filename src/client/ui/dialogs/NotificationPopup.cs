using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Engine;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Ui;

/// <summary>
/// A short notice that slides in over any screen. All kinds share one queue, of which the first is shown. Its closing
/// animation calls <see cref="Closed"/> at the end.
/// </summary>
public abstract class NotificationPopup : Behaviour
{
    private const float RoomBelowTables = 160;

    private sealed class Waiting : List<NotificationPopup>;

    private static Waiting Queue => Account.Current.Get<Waiting>();

    [Bound] private Animator m_animation = null!;
    private bool m_hasAppeared, m_standsBelow;

    /// <summary>A new notice from its template, which outlives scenes until it has been read; null if there is no template.</summary>
    protected static T? Make<T>(string template) where T : NotificationPopup
    {
        if (Content.Load<SceneObject>(template)?.CopyDetached() is not { } copy)
            return null;
        copy.Active = false;
        Scenes.Add(copy);
        copy.KeepAcrossScenes();
        return copy.Require<T>();
    }

    public void Enqueue()
    {
        Queue.RemoveAll(popup => !popup.IsAlive());
        Queue.Add(this);
        if (Queue.Count == 1)
            Show();
    }

    /// <summary>Tutorials and loading aren't disturbed, and a notice would cover what a dialog shows or asks.</summary>
    private static bool MustWait => Account.Current is { BlockNotifications: true } or { IsMapShown: false } || DialogManager.Instance is { DialogsInStack: > 0 };

    public void Show()
    {
        Object.Active = true;
        if (MustWait)
            StartRoutine(ShowLater());
        else
            Appear();
    }

    private static bool CoversHeadline => Account.Current is { IsReadingResults: true, IsQueueing: false };

    private void Appear()
    {
        if (CoversHeadline)
            StandBelow();
        m_hasAppeared = true;
        m_animation.SetTrigger("show");
    }

    /// <summary>The results may open while a notice of the battle's last moments still hangs at the top: it comes again below.</summary>
    protected override void OnUpdate()
    {
        if (!m_hasAppeared || m_standsBelow || !CoversHeadline)
            return;
        // Its animation counts from where it stood.
        m_animation.Enabled = false;
        StandBelow();
        m_animation.Enabled = true;
        m_animation.SetTrigger("show");
    }

    /// <summary>A battle's result keeps its headline at the top. Its tables reach down to the buttons.</summary>
    private void StandBelow()
    {
        m_standsBelow = true;
        var rect = m_animation.Object.Rect;
        var (low, high) = (rect.OffsetMin, rect.OffsetMax);
        rect.LocalScale = new Vector3(Math.Min(1, RoomBelowTables / rect.Height));
        rect.Pivot = rect.Pivot with { Y = 0 };
        (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { Y = 0 }, rect.AnchorMax with { Y = 0 });
        (rect.OffsetMin, rect.OffsetMax) = (low with { Y = -high.Y }, high with { Y = -low.Y });
    }

    private IEnumerator ShowLater()
    {
        yield return Wait.Until(() => !MustWait);
        Appear();
    }

    public void Close() => m_animation.SetTrigger("close");

    public void Closed()
    {
        Queue.Remove(this);
        Object.Destroy();
        ShowNext();
    }

    /// <summary>A scene change takes notices with it that never got to say that they closed.</summary>
    protected override void OnDestroy()
    {
        if (Queue.Remove(this))
            MainThread.Post(ShowNext);
    }

    private static void ShowNext()
    {
        Queue.RemoveAll(popup => !popup.IsAlive());
        if (Queue.Count > 0 && !Queue[0].Object.Active)
            Queue[0].Show();
    }
}
