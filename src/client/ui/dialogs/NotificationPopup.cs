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

    private sealed class PopupQueue : List<NotificationPopup>;

    private static PopupQueue Queue => Account.Current.Get<PopupQueue>();

    [Bound] private Animator m_animation = null!;
    private bool m_hasAppeared, m_isAtBottom;

    /// <summary>Creates a notice from its template; null if there is no template. The notice survives changes of scene.</summary>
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

    /// <summary>Whether a notice has to wait: during tutorials and loading, and while a dialog is open, which it would cover.</summary>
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
            MoveToBottom();
        m_hasAppeared = true;
        m_animation.SetTrigger("show");
    }

    /// <summary>Moves the notice to the lower edge if a battle's results open while it still hangs at the top.</summary>
    protected override void OnUpdate()
    {
        if (!m_hasAppeared || m_isAtBottom || !CoversHeadline)
            return;
        // The animation counts from the place where the notice was when it was enabled.
        m_animation.Enabled = false;
        MoveToBottom();
        m_animation.Enabled = true;
        m_animation.SetTrigger("show");
    }

    /// <summary>Moves the notice to the lower edge, between the tables and the buttons of a battle's results, whose headline stands at the top.</summary>
    private void MoveToBottom()
    {
        m_isAtBottom = true;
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

    /// <summary>Shows the next notice if this one was destroyed before it closed.</summary>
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
