using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A label that counts down to a frame of the server, or to a time.</summary>
public sealed class CountdownTimer : Behaviour
{
    private const float Step = 0.5f;

    /// <summary>The label; the one on the same object unless another is named.</summary>
    [Bound] private Label? m_timer;
    [Bound] private float m_unitScale = 0.8f;

    /// <summary>Shown as long as time is left, and what takes its place then.</summary>
    [Bound] private SceneObject? m_running;
    [Bound] private SceneObject? m_over;
    private uint m_targetFrame;
    private long? m_targetTimeStamp;
    private Routine? m_updates;

    /// <summary>Raised once each time that no time is left.</summary>
    public ZorthEvent OnReachedZero = new();

    private Label Timer => m_timer ??= Require<Label>();

    public uint TargetFrame
    {
        get => m_targetFrame;
        set
        {
            m_targetFrame = value;
            Restart();
        }
    }

    /// <summary>A UTC file time on the server's clock; while one is set it counts instead of the frame.</summary>
    public long? TargetTimeStamp
    {
        get => m_targetTimeStamp;
        set
        {
            m_targetTimeStamp = value;
            Restart();
        }
    }

    /// <summary>Whole seconds, never below 0.</summary>
    public int TimeRemaining() => m_targetTimeStamp is { } time
        ? Math.Max(0, (int)(DateTime.FromFileTimeUtc(time) - Account.Current.ServerNow.UtcDateTime).TotalSeconds)
        : SecondsTo(m_targetFrame);

    internal static int SecondsTo(uint frame) => Math.Max(0, (int)MathF.Ceiling(RealtimeConnection.Instance?.SecondsTo(frame) ?? 0));

    /// <summary>Writes the label; true if no time is left.</summary>
    public bool UpdateTime()
    {
        var seconds = TimeRemaining();
        Show(Timer, seconds, m_unitScale);
        ShowWhatHolds();
        if (seconds > 0)
            return false;
        OnReachedZero.Invoke();
        return true;
    }

    /// <summary>Writes a duration with units in a smaller size.</summary>
    internal static void Show(Label label, int seconds, float unitScale)
    {
        label.Rich = true;
        label.SetText(() => StringUtils.DurationToString(seconds, (int)(label.Size * unitScale), true));
    }

    private void Restart()
    {
        ShowWhatHolds();
        m_updates?.Stop();
        m_updates = null;
        if (IsOn)
            m_updates = StartRoutine(Update());
        else
            Show(Timer, TimeRemaining(), m_unitScale);
    }

    private void ShowWhatHolds()
    {
        var isOver = m_over != null && TimeRemaining() == 0;
        m_running?.Active = !isOver;
        m_over?.Active = isOver;
    }

    private IEnumerator Update()
    {
        while (!UpdateTime())
            yield return Wait.Seconds(Step);
    }

    protected override void OnEnable()
    {
        if (m_targetFrame != 0 || m_targetTimeStamp != null)
            Restart();
    }

    protected override void OnDisable() => StopAllRoutines();
}
