using System.Collections;
using System.Numerics;
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A dialog that plays an animation, such as a reward or a new level. A tap hurries the animation to its end, and the next tap closes the dialog.</summary>
public abstract class MomentDialog : Dialog, IPointerClick
{
    private const float HurriedTimeScale = 100;

    /// <summary>A press that began sooner after the end than this was still meant to hurry the animation, and doesn't close the dialog.</summary>
    private const double MinSeenSeconds = 0.4;

    [Bound] private SceneObject? m_goOn;
    private bool m_isOver;
    private double m_ended;

    /// <summary>Seconds by which the animation advances in this frame; many while it is hurried.</summary>
    protected static float ScaledDelta => GameTime.Delta * WaitForSecondsResultsScreen.timeScale;

    /// <summary>The sound event for a step of a count; each step has its own.</summary>
    protected static string? StarSound(int step) => AudioSettings.Instance?.ResultsStarsEvents is { Length: > 0 } sounds ? sounds[step % sounds.Length] : null;

    /// <summary>The animation. The dialog can be closed once it has ended.</summary>
    protected abstract IEnumerator Play();

    public override void Begin()
    {
        m_goOn?.Active = m_isOver = false;
        StartRoutine(Run());
    }

    /// <summary>Sets the speed again: another such dialog above this one may have changed it.</summary>
    protected override void OnEnable()
    {
        if (IsBeingRestored)
            WaitForSecondsResultsScreen.timeScale = m_isOver ? HurriedTimeScale : 1;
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
        WaitForSecondsResultsScreen.timeScale = HurriedTimeScale;
        m_goOn?.Active = true;
    }

    /// <summary>Hurries the animation, or closes the dialog once the end has been seen.</summary>
    /// <param name="pressedAt">When the press began, in <see cref="GameTime.RealTime"/>; null for now.</param>
    public void SkipToEnd(double? pressedAt = null)
    {
        if (!m_isOver)
            Hurry();
        else if ((pressedAt ?? GameTime.RealTime) - m_ended >= MinSeenSeconds)
            Leave();
    }

    protected virtual void Hurry() => WaitForSecondsResultsScreen.timeScale = HurriedTimeScale;

    protected virtual void Leave() => Close();

    public void OnPointerClick(PointerEvent e) => SkipToEnd(e.PressTime);

    protected override void OnUpdate()
    {
        if (DialogManager.Instance is { } manager && (ScreenKeys.UseEscape(manager) || ScreenKeys.UseEnter(manager, Object)))
            SkipToEnd();
    }

    /// <summary>Scales an object from the given factor to its own size.</summary>
    protected void Pulse(Transform target, float from, float seconds = 0.2f) => StartRoutine(Scale(target, from, seconds));

    private static IEnumerator Scale(Transform target, float from, float seconds)
    {
        for (var t = 0f; t < seconds; t += ScaledDelta)
        {
            var scale = from + (1 - from) * Math.Clamp(t / seconds, 0, 1);
            target.LocalScale = new Vector3(scale, scale, 1);
            yield return null;
        }
        target.LocalScale = Vector3.One;
    }

    /// <summary>Calls <paramref name="show"/> with values rising from 0 to 1 and plays the counting sound; half a second unless it is hurried.</summary>
    protected static IEnumerator Count(Action<float> show)
    {
        const float duration = 0.5f;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.ResultsScoreCounterEvent);
        try
        {
            for (var t = 0f; t < duration; t += ScaledDelta)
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
