/*
 * Show stores the announcement in a static field and starts a routine on the single notice under
 * the topmost canvas, which lays the dialog out again each second. The time left comes from the
 * realtime connection and the message's shutdown frame, so it isn't counted down here. IsLockdown
 * reads the same field, which is cleared when the notice is destroyed.
 */
using System.Collections;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Scope = Zorth.Proto.ServerMaintenance.Scope;

namespace Zorth.Client.Startup;

/// <summary>Announces in the harbour that the server will be shut down. After some seconds the notice shrinks to a countdown, and in the last minute it is shown in full again.</summary>
public sealed class ServerMaintenance : Behaviour
{
    /// <summary>In seconds.</summary>
    private const int FullNotice = 12, LastMinute = 60;

    private static Proto.ServerMaintenance? s_msg;

    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_duration = null!;
    [Bound] private SceneObject m_dialog = null!;
    [Bound] private SceneObject m_notice = null!;
    [Bound] private SceneObject m_reminder = null!;
    [Bound] private Label m_reminderTime = null!;
    [Bound] private SceneObject m_restartButton = null!;
    [Bound] private Label m_countdownTimer = null!;
    private double m_since;

    public static void Show(Proto.ServerMaintenance msg)
    {
        if (Scenes.FindTagged("TopmostCanvas") is not { } canvas || Content.Load<SceneObject>("ServerMaintenance") is not { } template)
            return;
        s_msg = msg;
        // A later announcement replaces the earlier one.
        var notice = canvas.GetInChildren<ServerMaintenance>() ?? template.Copy(canvas).Require<ServerMaintenance>();
        // Starts the full notice's time anew, also for a reused notice, whose old routine must
        // stop or two would run side by side.
        notice.m_since = GameTime.RealTime;
        notice.StopAllRoutines();
        notice.StartRoutine(notice.Refresh());
    }

    /// <summary>Whether the shutdown is so near that no new match may begin.</summary>
    public static bool IsLockdown() =>
        s_msg is { scope: Scope.Global } msg && RealtimeConnection.Instance is { } connection && msg.lockdown_frame_id < connection.Frame.Id;

    private IEnumerator Refresh()
    {
        while (true)
        {
            Prepare();
            yield return Wait.Seconds(1);
        }
    }

    private void Prepare()
    {
        // Decided anew each second, so the dialog vanishes outside the harbour and returns with
        // the player.
        m_dialog.Active = s_msg != null && PlayedMap.MapData?.Type == Data.MapType.Type.HUB;
        if (!m_dialog.Active || s_msg is not { } msg)
            return;
        // Without a connection this is 0, which counts as the last minute below.
        var left = (int)Math.Max(0, RealtimeConnection.Instance?.SecondsTo(msg.shutdown_frame_id) ?? 0);
        // Gives a function instead of a finished text. The size passed on is 0.8 of the label's,
        // so 30 becomes 24.
        Func<string> Duration(int seconds, Label label) => () => StringUtils.DurationToString(seconds, (int)(0.8f * label.Size), true);
        m_description.SetTextAndArguments(msg.message_id!, new TrustedMarkup(Duration(left, m_description.Text)));
        var isRealtime = msg.scope == Scope.Realtime;
        m_restartButton.Active = isRealtime;
        m_duration.Object.Active = !isRealtime && msg.estimated_downtimeSpecified;
        if (m_duration.Object.Active)
            m_duration.SetArguments(new TrustedMarkup(Duration((int)msg.estimated_downtime, m_duration.Text)));
        // A realtime shutdown stays hidden until its last minute; the check above shows the dialog
        // again on the next pass.
        if (isRealtime && left >= LastMinute)
            m_dialog.Active = false;
        m_countdownTimer.SetText(Duration(left, m_countdownTimer));
        m_reminderTime.SetText(Duration(left, m_reminderTime));
        // With 300 seconds left, the countdown replaces the notice after 12 seconds; at 59 left
        // the full notice is back.
        m_reminder.Active = left >= LastMinute && GameTime.RealTime > m_since + FullNotice;
        m_notice.Active = !m_reminder.Active;
    }

    public void Restart() => AppController.Instance?.Reboot();

    protected override void OnDestroy() => s_msg = null;
}
