using Zorth.Engine;

namespace Zorth.UI;

/// <summary>
/// A screen or popup on the one stack of dialogs. Its class has a static Create that takes the object from
/// <see cref="DialogAssets"/> through <see cref="GetInstance{T}"/> and fills it; the caller sets handlers and shows it.
/// </summary>
public abstract class Dialog : Behaviour
{
    public delegate void EventHandler();

    /// <summary>Whether what lies behind is darkened while this dialog is on top.</summary>
    [Bound] public bool Modal = true;

    /// <summary>Whether the dialog darkens the whole screen itself, so that the manager's own layer goes.</summary>
    [Bound] public bool UseFullScreenDimming;

    /// <summary>A dialog never goes above one of higher priority.</summary>
    [Bound] public int Priority;

    /// <summary>Enter presses the main button. Not where that buys what nobody asked for: who presses Enter through the news would pay.</summary>
    public virtual bool TakesEnter => true;

    private EventHandler? m_closeHandler;

    /// <summary>Something to enjoy: notices wait until it has gone.</summary>
    public virtual bool IsMoment => false;

    /// <summary>Chests are had here: they are opened above it, and don't wait until it has gone.</summary>
    public virtual bool GivesChests => false;

    /// <summary>The object is a copy, made because the dialog was on the stack already.</summary>
    public bool DestroyOnDismiss { get; set; }

    /// <summary>True only while the dialog comes back because the one above it went.</summary>
    public bool IsBeingRestored { get; set; }

    /// <summary>How often it was put on the stack.</summary>
    internal int Showings { get; set; }

    public DialogTab? CurrentTab { get; set; }

    /// <summary>There is nothing to show: showing the dialog closes it at once.</summary>
    public bool CloseImmediatelyOnShow { get; set; }

    private static DialogManager Manager => DialogManager.Instance ?? throw new InvalidOperationException("This scene has no dialogs");

    public void Show() => Manager.PushDialog(this);

    /// <summary>Above whatever is open, for what the player asks for there.</summary>
    public void ShowOnTop() => Manager.PushDialog(this, true);

    /// <summary>Closes all dialogs first.</summary>
    public void ShowAlone()
    {
        Manager.PopAllDialogs();
        Manager.PushDialog(this);
    }

    /// <summary>Takes the top dialog away, whichever that is.</summary>
    public void Pop() => Manager.PopDialog();

    public void PopAll() => Manager.PopAllDialogs();

    /// <summary>Closes the top dialog, whichever that is, with its close handler.</summary>
    public void Close() => Manager.CloseCurrent();

    public void SetClose(EventHandler? handler) => m_closeHandler = handler;

    /// <summary>Runs the close handler; the dialog stays.</summary>
    public void CloseClicked() => m_closeHandler?.Invoke();

    /// <summary>It became the top because it was shown, not because the one above it went.</summary>
    public virtual void Pushed() { }

    /// <summary>It is about to leave the top.</summary>
    public virtual void Popped() { }

    /// <summary>The dialog itself, or a copy of it while it is on the stack.</summary>
    public static T GetInstance<T>(SceneObject template) where T : Dialog
    {
        var isShown = Manager.HasDialog(template);
        var dialog = (isShown ? CopyAsleep(template) : template).Require<T>();
        dialog.DestroyOnDismiss = isShown;
        dialog.CloseImmediatelyOnShow = false;
        return dialog;
    }

    /// <summary>It wakes when it is shown, as the first one does: by then it has been filled.</summary>
    private static SceneObject CopyAsleep(SceneObject template)
    {
        var copy = template.CopyDetached();
        copy.Active = false;
        copy.SetParent(template.Parent);
        return copy;
    }
}
