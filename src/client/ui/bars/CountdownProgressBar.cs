/*
 * Counts down to a server frame, with the seconds left as text and the share of frames passed as
 * the bar's length. Prepare stores both frames and starts a routine that calls UpdateTime once a
 * second until no time is left, when OnReachedZero is raised. Disabling stops the routine;
 * enabling starts it again from the stored frames.
 */
using System.Collections;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A countdown with a bar that fills between two frames of the server.</summary>
public sealed class CountdownProgressBar : Behaviour
{
    [Bound] private RectTransform m_mask = null!;
    [Bound] private Label m_timer = null!;
    [Bound] private float m_unitScale = 0.8f;
    [Bound] private float m_borderThickness;
    private uint m_beginFrame, m_targetFrame;
    private Routine? m_updates;

    public ZorthEvent OnReachedZero = new();

    public void Prepare(uint beginFrame, uint targetFrame)
    {
        (m_beginFrame, m_targetFrame) = (beginFrame, targetFrame);
        Restart();
    }

    public int TimeRemaining() => CountdownTimer.SecondsTo(m_targetFrame);

    /// <summary>Writes label and bar; true if no time is left.</summary>
    public bool UpdateTime()
    {
        var seconds = TimeRemaining();
        CountdownTimer.Show(m_timer, seconds, m_unitScale);
        var now = RealtimeConnection.Instance?.Frame.Id ?? 0;
        // Unsigned: before its begin the bar is full.
        var (passed, all) = (unchecked(now - m_beginFrame), unchecked(m_targetFrame - m_beginFrame));
        // Frames 100 to 300 give 50 / 200 = 0.25 at frame 150. Equal frames count as full, which
        // avoids a division by zero.
        var fraction = all == 0 ? 1 : Math.Min(1, (float)passed / all);
        var width = Object.Rect.Width;
        // The fill runs between the borders: width 200, border 5 and fraction 0.5 give 5 + 0.5 *
        // 190 = 100.
        BarMask.Set(m_mask, RectEdge.Left, m_borderThickness + fraction * (width - 2 * m_borderThickness), width);
        if (seconds > 0)
            return false;
        OnReachedZero.Invoke();
        return true;
    }

    private void Restart()
    {
        m_updates?.Stop();
        // While the bar is off nothing is started; OnEnable does it later.
        m_updates = IsOn ? StartRoutine(Update()) : null;
    }

    private IEnumerator Update()
    {
        while (!UpdateTime())
            yield return Wait.Seconds(1);
    }

    protected override void OnEnable()
    {
        // A target of 0 counts as not prepared.
        if (m_targetFrame != 0)
            Restart();
    }

    protected override void OnDisable() => StopAllRoutines();
}
