/*
 * Posts the near or the far sound at the one moment of the object's life that the trigger mode
 * selects. Each lifecycle method reports its moment to PlayAt, which ignores all but the chosen
 * one and measures the camera's distance only then.
 */
using System.Numerics;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Plays one of two sounds, depending on how far the camera is.</summary>
public sealed class DistanceAudioEventTrigger : Behaviour
{
    public enum TriggerMode
    {
        START,
        ENABLE,
        DISABLE,
        DESTROY,
    }

    [Bound] private string? m_nearEvent;
    [Bound] private string? m_farEvent;
    [Bound] private float m_distanceThreshold = 1000;
    [Bound] private TriggerMode m_triggerMode;
    [Bound] private bool m_stopOnDisable;

    private void PlayAt(TriggerMode moment)
    {
        if (moment != m_triggerMode)
            return;
        var eye = (SimpleCamera.Instance?.Camera ?? Camera.Main)?.Transform.Position;
        // Without a camera the near sound is played, as it is at exactly the threshold.
        AudioPlayerWrapper.PostEvent(eye is { } from && Vector3.Distance(from, Transform.Position) > m_distanceThreshold ? m_farEvent : m_nearEvent, Object);
    }

    protected override void OnStart() => PlayAt(TriggerMode.START);

    protected override void OnEnable() => PlayAt(TriggerMode.ENABLE);

    protected override void OnDisable()
    {
        PlayAt(TriggerMode.DISABLE);
        if (!m_stopOnDisable)
            return;
        // Both are stopped, since the choice made when the sound was posted isn't stored.
        AudioPlayerWrapper.PostEvent(m_farEvent, SoundAction.StopAll, Object);
        AudioPlayerWrapper.PostEvent(m_nearEvent, SoundAction.StopAll, Object);
    }

    protected override void OnDestroy() => PlayAt(TriggerMode.DESTROY);
}
