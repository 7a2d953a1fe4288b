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

    /// <summary>Its rank on the stack: a dialog that opens by itself is placed below those of higher priority.</summary>
    [Bound] public int Priority;

    /// <summary>Whether Enter presses the main button. Not if that costs pearls or money: whoever dismisses one message after another with Enter would pay by mistake.</summary>
    public virtual bool TakesEnter => ScreenKeys.MainButton(Object) is not { } main || !Presses.PricesOf(main.Object).Exists(price => price.IsValuable);

    private EventHandler? m_closeHandler;

    /// <summary>Whether chests come from this dialog: those are opened above it at once, while others wait until it has closed.</summary>
    public virtual bool GivesChests => false;

    /// <summary>Whether the object is a copy, made because the dialog was on the stack already; it is destroyed when it closes.</summary>
    public bool DestroyOnDismiss { get; set; }

    /// <summary>True only while the dialog is activated again because the one above it has closed.</summary>
    public bool IsBeingRestored { get; set; }

    /// <summary>How often it was put on the stack. A changed number tells that it was closed and opened again meanwhile.</summary>
    internal int TimesShown { get; set; }

    public DialogTab? CurrentTab { get; set; }

    /// <summary>Set if there is nothing to show: showing the dialog then closes it at once.</summary>
    public bool CloseImmediatelyOnShow { get; set; }

    /// <summary>Its priority on the stack: its own, or that of the dialog from which it was opened, if that is higher.</summary>
    internal int EffectivePriority { get; set; }

    /// <summary>Whether <see cref="Begin"/> has run since it was put on the stack.</summary>
    internal bool HasBegun { get; set; }

    /// <summary>For how many seconds it has been on top since it was shown; negative once <see cref="Seen"/> was called, or won't be any more.</summary>
    internal float SecondsOnTop { get; set; }

    private static DialogManager Manager => DialogManager.Instance ?? throw new InvalidOperationException("This scene has no dialogs");

    /// <summary>Shows the dialog above all others, as the answer to something that the player pressed.</summary>
    public void Show() => Manager.PushDialog(this);

    /// <summary>Shows a dialog that opens by itself: it waits below those of higher priority.</summary>
    public void ShowInTurn() => Manager.AddDialog(this);

    /// <summary>Closes all other dialogs and shows this one.</summary>
    public void ShowAlone() => Manager.SetDialog(this);

    /// <summary>Removes this dialog from the stack, wherever it is, without its close handler.</summary>
    public void Pop() => Manager.RemoveDialog(this);

    public void PopAll() => Manager.PopAllDialogs();

    /// <summary>Runs the close handler and removes this dialog from the stack.</summary>
    public void Close() => Manager.Close(this);

    public void SetClose(EventHandler? handler) => m_closeHandler = handler;

    /// <summary>Runs the close handler; the dialog stays.</summary>
    public void CloseClicked() => m_closeHandler?.Invoke();

    /// <summary>
    /// Called when the dialog is seen for the first time since it was shown. Routines that start here pause while others cover the dialog, and then go on; those of
    /// <see cref="Behaviour.OnEnable"/> would start again.
    /// </summary>
    public virtual void Begin() { }

    /// <summary>
    /// Called once since it was shown, when the player has had it before their eyes: it was on top for a moment, or was closed there. News that are told only once are
    /// remembered here as told. Dialogs that open by themselves often do so at the same time, and whoever closes the game at the first of them hasn't seen the others.
    /// </summary>
    public virtual void Seen() { }

    /// <summary>Called when the dialog becomes the top one because it was shown, not because the one above it has closed.</summary>
    public virtual void Pushed() { }

    /// <summary>Called before the dialog leaves the stack.</summary>
    public virtual void Popped() { }

    /// <summary>The template's own dialog, or a copy of it while that one is on the stack.</summary>
    public static T GetInstance<T>(SceneObject template) where T : Dialog
    {
        var isShown = Manager.HasDialog(template);
        var dialog = (isShown ? DialogAssets.MakeAnother(template) : template).Require<T>();
        dialog.DestroyOnDismiss = isShown;
        dialog.CloseImmediatelyOnShow = false;
        return dialog;
    }
}
