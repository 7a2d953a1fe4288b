using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The stack of open dialogs. Only the top one is active; those below wait until it closes.</summary>
public sealed class DialogManager : SingletonBehaviour<DialogManager>
{
    private const string ShowParameter = "show";

    /// <summary>How long a dialog is on top before it counts as seen.</summary>
    private const float SecondsToSee = 0.3f;

    /// <summary>Raised when the last dialog was popped.</summary>
    public static ZorthEvent OnAllDialogsPopped = new();

    /// <summary>Raised when a dialog becomes the top one because it was shown.</summary>
    public static ZorthEvent OnDialogPushed = new();

    private readonly List<Dialog> m_stack = [];
    [Bound] private List<Animator> m_dimmings = [];
    [Bound] private SceneObject? m_fullScreenDimming;

    protected override void OnDisable() => ScreenKeys.Release(this);

    protected override void OnUpdate()
    {
        if (TopMostDialog is not { } top)
            return;
        // The loading screen still covers dialogs that open on arrival.
        if (top.SecondsOnTop >= 0 && ScreenKeys.Top == this && (top.SecondsOnTop += GameTime.Delta) >= SecondsToSee)
            MarkSeen(top);
        if (top.GetInChildren<DialogCloseButton>() != null && ScreenKeys.UseEscape(this))
            CloseCurrent();
        else if (Input.WasPressed(Key.Enter) && top.TakesEnter)
            ScreenKeys.ClickMain(this, top.Object);
    }

    private static void MarkSeen(Dialog dialog)
    {
        if (dialog.SecondsOnTop < 0)
            return;
        dialog.SecondsOnTop = -1;
        dialog.Seen();
    }

    public Dialog? TopMostDialog => m_stack.Count == 0 ? null : m_stack[^1];

    public int DialogsInStack => m_stack.Count;

    public bool IsShowingDialog() => m_stack.Count > 0;

    /// <summary>Puts a dialog on top, with at least the priority of the one below it.</summary>
    public void PushDialog(Dialog dialog)
    {
        if (HasDialog(dialog.Object))
            return;
        if (dialog.CloseImmediatelyOnShow)
        {
            CloseDialog(dialog);
            return;
        }
        dialog.EffectivePriority = Math.Max(dialog.Priority, TopMostDialog?.EffectivePriority ?? dialog.Priority);
        TopMostDialog?.Object.Rest();
        ScreenKeys.Raise(this);
        ShowDimming(dialog.Modal, dialog.UseFullScreenDimming);
        m_stack.Add(dialog);
        dialog.TimesShown++;
        (dialog.IsBeingRestored, dialog.HasBegun, dialog.SecondsOnTop) = (false, false, 0);
        Wake(dialog);
        // The dialog's object may have been closed just now and be in use again for the next question.
        Presses.Renew(dialog.Object);
        dialog.Pushed();
        OnDialogPushed.Invoke();
        Animate(dialog);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.MenuOpenEvent);
    }

    private static void Wake(Dialog dialog)
    {
        dialog.Object.Active = true;
        if (dialog.HasBegun || !dialog.IsOn)
            return;
        dialog.HasBegun = true;
        dialog.Begin();
    }

    /// <summary>Puts a dialog on top, or below those of higher priority, where it waits.</summary>
    public void AddDialog(Dialog dialog)
    {
        var index = m_stack.Count;
        while (index > 0 && dialog.Priority < m_stack[index - 1].EffectivePriority)
            index--;
        InsertDialog(index, dialog);
    }

    /// <summary>Places a dialog below those from the index upwards, where it waits. Throws for a negative index.</summary>
    public void InsertDialog(int index, Dialog dialog)
    {
        if (index >= m_stack.Count)
        {
            PushDialog(dialog);
            return;
        }
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        if (HasDialog(dialog.Object))
            return;
        if (dialog.CloseImmediatelyOnShow)
        {
            CloseDialog(dialog);
            return;
        }
        (dialog.IsBeingRestored, dialog.HasBegun, dialog.SecondsOnTop, dialog.EffectivePriority) = (false, false, 0, dialog.Priority);
        dialog.Object.Active = false;
        dialog.TimesShown++;
        m_stack.Insert(index, dialog);
    }

    public void PopDialog()
    {
        if (TopMostDialog is { } top)
        {
            MarkSeen(top);
            top.Popped();
            m_stack.Remove(top);
            CloseDialog(top);
            if (TopMostDialog is { } next)
                Restore(next);
            else
            {
                ScreenKeys.Release(this);
                ShowDimming(show: false, useFullScreenDimming: false);
                OnAllDialogsPopped.Invoke();
            }
        }
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.MenuCloseEvent);
    }

    /// <summary>Removes a dialog from the stack and leaves those above it.</summary>
    public void RemoveDialog(Dialog dialog)
    {
        if (dialog == TopMostDialog)
        {
            PopDialog();
        }
        else if (m_stack.Contains(dialog))
        {
            dialog.Popped();
            m_stack.Remove(dialog);
            CloseDialog(dialog);
        }
    }

    private void Restore(Dialog dialog)
    {
        ShowDimming(dialog.Modal, dialog.UseFullScreenDimming);
        dialog.IsBeingRestored = dialog.HasBegun;
        Wake(dialog);
        dialog.IsBeingRestored = false;
        Animate(dialog);
    }

    private static void Animate(Dialog dialog)
    {
        if (dialog.IsAlive() && dialog.TryGet<Animator>(out var animator))
            animator.SetBool(ShowParameter, true);
    }

    public void PopAllDialogs()
    {
        // The player hasn't seen those that still wait below: their news come again.
        foreach (var waiting in m_stack.SkipLast(1))
            waiting.SecondsOnTop = -1;
        while (m_stack.Count > 0)
            PopDialog();
    }

    public void CloseCurrent()
    {
        if (TopMostDialog is { } top)
            Close(top);
    }

    /// <summary>Runs a dialog's close handler, then removes the dialog, unless the handler did that itself. Dialogs that the handler shows stay.</summary>
    public void Close(Dialog dialog)
    {
        if (!m_stack.Contains(dialog))
            return;
        var showing = dialog.TimesShown;
        dialog.CloseClicked();
        if (dialog.TimesShown == showing)
            RemoveDialog(dialog);
    }

    /// <summary>Closes all dialogs and shows this one.</summary>
    public void SetDialog(Dialog dialog)
    {
        PopAllDialogs();
        PushDialog(dialog);
    }

    /// <summary>Where a dialog is, counted from the bottom; -1 if it isn't on the stack.</summary>
    public int DialogIndex(SceneObject dialog) => m_stack.FindIndex(entry => entry.Object == dialog);

    public bool HasDialog(SceneObject dialog) => DialogIndex(dialog) >= 0;

    public Dialog? FindDialog(Predicate<Dialog> predicate) => m_stack.Find(predicate);

    public void ShowDimming(bool show, bool useFullScreenDimming)
    {
        foreach (var dimming in m_dimmings)
            dimming.SetBool(ShowParameter, show);
        if (m_fullScreenDimming.IsAlive())
            m_fullScreenDimming.Active = !useFullScreenDimming;
    }

    public static void CloseDialog(Dialog dialog)
    {
        if (dialog.DestroyOnDismiss)
            dialog.Object.Destroy();
        else
            dialog.Object.Active = false;
    }
}
