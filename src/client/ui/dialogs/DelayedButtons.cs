/*
 * Holds back a dialog's buttons while a countdown is shown. Start either releases them at once or
 * runs Wait as a routine of the dialog, which aims the timer, holds the buttons, lets the seconds
 * pass and releases them. Hold switches buttons, timer and texts together.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Disables the buttons of a confirmation for some seconds, so that nothing costly is confirmed by reflex.</summary>
internal static class DelayedButtons
{
    public static void Start(Dialog dialog, float delay, CountdownTimer? timer, ControlGroup?[] buttons, TextLocalizer?[] texts)
    {
        // One missing part skips the whole delay and leaves the buttons as they are; Hold relies
        // on this check when it treats the array elements as not null.
        if (timer == null || Array.Exists(buttons, button => button == null) || Array.Exists(texts, text => text == null))
            return;
        // Releasing explicitly also hides the timer.
        if (delay <= 0)
            Hold(false, timer, buttons, texts);
        else
            dialog.StartRoutine(Wait(delay, timer, buttons, texts));
    }

    private static IEnumerator Wait(float seconds, CountdownTimer timer, ControlGroup?[] buttons, TextLocalizer?[] texts)
    {
        // Without a connection there is no frame to count to, so the timer gets a time on the
        // server's clock.
        if (RealtimeConnection.Instance is { } connection)
            timer.TargetFrame = connection.Frame.AddSeconds(seconds).Id;
        else
            timer.TargetTimeStamp = Account.Current.ServerNow.AddSeconds(seconds).ToFileTime();
        Hold(true, timer, buttons, texts);
        while (seconds > 0)
        {
            // This sum decides the release, not the timer, which only displays: 3 seconds at 0.5 a
            // frame take six passes.
            seconds -= GameTime.Delta;
            yield return null;
        }
        Hold(false, timer, buttons, texts);
    }

    private static void Hold(bool held, CountdownTimer timer, ControlGroup?[] buttons, TextLocalizer?[] texts)
    {
        foreach (var button in buttons)
            UIUtils.SetInteractable(button!, !held);
        timer.Object.Active = held;
        timer.Enabled = held;
        foreach (var text in texts)
        {
            text!.Enabled = !held;
            text.Text.Enabled = !held;
        }
    }
}
