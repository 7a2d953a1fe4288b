using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Plays random clips from a list with random pauses, for scenery such as gulls, bells and surf.</summary>
public sealed class AudioRandomizer : Behaviour
{
    [Bound] private float m_minDelay;
    [Bound] private float m_maxDelay;
    [Bound] private List<string> m_clips = [];

    protected override void OnStart() => StartRoutine(Play());

    private IEnumerator Play()
    {
        while (m_clips.Count > 0)
        {
            var clip = m_clips[Random.Shared.Next(m_clips.Count)];
            AudioPlayerWrapper.PostEvent(clip, Object);
            yield return Wait.Seconds(SoundEvents.LengthOf(clip) + m_minDelay + (m_maxDelay - m_minDelay) * Random.Shared.NextSingle());
        }
    }
}
