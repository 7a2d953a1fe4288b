using Zorth.Engine;

namespace Zorth.Client.Ui;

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

    /// <summary>What comes by itself never goes above a dialog of higher priority.</summary>
    [Bound] public int Priority;

    /// <summary>Enter presses the main button. Not where that costs pearls or money: who presses Enter through the news would pay.</summary>
    public virtual bool TakesEnter => ScreenKeys.MainButton(Object) is not { } main || !Presses.PricesOf(main.Object).Exists(price => price.IsDear);

    private EventHandler? m_closeHandler;

    /// <summary>Chests are had here: they are opened above it, and don't wait until it has gone.</summary>
    public virtual bool GivesChests => false;

    /// <summary>The object is a copy, made because the dialog was on the stack already.</summary>
    public bool DestroyOnDismiss { get; set; }

    /// <summary>True only while the dialog comes back because the one above it went.</summary>
    public bool IsBeingRestored { get; set; }

    /// <summary>How often it was put on the stack, for who must know whether it is still the same time.</summary>
    internal int Showings { get; set; }

    public DialogTab? CurrentTab { get; set; }

    /// <summary>There is nothing to show: showing the dialog closes it at once.</summary>
    public bool CloseImmediatelyOnShow { get; set; }

    /// <summary>How much it counts where it lies: what it was opened from lends it its own weight.</summary>
    internal int Weight { get; set; }

    /// <summary>It has been seen since it was put on the stack.</summary>
    internal bool HasBegun { get; set; }

    private static DialogManager Manager => DialogManager.Instance ?? throw new InvalidOperationException("This scene has no dialogs");

    /// <summary>Above whatever is open: it answers a press.</summary>
    public void Show() => Manager.PushDialog(this);

    /// <summary>For what comes by itself: it waits below what counts more.</summary>
    public void ShowInTurn() => Manager.AddDialog(this);

    /// <summary>Closes all dialogs first.</summary>
    public void ShowAlone() => Manager.SetDialog(this);

    /// <summary>Takes this dialog away, wherever it lies.</summary>
    public void Pop() => Manager.TakeAway(this);

    public void PopAll() => Manager.PopAllDialogs();

    /// <summary>Takes this dialog away with its close handler.</summary>
    public void Close() => Manager.Close(this);

    public void SetClose(EventHandler? handler) => m_closeHandler = handler;

    /// <summary>Runs the close handler; the dialog stays.</summary>
    public void CloseClicked() => m_closeHandler?.Invoke();

    /// <summary>
    /// It is seen for the first time since it was shown. Routines that begin here rest while others cover the dialog, and then go on; those of
    /// <see cref="Behaviour.OnEnable"/> would begin again.
    /// </summary>
    public virtual void Begin() { }

    /// <summary>It became the top because it was shown, not because the one above it went.</summary>
    public virtual void Pushed() { }

    /// <summary>It is about to leave the stack.</summary>
    public virtual void Popped() { }

    /// <summary>The dialog itself, or another one while it is on the stack.</summary>
    public static T GetInstance<T>(SceneObject template) where T : Dialog
    {
        var isShown = Manager.HasDialog(template);
        var dialog = (isShown ? DialogAssets.MakeAnother(template) : template).Require<T>();
        dialog.DestroyOnDismiss = isShown;
        dialog.CloseImmediatelyOnShow = false;
        return dialog;
    }
}
