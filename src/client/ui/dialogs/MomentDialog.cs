using System.Collections;
using System.Numerics;
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A moment that one wants to see: it plays by itself, a tap hurries it to its end, and the next tap closes it.</summary>
public abstract class MomentDialog : Dialog, IPointerClick
{
    private const float Hurried = 100;

    /// <summary>A press this soon after the end was meant to hurry it.</summary>
    private const double LeastSeenSeconds = 0.4;

    [Bound] private SceneObject? m_goOn;
    private bool m_isOver;
    private double m_ended;

    /// <summary>Seconds of the moment in this frame; many while it is hurried.</summary>
    protected static float Passed => GameTime.Delta * WaitForSecondsResultsScreen.timeScale;

    protected static string? StarSound(int which) => AudioSettings.Instance?.ResultsStarsEvents is { Length: > 0 } sounds ? sounds[which % sounds.Length] : null;

    protected abstract IEnumerator Play();

    public override void Begin()
    {
        m_goOn?.Active = m_isOver = false;
        StartRoutine(Run());
    }

    /// <summary>Another moment may have lain over this one.</summary>
    protected override void OnEnable()
    {
        if (IsBeingRestored)
            WaitForSecondsResultsScreen.timeScale = m_isOver ? Hurried : 1;
    }

    private IEnumerator Run()
    {
        WaitForSecondsResultsScreen.timeScale = 1;
        var steps = Play();
        while (steps.MoveNext())
            yield return steps.Current;
        Finish();
    }

    protected virtual void Finish()
    {
        (m_isOver, m_ended) = (true, GameTime.RealTime);
        WaitForSecondsResultsScreen.timeScale = Hurried;
        m_goOn?.Active = true;
    }

    /// <summary>Hurries it, or closes it once its end has been seen.</summary>
    public void SkipToEnd()
    {
        if (!m_isOver)
            Hurry();
        else if (GameTime.RealTime - m_ended >= LeastSeenSeconds)
            Leave();
    }

    protected virtual void Hurry() => WaitForSecondsResultsScreen.timeScale = Hurried;

    protected virtual void Leave() => Close();

    public void OnPointerClick(PointerEvent e) => SkipToEnd();

    protected override void OnUpdate()
    {
        if (DialogManager.Instance is { } manager && (ScreenKeys.UseEscape(manager) || ScreenKeys.UseEnter(manager, Object)))
            SkipToEnd();
    }

    /// <summary>Lets something land: from a size to its own one.</summary>
    protected void Pulse(Transform what, float from, float seconds = 0.2f) => StartRoutine(Scale(what, from, seconds));

    private static IEnumerator Scale(Transform what, float from, float seconds)
    {
        for (var t = 0f; t < seconds; t += Passed)
        {
            var scale = from + (1 - from) * Math.Clamp(t / seconds, 0, 1);
            what.LocalScale = new Vector3(scale, scale, 1);
            yield return null;
        }
        what.LocalScale = Vector3.One;
    }

    /// <summary>Counts with its sound; half a second unless it is hurried.</summary>
    protected static IEnumerator Count(Action<float> show)
    {
        const float duration = 0.5f;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent);
        try
        {
            for (var t = 0f; t < duration; t += Passed)
            {
                show(t / duration);
                yield return null;
            }
            show(1);
        }
        finally
        {
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent, SoundAction.StopAll);
        }
    }
}
